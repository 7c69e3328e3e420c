#pragma once

#include "screens/campaigns/Offer.h"

#include <set>

class DailyBonus;

// All offers of the store's packages, and when each of them is shown.
class Offers {
public:
    Offers(Client& client, DailyBonus& bonus);

private:
    Offer& Of(OfferType type) const;
    void OfferAfter(Event<>& deed, OfferType type);
    void Renew();
    std::chrono::milliseconds RestSinceFetch(const ProductPackage& package) const;
    void OfferAfterAds();
    Task<void> CheckChipOffer();
    Task<void> FetchWelcome();

    Client& _client;
    std::vector<std::unique_ptr<Offer>> _offers;
    std::set<OfferType> _deeds; // offers for which the player has done what is needed since the login
    bool _areNew = false;       // false until the offers are made for this login
    bool _isChecking = false;
    bool _isFetching = false;
    bool _hasWelcome = false;
    bool _isBeginner = false; // at the login

public:
    Lifetime lifetime;
};
