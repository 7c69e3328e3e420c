#pragma once

#include "standin/Desk.h"

#include <set>

struct ProductItem;

// The gift of the day, the notices of the server, and what the store offers for a short time.
class CampaignsDesk : public Desk {
public:
    explicit CampaignsDesk(GameServer& server);

    static std::vector<DeskWord> Words();

    // Joins the offers to the store's packages, which is open for so many seconds. What the player has bought is not
    // offered again, nor what has ended.
    static void AddOffers(const GameServer& server, const Account& account, bool isForBeginners, int64_t openFor,
                          JsonObject& packages);
    static void AddAllOffers(JsonObject& packages);       // for the store's own catalogue
    static JsonObject Features(const GameServer& server); // that come with the offers
    static int64_t ExtrasOf(const ProductItem& product);  // chips on top of the product
    static void OnBought(Account& account, const ProductItem& product);

private:
    void OnGameOver(const ServerTable& table, const std::vector<GameResultPlayer>& players) override;
    JsonObject Bonus(Account& account, const HttpRequest& request);
    JsonObject Notices(Account& account);
    JsonObject GiveGift(Account& account, const HttpRequest& request);
    JsonObject PartnerTournament(const HttpRequest& request) const;
    JsonObject AdRules(const Account& account) const;
    JsonObject Earn(Account& account, const HttpRequest& request);
    int64_t RestUntilBonus(const Account& account) const;

    std::chrono::milliseconds _begin;
    std::set<int64_t> _hasPlayed;
    bool _hasRefused = false;
};
