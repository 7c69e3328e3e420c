#pragma once

#include "game/foundation/web/WebCall.h"

namespace WebCalls {

inline constexpr WebCall WebLogin{.Name = "WebLoginRequest",
                                  .Method = WebMethod::Post,
                                  .EndPoint = "login",
                                  .Form = "device_id,hash,time,device_type,version,uid,onesignal_player_id,"
                                          "login_type,?d_usr,device_token,?identity_token,?access_token,?fpt,?lang",
                                  .Signature = "device_id,*,time",
                                  .IsSecret = true,
                                  .Timeout = std::chrono::seconds(20)};
inline constexpr WebCall FPT{.Name = "FPTRequest",
                             .Method = WebMethod::Post,
                             .EndPoint = "fpt/token/facebook",
                             .Form = "uid,access_token,device_id,device_type",
                             .IsSecret = true};
inline constexpr WebCall FPTRefresh{.Name = "FPTRefreshRequest",
                                    .Method = WebMethod::Post,
                                    .EndPoint = "fpt/refresh",
                                    .Form = "device_id,device_type,secret,token,uid",
                                    .IsSecret = true};
inline constexpr WebCall InitialConfig{"FetchInitialConfigRequest", WebMethod::Get, "initial_config"};
inline constexpr WebCall FacebookStatus{"FacebookStatusRequest", WebMethod::Post, "facebook_status.php"};
inline constexpr WebCall PaymentInfo{"PaymentInfoRequest", WebMethod::Post, "payment_info.php", "",
                                     "time,uid,hash",      "uid,*,time",    Salt::PaymentInfo};

// the accounts of a guest
inline constexpr WebCall GoogleDevices{.Name = "GetActiveDevicesWithGoogleIdRequest",
                                       .Method = WebMethod::Get,
                                       .EndPoint = "identity_platform/google_id/get_active_devices",
                                       .Form = "hash,google_id",
                                       .Signature = "*,google_id",
                                       .Salt = Salt::DeviceIdentity,
                                       .IsSecret = true};
inline constexpr WebCall SaveGooglePlayerId{.Name = "SaveGooglePlayerIdRequest",
                                            .Method = WebMethod::Post,
                                            .EndPoint = "identity_platform/google_id/save",
                                            .Form = "hash,primary=1,device_id,google_id",
                                            .Signature = "*,google_id",
                                            .Salt = Salt::DeviceIdentity,
                                            .IsSecret = true};
inline constexpr WebCall GameCenterDevices{.Name = "GetActiveDevicesWithGameCenterIdRequest",
                                           .Method = WebMethod::Get,
                                           .EndPoint = "identity_platform/game_center_id/get_active_devices",
                                           .Form = "hash,game_center_id",
                                           .Signature = "*,game_center_id",
                                           .Salt = Salt::DeviceIdentity,
                                           .IsSecret = true};
inline constexpr WebCall SaveGameCenterId{.Name = "SaveGameCenterIdRequest",
                                          .Method = WebMethod::Post,
                                          .EndPoint = "identity_platform/game_center_id/save",
                                          .Form = "hash,primary=1,device_id,game_center_id",
                                          .Signature = "*,game_center_id",
                                          .Salt = Salt::DeviceIdentity,
                                          .IsSecret = true};
inline constexpr WebCall DeviceIdByIdfa{.Name = "GetDeviceIdByIdfaRequest",
                                        .Method = WebMethod::Get,
                                        .EndPoint = "identity_platform/idfa/get_active_device",
                                        .Form = "hash,idfa",
                                        .Signature = "*,idfa",
                                        .Salt = Salt::DeviceIdentity,
                                        .IsSecret = true};
inline constexpr WebCall SaveIdfa{.Name = "SaveIdfaRequest",
                                  .Method = WebMethod::Post,
                                  .EndPoint = "identity_platform/idfa/save",
                                  .Form = "hash,primary=1,idfa,device_id",
                                  .Signature = "*,idfa",
                                  .Salt = Salt::DeviceIdentity,
                                  .IsSecret = true};

} // namespace WebCalls
