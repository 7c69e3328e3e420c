#pragma once

#include "game/foundation/web/StoreRecords.h"
#include "standin/Desk.h"

// What the web service sells: chips, tickets and the social package. It gives the buyer what the store has sold, once,
// whoever brings the receipt.
class StoreDesk : public Desk {
public:
    explicit StoreDesk(GameServer& server);

    static std::vector<DeskWord> Words();
    static FetchProductsResponse Products();

private:
    std::optional<QString> SaleAt(size_t place) const;
    JsonObject ProductsFor(const Account& account, bool isForBeginners = false) const;
    JsonObject Confirm(const HttpRequest& request);
    bool IsUndecided(const StoreOrder& order);
    void Grant(Account& buyer, const ProductItem& product);

    std::optional<std::chrono::milliseconds> _opened;         // when the first player came in
    std::map<QString, std::chrono::milliseconds> _firstAsked; // by token
};
