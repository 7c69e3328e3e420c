#pragma once

#include "game/foundation/web/WebCall.h"

namespace WebCalls {

inline constexpr WebCall FortuneTellerSummary{"FortuneTellerSummaryRequest", WebMethod::Get,
                                              "fortune_teller/get_summary"};
inline constexpr WebCall FortuneTellerDetails{"FortuneTellerDetailsRequest", WebMethod::Get,
                                              "fortune_teller/get_details"};
inline constexpr WebCall FortuneTellerJoin{"FortuneTellerJoinRequest", WebMethod::Post, "fortune_teller/join"};
inline constexpr WebCall FortuneTellerLeave{"FortuneTellerLeaveRequest", WebMethod::Post, "fortune_teller/leave"};
inline constexpr WebCall FortuneTellerLeaveToCollect{"FortuneTellerLeaveToCollectRequest", WebMethod::Post,
                                                     "fortune_teller/leave_to_collect"};
inline constexpr WebCall FortuneTellerLeaveSpinWheel{"FortuneTellerLeaveSpinWheelRequest", WebMethod::Post,
                                                     "fortune_teller/leave_spin_wheel"};
inline constexpr WebCall FortuneTellerCollect{"FortuneTellerCollectRequest", WebMethod::Post, "fortune_teller/collect"};
inline constexpr WebCall FortuneTellerResetCooldown{"FortuneTellerResetCooldownRequest", WebMethod::Post,
                                                    "fortune_teller/skip_cooldown"};
inline constexpr WebCall FortuneTellerRetry{"FortuneTellerRetryRequest", WebMethod::Post, "fortune_teller/retry"};
inline constexpr WebCall FortuneTellerSelectCup{"FortuneTellerSelectCupRequest", WebMethod::Post,
                                                "fortune_teller/select_cup", "", "cup_index"};

} // namespace WebCalls
