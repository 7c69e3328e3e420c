#pragma once

#include "game/foundation/web/WebCall.h"

namespace WebCalls {

inline constexpr WebCall SpinWheelData{"FetchSpinWheelDataRequest", WebMethod::Get, "event/spin_wheel", "",
                                       "?event_type"};
inline constexpr WebCall SpinWheelSpin{"SpinWheelSpinRequest", WebMethod::Post, "event/spin_wheel/spin", "",
                                       "event_id,?event_type,?retry"};
inline constexpr WebCall SpinWheelReset{"SpinWheelResetRequest", WebMethod::Post, "event/spin_wheel/reset", "",
                                        "?event_type"};

inline constexpr WebCall Leagues{"FetchLeaguesDataRequest", WebMethod::Get, "league/summary"};
inline constexpr WebCall LeagueDetail{"LeagueDetailRequest", WebMethod::Get, "league/detail/{event_id}"};
inline constexpr WebCall LeagueClaimableBonus{"LeagueClaimableBonusRequest", WebMethod::Get, "league/info/{event_id}"};
inline constexpr WebCall LeagueChampions{"LeagueChampionsUserListRequest", WebMethod::Get,
                                         "league/champions/{event_id}"};
inline constexpr WebCall LeagueRank{"FetchUserLeagueAdditionalRequest", WebMethod::Get,
                                    "league/current_rank/{event_id}"};
inline constexpr WebCall LeagueHistory{"FetchUserLeagueHistoryRequest", WebMethod::Get, "league/seasons/{uid}"};
inline constexpr WebCall LeagueClaimBonus{"LeagueClaimBonusRequest", WebMethod::Post, "league/claim_bonus", "",
                                          "event_id"};

inline constexpr WebCall Vip{"FetchVipDataRequest", WebMethod::Get, "vip"};
inline constexpr WebCall GameFeatures{"FetchGameFeaturesRequest", WebMethod::Get, "user/features/"};
inline constexpr WebCall SingleGameFeature{"FetchSingleGameFeatureRequest", WebMethod::Get, "user/feature/", "",
                                           "feature_name"};
inline constexpr WebCall ApplyTrial{"ApplyTrialRequest", WebMethod::Post, "user/feature/apply_trial", "",
                                    "feature_name"};
inline constexpr WebCall ConvertCurrency{"ConvertCurrencyToFeatureRequest", WebMethod::Post,
                                         "user/feature/convert_currency_to_feature", "", "feature_name,currency_type"};

} // namespace WebCalls
