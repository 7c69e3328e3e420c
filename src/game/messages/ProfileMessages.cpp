#include "game/messages/ProfileMessages.h"

#include "sdk/core/RecordCodec.h"

template struct RecordCodec<UserAchievementProcess>;
template struct RecordCodec<UserAchievement>;
template struct RecordCodec<UserProfile>;
template struct RecordCodec<FetchUserInfoRequest>;
template struct RecordCodec<FetchUserInfoResponse>;
template struct RecordCodec<UserSettingsRequest>;
template struct RecordCodec<ChangeProfileFrameRequest>;
template struct RecordCodec<ChangeProfileFrameResponse>;
template struct RecordCodec<ProfileFrameEarnedResponse>;
template struct RecordCodec<PlayerProfileFrameChangedResponse>;
template struct RecordCodec<MobileMessageButton>;
template struct RecordCodec<MobileMessageMessage>;
template struct RecordCodec<MobileMessageResponse>;
template struct RecordCodec<AutoFeedbackRequest>;
template struct RecordCodec<AutoFeedbackResponse>;
template struct RecordCodec<ChangeProfileNameRequest>;
template struct RecordCodec<ChangeProfileNameResponse>;
template struct RecordCodec<ChangeProfileAvatarRequest>;
template struct RecordCodec<ChangeProfileAvatarResponse>;
template struct RecordCodec<ClaimTimeBonusRequest>;
template struct RecordCodec<ClaimTimeBonusResponse>;
template struct RecordCodec<AdminChangeUserStatusRequest>;
template struct RecordCodec<CompletedAchievementResponse>;
