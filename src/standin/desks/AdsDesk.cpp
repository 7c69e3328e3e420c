#include "standin/desks/AdsDesk.h"

#include "sdk/core/RecordCodec.h"
#include "sdk/core/json/Json.h"
#include "sdk/core/threading/TimeUtil.h"
#include "standin/game/GameServer.h"

namespace {

constexpr int64_t videoChips = 500;
constexpr int64_t videoTickets = 2;
constexpr int64_t mostChipsForAGift = 100'000; // of whoever is offered one
constexpr int giftGames = 2;
constexpr std::chrono::seconds videoPause = 12min; // until the next video

struct VideoDay {
    int64_t Next = 0; // when there is one again, in seconds since 1970
    bool IsTicket = false;

    int64_t Rest() const { return TimeUtil::RestOf(Next, videoPause.count()); }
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
    return {{"ads", "rewarded", "ads of all kinds, and the player decides how they end"},
            {"ads", "cancelled", "each closes by itself after two seconds"},
            {"ads", "failed", "each fails"},
            {"ads", "notloaded", "there is never one"},
            {"ads", "slow", "the first one of each kind needs ten seconds to come"},
            {"ads", "silent", "asked for an ad, the network says nothing"},
            {"ads", "lost", "the end of an ad is never reported"},
            {"ads", "notoken", "the first two tokens cannot be had"},
            {"ads", "unpaid", "the first request for a reward fails"},
            {"ads", "consent:asks|known|silent",
             "the player is asked for consent, has given it on another device, or the platform for it is dead"}};
}

bool AdsDesk::HasVideos() const {
    return std::ranges::any_of(_server.Settings().Words, [](const auto& word) {
        return word.first.first == "ads" && word.first.second != "offers";
    });
}

std::chrono::seconds AdsDesk::Pause() const { return _server.Settings().ThinkTime < 1s ? 20s : videoPause; }

void AdsDesk::OnWatched(const QString& xid) {
    for (Account& account : _accounts.All()) {
        if (QString::number(std::abs(account.Id)) == xid)
            ++_watched[account.Id];
    }
    if (Said("ads", "unpaid") && !std::exchange(_hasFailed, true))
        _server.refusals.Add("admob_ads.php:500:once");
}

JsonObject AdsDesk::Pay(Account& account) {
    auto day = Load<VideoDay>(account);
    const bool isPaid = _watched[account.Id] > 0 && day.Rest() == 0;
    const VideoDay earned = day;
    if (isPaid) {
        --_watched[account.Id];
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

// Whoever comes back after a lost connection needs no new web login.
void AdsDesk::OnWebLogin(Account& account, JsonObject&) { _giftGames[account.Id] = 0; }

void AdsDesk::OnLogin(Account& account, LoginResponse& answer) {
    if (!HasVideos())
        return;
    answer.MenuItems.push_back(GameServer::MenuItemOf("TRAINING", "İzle ve oyna", {}));
    answer.WatchAndPlayRoom = {
        true, {mostChipsForAGift, std::numeric_limits<int64_t>::max(), 0}, 1'000, giftGames - _giftGames[account.Id]};
}

// A player who has used up the gift games is shown to no table. Chips do not count here: more may have come during the
// video.
bool AdsDesk::Handle(Session& session, const Envelope& request) {
    if (request.Code != WatchAndPlayRequest::Code || !HasVideos())
        return false;
    const bool mayPlay = _giftGames[session.account->Id] < giftGames;
    if (!mayPlay)
        GameServer::Refuse(session);
    return !mayPlay;
}

void AdsDesk::OnGameStarted(const ServerTable& table, const std::vector<Account*>& players) {
    for (const Account* player : players)
        _giftGames[player->Id] += table.Options().IsGift();
}

std::optional<HttpResponse> AdsDesk::HandleReport(const HttpRequest& request, const QByteArray&) {
    if (request.path != "adEngine/getConfig" && request.path != "adEngine-staging/getConfig")
        return std::nullopt;
    const auto token = request.headers.find("authorization");
    if (token == request.headers.end() || token->second != Token || !request.headers.contains("client-id"))
        return HttpResponse{403};
    if (!Said("ads", "consent"))
        return HttpResponse{200, "{}"};
    JsonObject consent{
        {"cmp_vendor", "TestConsent"}, {"cmp_config_id", "okey"}, {"cmp_enable", true}, {"cmp_reprompt", false}};
    if (Said("ads", "consent") == "known")
        consent["cmp_controller_id"] = Controller;
    return HttpResponse{200, Json::Serialize(JsonObject{{"cmp_ad_consent", consent},
                                                        {"cmp_mapping_T1", "tapjoy"},
                                                        {"cmp_mapping_T2", "firebase"}})};
}
