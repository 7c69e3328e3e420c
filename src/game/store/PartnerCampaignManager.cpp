#include "game/store/PartnerCampaignManager.h"

#include "game/foundation/localization/Localization.h"
#include "game/foundation/web/BonusCalls.h"
#include "game/foundation/web/WebService.h"

namespace {

const WebCall& CallOf(PartnerType brand) {
    switch (brand) {
    case PartnerType::Pepsi:
        return WebCalls::PepsiTicket;
    case PartnerType::FritoLay:
        return WebCalls::FritoLayTicket;
    case PartnerType::Gillette:
        return WebCalls::GilletteTicket;
    default:
        return WebCalls::VodafoneTicket;
    }
}

bool IsInTurkish() { return Localization::CurrentLanguage() == Languages::Turkish; }

} // namespace

PartnerCampaignManager::PartnerCampaignManager(LoginEvents& login, WebService& web) : _web(web) {
    login.loggedIn.Subscribe(lifetime, [this](const LoginResponse&) { CheckPartnerCampaign(); });
}

void PartnerCampaignManager::CheckPartnerCampaign() {
    _partners.clear();
    if (IsInTurkish())
        Fetch();
}

Task<void> PartnerCampaignManager::Fetch() {
    const int fetch = ++_fetch;
    const auto answer = co_await _web.Ask<PartnerCampaignResponse>(WebCalls::PartnerCampaign);
    if (!answer || !answer->channels || fetch != _fetch)
        co_return;
    _showsFriendGiftChip = answer->show_friend_gift_chip_page;
    _partners.clear();
    for (const PartnerChannel& channel : *answer->channels) {
        std::erase_if(_partners, [&](const auto& other) { return other.PartnerType() == channel.PartnerType(); });
        if (channel.PartnerType() != PartnerType::None)
            _partners.push_back(channel);
    }
    OnPartnerStatusesUpdated.Raise();
}

std::vector<PartnerChannel> PartnerCampaignManager::Partners() const {
    return IsInTurkish() ? _partners : std::vector<PartnerChannel>();
}

const PartnerChannel* PartnerCampaignManager::Find(PartnerType brand) const {
    const auto found = std::ranges::find(_partners, brand, &PartnerChannel::PartnerType);
    return found == _partners.end() || !IsInTurkish() ? nullptr : &*found;
}

Task<std::optional<CheckPartnerCodeResponse>> PartnerCampaignManager::CheckCode(PartnerChannel channel, QString code) {
    const PartnerType brand = channel.PartnerType();
    const bool isPepsis = brand == PartnerType::Pepsi || brand == PartnerType::FritoLay; // one company runs both
    return _web.Ask<CheckPartnerCodeResponse>(CallOf(brand),
                                              {{"path", channel.path}, {isPepsis ? "pepsi_ticket" : "ticket", code}});
}
