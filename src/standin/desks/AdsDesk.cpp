#include "standin/desks/AdsDesk.h"

#include "sdk/core/RecordCodec.h"
#include "sdk/core/threading/TimeUtil.h"
#include "standin/game/GameServer.h"

namespace {

constexpr int64_t videoChips = 500;
constexpr int64_t videoTickets = 2;
constexpr int64_t mostChipsForAGift = 100'000;
constexpr int giftGames = 2;

struct VideoDay {
    int64_t Next = 0; // when there is one again, in seconds since 1970
    bool IsTicket = false;

    int64_t Rest() const { return std::max<int64_t>(0, Next - TimeUtil::CurrentTimestamp()); }
    const char* Type() const { return IsTicket ? "TICKET" : "CHIP"; }
    int64_t Amount() const { return IsTicket ? videoTickets : videoChips; }

    FIELDS(Next, IsTicket)
};

} // namespace

template struct RecordCodec<VideoDay>;

AdsDesk::AdsDesk(GameServer& server) : Desk(server) {
    Answer("admob_ads.php", [this](Account& account, const HttpRequest& request) {
        if (request.Field("action") == "give_reward")
            return Pay(account);
        const auto day = Load<VideoDay>(account);
        return JsonObject{{"STATUS", 1}, {"UNTIL_SECONDS", day.Rest()}, {"TYPE", day.Type()}, {"AMOUNT", day.Amount()}};
    });
}

std::vector<DeskWord> AdsDesk::Words() {
    return {{"ads", "rewarded", "each video is seen to its end"},
            {"ads", "cancelled", "each is broken off"},
            {"ads", "failed", "each fails"},
            {"ads", "notloaded", "there is never one"},
            {"ads", "slow", "the first one needs ten seconds to come"}};
}

bool AdsDesk::HasVideos() const {
    return std::ranges::any_of(_server.Settings().Words, [](const auto& word) {
        return word.first.first == "ads" && word.first.second != "offers";
    });
}

std::chrono::seconds AdsDesk::Pause() const { return _server.Settings().ThinkTime < 1s ? 20s : 12min; }

JsonObject AdsDesk::Pay(Account& account) {
    auto day = Load<VideoDay>(account);
    const bool isPaid = day.Rest() == 0;
    const VideoDay earned = day;
    if (isPaid) {
        day = {TimeUtil::CurrentTimestamp() + Pause().count(), !earned.IsTicket};
        Keep(account, day);
        if (earned.IsTicket)
            _server.GiveTickets(account, earned.Amount(), CurrencyUpdateChangeReason::AdmobAds, "Claimable");
        else
            _server.Give(account, earned.Amount(), CurrencyUpdateChangeReason::AdmobAds, "Claimable");
    }
    return {{"STATUS", isPaid ? 1 : 0},
            {"UNTIL_SECONDS", day.Rest()},
            {"NEXT_REWARD", day.Type()},
            {"NEXT_AMOUNT", day.Amount()},
            {"CHIP", isPaid && !earned.IsTicket ? earned.Amount() : 0},
            {"TICKET", isPaid && earned.IsTicket ? earned.Amount() : 0}};
}

void AdsDesk::OnLogin(Account& account, LoginResponse& answer) {
    if (!HasVideos())
        return;
    _giftGames[account.Id] = 0;
    answer.MenuItems.push_back(GameServer::MenuItemOf("TRAINING", "İzle ve oyna", {}));
    answer.WatchAndPlayRoom = {true, {mostChipsForAGift, mostChipsForAGift, 0}, 1'000, giftGames};
}

// Whoever has played his gifts, or has chips enough, is shown to no table.
bool AdsDesk::Handle(Session& session, const Envelope& request) {
    if (request.Code != WatchAndPlayRequest::Code || !HasVideos())
        return false;
    const bool mayPlay = session.account->Chips <= mostChipsForAGift && _giftGames[session.account->Id]++ < giftGames;
    if (!mayPlay)
        GameServer::Refuse(session);
    return !mayPlay;
}
