#pragma once

#include "game/foundation/web/BonusRecords.h"
#include "game/foundation/web/LeagueEvents.h"
#include "game/foundation/web/WebService.h"
#include "game/player/LoginEvents.h"

// A tournament that the game holds with a store as its partner, and the popup about it. Its content comes with the
// login and with each league's reward, and is shown once each time.
class HuaweiTournamentService {
public:
    HuaweiTournamentService(LoginEvents& login, WebService& web);

    Task<void> FetchModel(std::optional<int32_t> claimedEventId); // a second call meanwhile shares the answer
    void OnLeagueClaimBonusRequested(ELeagueEvent kind) {
        if (kind == ELeagueEvent::CHAMPIONSHIPS_101)
            _hasShown = false;
    }

    const std::optional<HuaweiTournamentPopupDataResponse>& Model() const { return _model; }
    bool ShouldOpen() const { return _model && !_hasShown; }
    void SetAsShownInThisSession() { _hasShown = true; }

private:
    Task<bool> InitializeData();
    Task<void> Fetch(std::optional<int32_t> claimedEventId);

    WebService& _web;
    std::optional<HuaweiTournamentPopupDataResponse> _model;
    std::optional<Task<void>> _fetching;
    bool _hasShown = false;

public:
    Lifetime lifetime;
};
