#pragma once

#include "game/foundation/web/StoreRecords.h"
#include "game/foundation/web/WebService.h"
#include "sdk/payments/InAppPurchaseServiceBase.h"

class CurrentUser;

// Has receipts confirmed by the game's own web service, which then gives the buyer the goods.
class MobileIapService : public InAppPurchaseServiceBase {
public:
    MobileIapService(WebService& web, const CurrentUser& user) : _web(web), _user(user) {}

    Task<CreateTransactionResult> CreateTransaction(TransactionData transaction,
                                                    std::optional<PassthroughData> data) override;

    Event<CampaignVerificationData> OnExtraDataReceived; // also with a refusal

private:
    WebService& _web;
    const CurrentUser& _user;
};
