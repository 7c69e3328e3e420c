#include "game/store/TapjoyManager.h"

#include "game/foundation/Logger.h"
#include "game/foundation/web/BonusCalls.h"
#include "game/foundation/web/WebService.h"
#include "game/player/CurrentUser.h"
#include "game/player/ExperimentService.h"
#include "game/player/analytics/Analytics.h"

#include <QRandomGenerator>

namespace {

constexpr int firstClickId = 100'000;
constexpr int endOfClickIds = 999'999;

const char* NameOfStoreButton(PlacementType placement) {
    return placement == PlacementType::ChipOfferWall ? "chip" : "ticket";
}

} // namespace

TapjoyManager::TapjoyManager(LoginEvents& login, WebService& web, const CurrentUser& user,
                             const ExperimentService& experiments)
    : _web(web),
      _user(user),
      _experiments(experiments) {
    login.firstLoads.Add([this] { return InitializeTapjoyAsync(); });
    login.loggedOut.Subscribe(lifetime, [this] { _status = {}; });
}

// Without an answer there are no offers.
Task<bool> TapjoyManager::InitializeTapjoyAsync() {
    const auto answer = co_await _web.AskForPlayer<TapJoyStatusResponse>(WebCalls::TapJoyStatus);
    _status = answer.value_or(TapJoyStatusResponse());
    OnStatusUpdated.Raise();
    co_return answer.has_value();
}

bool TapjoyManager::IsOfferwallAvailable(PlacementType placement) const {
    return placement == PlacementType::ChipOfferWall ? Status().chip : Status().ticket;
}

bool TapjoyManager::IsLevelSufficient() const { return _user.Level >= Status().min_level; }

int32_t TapjoyManager::PromoMultiplier() const {
    const int32_t amount = _experiments.TapjoyPromoMultipliersExperiment.TapjoyPromoMultiplierAmount;
    return amount > 1 && _user.IsLoggedIn() && IsLevelSufficient() ? amount : 1;
}

int32_t TapjoyManager::PromoMultiplier(PlacementType placement) const {
    const bool isOfChips =
        _experiments.TapjoyPromoMultipliersExperiment.TapjoyPromoCurrencyType == TapjoyPromoCurrencyType::chip;
    return isOfChips == (placement == PlacementType::ChipOfferWall) ? PromoMultiplier() : 1;
}

Task<OfferwallEnd> TapjoyManager::OpenOfferwall(PlacementType placement, OfferwallOrigin origin) {
    Logger::Info("[TapjoyManager] :: OpenOfferwall : Showing offerwall for placement " + NameOf(placement));
    if (!IsLevelSufficient()) {
        SendOfferWallClickEvent(placement, "restricted");
        co_return OfferwallEnd::UserLevelInsufficient;
    }
    if (!showOfferwall)
        co_return OfferwallEnd::ConnectionFailure;
    const OfferwallEnd end = co_await showOfferwall(
        placement, [this, placement, origin] { SendWallEvent(placement, origin, "tapjoy_open"); });
    if (end == OfferwallEnd::Dismissed) {
        SendWallEvent(placement, origin, "close");
        _clickIds.clear();
        if (origin == OfferwallOrigin::Store)
            SendOfferWallSeenEvent(placement);
    }
    co_return end;
}

bool TapjoyManager::HasRewards() const {
    return Status().is_service_available
           && (_status.reward.chip.total_amount > 0 || _status.reward.ticket.total_amount > 0);
}

Task<std::optional<TapjoyRewardsResponse>> TapjoyManager::ClaimRewards() {
    const TapjoyRewardsResponse waiting = std::exchange(_status.reward, {}); // nobody asks for it twice
    const auto paid = co_await _web.AskForPlayer<TapjoyRewardsResponse>(WebCalls::TapjoyRewards);
    if (!paid)
        _status.reward = waiting;
    co_return paid;
}

QString TapjoyManager::ClickId(OfferwallOrigin origin) {
    QString& id = _clickIds[origin];
    if (id.isEmpty())
        id = QString::number(QRandomGenerator::global()->bounded(firstClickId, endOfClickIds));
    return id;
}

void TapjoyManager::SendOfferWallSeenEvent(PlacementType placement) {
    Analytics::Track({.Counter = "offer_wall",
                      .Attribute = ClickId(OfferwallOrigin::Store),
                      .Kingdom = "seen",
                      .Phylum = EventUnit().Add("status").Add(IsOfferwallAvailable(placement) ? "active" : "inactive"),
                      .Class = NameOfStoreButton(placement),
                      .Family = IsLevelSufficient() ? "eligible" : "restricted",
                      .Genus = Analytics::GetUserInfo()});
}

void TapjoyManager::SendOfferWallClickEvent(PlacementType placement, const QString& family) {
    Analytics::Track({.Counter = "offer_wall",
                      .Attribute = ClickId(OfferwallOrigin::Store),
                      .Kingdom = "click",
                      .Class = NameOfStoreButton(placement),
                      .Family = family,
                      .Genus = Analytics::GetUserInfo()});
}

void TapjoyManager::SendWallEvent(PlacementType placement, OfferwallOrigin origin, const QString& what) {
    const QString prefix = origin == OfferwallOrigin::Promo ? "promo_popup_" : "";
    Analytics::Track({.Counter = "offer_wall",
                      .Attribute = ClickId(origin),
                      .Kingdom = what,
                      .Class = prefix + NameOfStoreButton(placement),
                      .Genus = Analytics::GetUserInfo()});
}

void TapjoyManager::SendOfferwallPromoEvent(PlacementType placement, const QString& what) {
    if (what == "seen")
        _clickIds.erase(OfferwallOrigin::Promo);
    Analytics::Track({.Counter = "offer_wall",
                      .Attribute = ClickId(OfferwallOrigin::Promo),
                      .Kingdom = QString("promo_popup_") + NameOfStoreButton(placement),
                      .Phylum = what,
                      .Class = "lobby",
                      .Genus = Analytics::GetUserInfo()});
    if (what == "close")
        _clickIds.erase(OfferwallOrigin::Promo);
}

void TapjoyManager::SendOfferWallOfferCompletedEvent(const QString& currency, int64_t amount) {
    Analytics::Track({.Counter = "offer_wall",
                      .Kingdom = "offer_complete",
                      .Phylum = EventUnit().Add(currency).Add(amount),
                      .Genus = Analytics::GetUserInfo()});
}
