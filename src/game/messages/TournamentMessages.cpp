#include "game/messages/TournamentMessages.h"

#include "sdk/core/RecordCodec.h"

template struct RecordCodec<TournamentBidRequest>;
template struct RecordCodec<TournamentEnterRequest>;
template struct RecordCodec<TournamentEnterResponse>;
template struct RecordCodec<TournamentJoinRoomRequest>;
template struct RecordCodec<TournamentJoinRoomResponse>;
template struct RecordCodec<TournamentExitRequest>;
template struct RecordCodec<TournamentExitResponse>;
template struct RecordCodec<TournamentEmojiRequest>;
template struct RecordCodec<TournamentEmojiResponse>;
template struct RecordCodec<TournamentClaimRequest>;
template struct RecordCodec<TournamentClaimResponse>;
template struct RecordCodec<TournamentGameData>;
template struct RecordCodec<TournamentJoinTableRequest>;
template struct RecordCodec<TournamentJoinTableResponse>;
template struct RecordCodec<TournamentUnlockEmojiRequest>;
template struct RecordCodec<TournamentRetryRequest>;
template struct RecordCodec<TournamentRetryResponse>;
template struct RecordCodec<TournamentRetryPassedRequest>;
template struct RecordCodec<TournamentCheatWinnerRequest>;
template struct RecordCodec<TournamentFillTableRequest>;
template struct RecordCodec<TournamentResetRequest>;
template struct RecordCodec<TournamentResetResponse>;
template struct RecordCodec<TournamentUserProfile>;
template struct RecordCodec<TournamentFetchUserInfoRequest>;
template struct RecordCodec<TournamentFetchUserInfoResponse>;
template struct RecordCodec<TournamentPlayerJoinTable>;
template struct RecordCodec<TournamentGameResultPlayer>;
template struct RecordCodec<TournamentGameResultResponse>;
template struct RecordCodec<TournamentUserInfoUpdateResponse>;
template struct RecordCodec<TournamentGameStartResponse>;
template struct RecordCodec<TournamentMaintenanceResponse>;
