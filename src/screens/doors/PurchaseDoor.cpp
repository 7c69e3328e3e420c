#include "screens/doors/PurchaseDoor.h"

#include "engine/popups/LoadingController.h"
#include "engine/popups/MessagePopup.h"
#include "game/foundation/Logger.h"
#include "game/foundation/logging/CrashReportService.h"
#include "game/foundation/web/StoreCalls.h"
#include "game/foundation/web/WebService.h"
#include "game/lobby/TournamentManager.h"
#include "game/player/CurrentUser.h"
#include "game/player/VipService.h"
#include "game/player/analytics/Analytics.h"
#include "game/player/analytics/MarketingService.h"
#include "game/store/ProductInventory.h"

namespace {

struct PurchaseFailureException : std::runtime_error {
    using runtime_error::runtime_error;
};
struct PurchaseFailureGooglePlayVersionException : std::runtime_error {
    using runtime_error::runtime_error;
};

ErrorType ErrorOf(BillingStatus status) {
    switch (status) {
    case BillingStatus::Cancel:
        return ErrorType::PurchaseCancelled;
    case BillingStatus::VerificationError:
        return ErrorType::IapVerificationError;
    case BillingStatus::ServiceNotInitialized:
        return ErrorType::IapNotInitialized;
    case BillingStatus::GooglePlaySettingsError:
        return ErrorType::GooglePlaySettingsError;
    case BillingStatus::FacebookPaymentError:
        return ErrorType::FacebookPaymentError;
    default:
        return ErrorType::Default;
    }
}

// A purchase that the player has cancelled, or that may still succeed, is no failure.
void ReportFailure(BillingStatus status) {
    if (status == BillingStatus::Cancel || status == BillingStatus::VerificationError)
        return;
    const std::string message = ("Purchase Failed with Status: " + NameOf(status)).toStdString();
    CrashReportService::LogException(status == BillingStatus::GooglePlayVersionTooOld
                                         ? std::make_exception_ptr(PurchaseFailureGooglePlayVersionException(message))
                                         : std::make_exception_ptr(PurchaseFailureException(message)));
}

} // namespace

PurchaseDoor::PurchaseDoor(Client& client) : _client(client) {
    client.billing.OnRetriedTransactionCompleted.Subscribe(lifetime, [this](const BillingResult& late) {
        if (late.PurchasingUserId != _client.user.UserId)
            return;
        CountTickets(late);
        Refresh();
        vipPointsChanged.Raise();
    });
}

// A purchase may raise the VIP grade, which changes the products' amounts; and an offer may be sold out.
void PurchaseDoor::Refresh() const {
    _client.vip.SetDirty();
    _client.products.SyncProductsAndCampaigns(); // nobody waits for it
}

// Bought tickets open tournaments.
void PurchaseDoor::CountTickets(const BillingResult& bought) const {
    if (bought.Type() == ProductType::Ticket)
        _client.tournaments.OnTicketPurchaseSucceeded(bought.Amount);
}

Task<PurchaseEnd> PurchaseDoor::Buy(ProductItem product, std::optional<AnalyticsEvent> event, bool isAtTable) {
    if (_isBuying) {
        WaitForEnd();
        co_return PurchaseEnd{Error{ErrorType::PurchaseCancelled}, {}};
    }
    _isBuying = true;
    const Undo bought([this] { _isBuying = false; });
    Undo loading = LoadingController::Instance().Show(0ms);
    Logger::Info("[PurchaseDoor]::Buy " + product.id);
    const auto points = _client.vip.Points();
    PurchaseEnd end{co_await CheckFraud(product), {}};
    if (end.IsBought()) {
        const Task<PurchaseEnd> payment = Pay(product);
        if (isAtTable)
            loading = {};
        end = co_await payment;
    }
    if (end.IsBought()) {
        const bool areKnown = points == _client.vip.Points(); // else those that the service has told may contain these
        if (areKnown)
            _client.vip.AddVipPoint(product.vip_point);
        Refresh();
        if (!areKnown)
            vipPointsChanged.Raise();
        if (event)
            Report(product, *event);
    }
    loading = {};
    if (end.Error && !end.IsCancelled())
        Explain(end);
    co_return end;
}

// A lost connection has removed the turning star, though the purchase goes on.
Task<void> PurchaseDoor::WaitForEnd() {
    const Undo loading = LoadingController::Instance().Show();
    while (_isBuying)
        co_await NextFrame();
}

Task<std::optional<Error>> PurchaseDoor::CheckFraud(ProductItem product) {
    const auto answer = co_await _client.web.AskForPlayer<FraudCheckResponse>(
        WebCalls::FraudCheck,
        {{"uid", _client.user.UserId}, {"interval", product.AmountAsLong()}, {"type", product.type}});
    if (!answer)
        co_return Error{ErrorType::RestError};
    Logger::Info("Fraud response: " + NameOf(answer->status));
    switch (answer->status) {
    case FraudStatus::Success:
        co_return std::nullopt;
    case FraudStatus::Blacklisted:
        co_return Error{ErrorType::IapBlacklistedError};
    case FraudStatus::Fraudulent:
        co_return Error{ErrorType::IapFraudError};
    }
    co_return Error{ErrorType::Default};
}

Task<PurchaseEnd> PurchaseDoor::Pay(ProductItem product) {
    const BillingResult result = co_await _client.billing.PurchaseItem(product);
    if (result.BillingStatus == BillingStatus::Ok) {
        CountTickets(result);
        co_return PurchaseEnd{std::nullopt, result};
    }
    ReportFailure(result.BillingStatus);
    co_return PurchaseEnd{Error{ErrorOf(result.BillingStatus)}, result};
}

void PurchaseDoor::Report(const ProductItem& product, AnalyticsEvent event) const {
    const CurrentUser& user = _client.user;
    const QString currency = product.UserCurrency(user.Currency);
    event.Counter = "purchase";
    event.Family = EventUnit().Add("package_name").Add(product.id);
    event.Genus = EventUnit().Add(user.Chips).Add(user.Tickets);
    event.Value = product.AmountAsLong();
    event.Attribute = EventUnit().Add(currency).Add(product.PriceAmountForTracking(user.Currency));
    Analytics::Track(event);
    _client.marketing.TrackPurchase(product.RawPrice(user.Currency), currency, product.id);
}

// A payment that is not confirmed yet is no error: the goods may still come.
Task<void> PurchaseDoor::Explain(PurchaseEnd end) {
    const bool isFacebooks = end.Error->Type == ErrorType::FacebookPaymentError;
    const bool isOpen = end.Error->Type == ErrorType::IapVerificationError;
    const bool isDeclined = end.Result.IsDeclined;
    Question question = Question::Error(isFacebooks  ? Localization::Localized("facebook_payment_error")
                                        : isDeclined ? Localization::Localized("iap_payment_declined")
                                                     : end.Error->ErrorMessage(),
                                        !isFacebooks && !isOpen && !isDeclined); // where a letter to support would help
    if (isOpen) {
        question.sealColor = "plum";
        question.symbol = "time";
    }
    co_await MessagePopup::Ask(question);
}
