#pragma once

#include "game/store/BillingResult.h"
#include "sdk/core/Task.h"
#include "sdk/core/json/JsonValue.h"

#include <functional>

class CurrentUser;
class WebService;

// What the social network's pay dialog says of a payment, beside its end.
struct FacebookBillingResult : BillingResult {
    QString ErrorCode;
    QString PaymentId;
    QString SignedRequest; // the proof: nothing of it may be logged
    QString Status;
};

// Sells inside the social network's own pages: its pay dialog takes the money, and the game's web service verifies the
// payment. Each purchase ends once, and nothing of it is remembered. A game that runs elsewhere has no dialog. No build
// here uses it; one for the social network's own pages will.
class FacebookBillingService {
public:
    // Opens the dialog for the product at this address.
    using PayDialog = std::function<Task<JsonValue>(QString productUrl, QString requestId)>;

    FacebookBillingService(WebService& web, const CurrentUser& user, PayDialog pay = {})
        : _web(web),
          _user(user),
          _pay(std::move(pay)) {}

    Task<FacebookBillingResult> PurchaseItem(ProductItem item);

private:
    Task<FacebookBillingResult> FacebookPayAsync(QString productUrl, QString requestId);
    static FacebookBillingResult ResultOf(const JsonObject& answer, const QString& requestId);

    WebService& _web;
    const CurrentUser& _user;
    const PayDialog _pay;

public:
    Lifetime lifetime;
};
