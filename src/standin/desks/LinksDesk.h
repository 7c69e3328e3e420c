#pragma once

#include "standin/Desk.h"

// Gifts and partners' codes that come by a link, and the reward for inviting others.
class LinksDesk : public Desk {
public:
    explicit LinksDesk(GameServer& server);

    static std::vector<DeskWord> Words();

    static constexpr auto PartnerCode = "ABCD";

private:
    JsonObject CollectGift(Account& account, const QString& token);
    JsonObject UseCode(Account& account, const QString& code);
    bool IsNew(Account& account, const QString& what); // to this player, and is not from now on
};
