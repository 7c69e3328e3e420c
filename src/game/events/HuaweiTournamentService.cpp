/*
 * Fetches the popup's content at the login and on request, and keeps the last content that came
 * until another answer or a logout.
 */
#include "game/events/HuaweiTournamentService.h"

#include "game/foundation/web/BonusCalls.h"

HuaweiTournamentService::HuaweiTournamentService(LoginEvents& login, WebService& web) : _web(web) {
    login.firstLoads.Add([this] { return InitializeData(); });
    login.loggedOut.Subscribe(lifetime, [this] {
        // Both go, so that the next login starts a fetch of its own.
        _model.reset();
        _fetching.reset();
    });
}

Task<bool> HuaweiTournamentService::InitializeData() {
    co_await FetchModel({});
    co_return true; // the login goes on without it
}

Task<void> HuaweiTournamentService::FetchModel(std::optional<int32_t> claimedEventId) {
    // A call during a fetch joins it, and its own event id is not sent. Only a new fetch makes the
    // popup due again.
    if (!_fetching || _fetching->HasEnded()) {
        _hasShown = false;
        _fetching = Fetch(claimedEventId);
    }
    return *_fetching;
}

// What has come before is better than nothing, but an answer without content ends it.
Task<void> HuaweiTournamentService::Fetch(std::optional<int32_t> claimedEventId) {
    WebFields fields{{"ref", claimedEventId ? "claim" : "login"}};
    if (claimedEventId)
        fields.emplace_back("event_id", *claimedEventId);
    const auto answer =
        co_await _web.AskForPlayer<HuaweiTournamentPopupDataResponse>(WebCalls::HuaweiTournament, std::move(fields));
    if (answer)
        _model = answer->IsThere() ? answer : std::nullopt;
}
