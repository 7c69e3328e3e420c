#pragma once

#include "standin/Desk.h"

// Brands whose codes bring something, and the offers of the wall.
class BrandsDesk : public Desk {
public:
    explicit BrandsDesk(GameServer& server);

    static std::vector<DeskWord> Words();

    void OnOfferFinished(const QString& xid, bool isForChips); // the reward is paid after the next login

private:
    JsonObject Channels() const;
    JsonObject Redeem(Account& account, const HttpRequest& request);
    JsonObject OfferStatus(const Account& account) const;
    JsonObject PayOffers(Account& account);
};
