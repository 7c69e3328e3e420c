#pragma once

#include "game/foundation/web/WebCall.h"

namespace WebCalls {

inline constexpr WebCall Products{"FetchProductsRequest", WebMethod::Post, "npe/mobile_products.php", "uid,vr=3"};
inline constexpr WebCall WelcomeCampaign{"FetchWelcomeCampaignRequest", WebMethod::Post, "npe/mobile_products.php",
                                         "uid,vr=3,group_id=g3"};
inline constexpr WebCall FacebookPurchase{"FacebookPurchaseVerificationRequest", WebMethod::Post, "npe/callback.php",
                                          "route=order_status/update", "signed_request,payment_id,status"};
inline constexpr WebCall AndroidPurchase{"AndroidPurchaseVerificationRequest", WebMethod::Post,
                                         "npe/mobile_callback.php", "",
                                         "client_app_version,platform=android,uid,json,payment_key,retry"};
inline constexpr WebCall IosPurchase{"IosPurchaseVerificationRequest", WebMethod::Post, "npe/mobile_callback.php", "",
                                     "client_app_version,platform,uid,transaction_id,payment_key=,retry"};
inline constexpr WebCall FraudCheck{"FraudCheckRequest",           WebMethod::Post, "fraud_check.php", "",
                                    "uid,hash,time,interval,type", "uid,time,*",    Salt::FraudCheck};
inline constexpr WebCall PurchaseConfirmation{"PurchaseConfirmationRequest", WebMethod::Post, "purchaseSuccess.php", "",
                                              "order_id"};
inline constexpr WebCall TournamentBuyMoneyTest{"TournamentBuyMoneyTestRequest", WebMethod::Post, "buyMoneyTest.php",
                                                "uid,money"};

} // namespace WebCalls
