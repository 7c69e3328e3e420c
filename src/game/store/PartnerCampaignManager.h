#pragma once

#include "game/foundation/web/BonusRecords.h"
#include "game/player/LoginEvents.h"

class WebService;

// The brands whose codes bring chips or tickets. They run in Turkish only.
class PartnerCampaignManager {
public:
    PartnerCampaignManager(LoginEvents& login, WebService& web);

    void CheckPartnerCampaign();                  // after a login, and in another language
    std::vector<PartnerChannel> Partners() const; // at most one for each brand
    const PartnerChannel* Find(PartnerType brand) const;
    bool ShowFriendGiftChip() const { return _showsFriendGiftChip; }

    // What the service says to a code; nothing if it cannot be asked.
    Task<std::optional<CheckPartnerCodeResponse>> CheckCode(PartnerChannel channel, QString code);

    Event<> OnPartnerStatusesUpdated;

private:
    Task<void> Fetch();

    WebService& _web;
    std::vector<PartnerChannel> _partners;
    bool _showsFriendGiftChip = true;
    int _fetch = 0; // the latest

public:
    Lifetime lifetime;
};
