#pragma once

#include "screens/campaigns/DailyBonusPopup.h"
#include "screens/campaigns/EventIntroduction.h"
#include "screens/campaigns/Interstitials.h"
#include "screens/campaigns/Notices.h"
#include "screens/campaigns/OfferPopup.h"
#include "screens/campaigns/Offers.h"
#include "screens/campaigns/OfferwallPromo.h"
#include "screens/campaigns/WatchAndEarn.h"

// Everything that the game offers by itself: the gift of the day, notices and the store's offers.
class CampaignsFeature {
public:
    explicit CampaignsFeature(Client& client)
        : _bonus(client),
          _offers(client, _bonus),
          _notices(client),
          _introductions(client),
          _interstitials(client),
          _watchAndEarn(client),
          _offerwall(client) {}

    static std::vector<PanelRow> Panels() {
        return {DailyBonusPopup::Row(), OfferPopup::Row(), EventIntroductionPopup::Row(), WatchAndEarn::Row(),
                OfferwallPromo::Row()};
    }

private:
    DailyBonus _bonus;
    Offers _offers;
    Notices _notices;
    EventIntroduction _introductions;
    Interstitials _interstitials;
    WatchAndEarn _watchAndEarn;
    OfferwallPromo _offerwall;
};
