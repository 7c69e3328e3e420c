#include "standin/desks/LinksDesk.h"

#include "sdk/core/RecordCodec.h"
#include "standin/Spoken.h"
#include "standin/game/GameServer.h"

namespace {

constexpr int64_t chipsOfTheLink = 2'500;
constexpr int64_t codeChips = 10'000;
constexpr int64_t mostWinners = 1'000;

} // namespace

struct FollowedLinks {
    std::vector<QString> Used;

    FIELDS(Used)
};
template struct RecordCodec<FollowedLinks>;

LinksDesk::LinksDesk(GameServer& server) : Desk(server) {
    Answer("gift/by_link/collect", [this](Account& account, const HttpRequest& request) {
        return CollectGift(account, request.Field("token"));
    });
    Answer("checkPepsiTicketNew.php", [this](Account& account, const HttpRequest& request) {
        return UseCode(account, request.Field("pepsi_ticket"));
    });
    Answer("invite_by_ref/reward", [](Account&, const HttpRequest&) { return JsonObject{{"status", 1}}; });
}

std::vector<DeskWord> LinksDesk::Words() { return {{"player", "invited", "came through a friend's invitation"}}; }

bool LinksDesk::IsNew(Account& account, const QString& what) {
    auto links = Load<FollowedLinks>(account);
    if (std::ranges::find(links.Used, what) != links.Used.end())
        return false;
    links.Used.push_back(what);
    Keep(account, links);
    return true;
}

// The token says what comes of it: "won", "gone", "again", "expired", and "odd" for an answer unknown to the game.
JsonObject LinksDesk::CollectGift(Account& account, const QString& token) {
    if (token == "odd")
        return {{"won", 7}};
    if (token == "gone")
        return {{"won", 2}, {"prize", chipsOfTheLink}, {"userCount", mostWinners}};
    if (token != "won" && token != "again")
        return {{"error", "campaign expired"}};
    if (token == "again" || !IsNew(account, token))
        return {{"won", 3}};
    _server.Give(account, chipsOfTheLink, CurrencyUpdateChangeReason::Event, "Claimable");
    return {{"won", 1}, {"prize", chipsOfTheLink}, {"userCount", mostWinners}};
}

JsonObject LinksDesk::UseCode(Account& account, const QString& code) {
    if (code != PartnerCode || !IsNew(account, code))
        return {{"status", 0},
                {"error_code", 1},
                {"message",
                 Spoken{"Bu kod geçerli değil ya da kullanılmış.", "This code isn't valid, or has been used."}.Text()}};
    _server.Give(account, codeChips, CurrencyUpdateChangeReason::PepsiChipsCampaign, "Claimable");
    return {
        {"status", 1},
        {"amount", codeChips},
        {"message", Spoken{"Kodun geçerli: 10.000 çip senin!", "Your code is good: 10,000 chips are yours!"}.Text()}};
}
