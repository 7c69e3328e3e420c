#pragma once

#include "game/foundation/web/WebCall.h"

namespace WebCalls {

inline constexpr WebCall Achievements{"FetchAchievementsRequest", WebMethod::Get, "asset/achievements"};
inline constexpr WebCall Frames{"FetchFramesRequest", WebMethod::Get, "asset/frames"};
inline constexpr WebCall Gifts{"FetchGiftsRequest", WebMethod::Get, "asset/gifts"};
inline constexpr WebCall Avatars{"FetchRemoteAvatarListRequest", WebMethod::Get, "asset/avatars/"};
inline constexpr WebCall Leaderboard{"LeaderboardRequest", WebMethod::Get, "leaderboard", "room_id"};
inline constexpr WebCall ReportUser{"ReportUserRequest", WebMethod::Post, "profileReport.php", "",
                                    "myUserId,categoryId,userId,messageTxt,chatStr"};
inline constexpr WebCall ReportDsa{"ReportDsaRequest", WebMethod::Post, "dsa/complaint", "",
                                   "user_complaint,category_ids,email,report_type,data"};

// support; whoever knows the addresses in its answers can open them
inline constexpr WebCall Feedback{.Name = "FeedbackRequest",
                                  .Method = WebMethod::Post,
                                  .EndPoint = "feedback",
                                  .Form = "browser_info,type,email,user_message,screenshot_available",
                                  .IsSecret = true};
inline constexpr WebCall AnonymousFeedback{.Name = "AnonymousFeedbackRequest",
                                           .Method = WebMethod::Post,
                                           .EndPoint = "feedback/anonymous",
                                           .Form = "browser_info,type,email,user_message",
                                           .IsSecret = true};
inline constexpr WebCall GameLog{.Name = "GameLogRequest",
                                 .Method = WebMethod::Post,
                                 .EndPoint = "feedback/game-log",
                                 .Form = "browser_info,type,unique_id,screenshot_available",
                                 .IsSecret = true};

} // namespace WebCalls
