#pragma once

#include "game/messages/TableRecords.h"

// Refusals, as the error codes of the three answers.
NAMED_ENUM(CreateSocialTableRejectReason, NONE, NOT_HAVE_FEATURE, CHIPS_ARE_LOWER_THAN_BET,
           CHIPS_ARE_TOO_HIGHER_THAN_BET)
NAMED_ENUM(JoinSocialTableRejectReason, NONE, NOT_ENOUGH_CHIPS, CANNOT_FIND_TABLE, OWNER_NOT_ON_THE_TABLE,
           TABLE_IS_FULL, NOT_ENOUGH_LEVEL)
NAMED_ENUM(JoinVoiceBasicTableRejectReason, NONE, TABLE_IS_NOT_SOCIAL, UNKNOWN, NOT_ENOUGH_CHIP, NOT_ENOUGH_LEVEL)

NAMED_ENUM(JoinVoiceBasicTableResponseStatus, Accepted = 1, Rejected, TableFull, TableClosed)

struct SocialGameData {
    int64_t TableId = 0;
    int64_t Password = 0;
    int64_t OwnerId = 0;
    int64_t Bet = 0;
    bool IsHelpGame = false;
    bool IsIncrementGame = false;
    bool IsTeamGame = false;
    int32_t MaxRound = 0;
    int32_t Round = 0;
    bool IsVoiceChatEnabled = false;

    FIELDS(TableId, Password, OwnerId, Bet, IsHelpGame, IsIncrementGame, IsTeamGame, MaxRound, Round,
           IsVoiceChatEnabled)
};

// A table for friends, behind a password. `JoinSocialTableResponse` follows its answer.
struct CreateSocialTableRequest {
    static constexpr int32_t Code = 8000;

    int64_t Bet = 0;
    bool Help = false;
    bool Inc = false;
    bool Team = false;
    int32_t MaxRound = 0;

    FIELDS(Bet, Help, Inc, Team, MaxRound)
};

struct CreateSocialTableResponse : GameResponse {
    static constexpr int32_t Code = 8000;

    int32_t Password = 0;

    FIELDS_AFTER(GameResponse, Password)
};

struct JoinSocialTableRequest {
    static constexpr int32_t Code = 8001;

    int32_t Password = 0;

    FIELDS(Password)
};

struct JoinSocialTableResponse : GameResponse {
    static constexpr int32_t Code = 8001;

    SocialGameData GameData;
    std::vector<Player> Players;
    float ExtraWaitTime = 0;
    int32_t GameStartDuration = 0;

    const Player* TableOwner() const; // null if the owner is not there

    FIELDS_AFTER(GameResponse, GameData, Players, ExtraWaitTime, GameStartDuration)
};

// Asks the owner of a voice table for a seat.
struct JoinVoiceBasicTableRequest {
    static constexpr int32_t Code = 2025;

    int64_t TableId = 0;

    FIELDS(TableId)
};

struct JoinVoiceBasicTableResponse : GameResponse {
    static constexpr int32_t Code = 2025;

    FIELDS_AFTER(GameResponse)
};

struct AnswerVoiceBasicTableJoinRequest {
    static constexpr int32_t Code = 2026;

    int64_t UserId = 0;
    bool HasAccepted = false;

    FIELDS(UserId, HasAccepted)
};

// The owner has decided.
struct JoinVoiceBasicTableRequestReceiveResponse : GameResponse {
    static constexpr int32_t Code = 2027;

    int64_t TableId = 0;
    JoinVoiceBasicTableResponseStatus Status{};

    FIELDS_AFTER(GameResponse, TableId, Status)
};

struct TableJoinWaitingRequestPlayer {
    int64_t UserId = 0;
    QString Name;
    int64_t Chips = 0;
    int64_t Xid = 0;

    FIELDS(UserId, Name, Chips, Xid)
};

struct VoiceBasicTableListJoinRequest {
    static constexpr int32_t Code = 2028;

    FIELDS()
};

struct VoiceBasicTableListJoinRequestsResponse : GameResponse {
    static constexpr int32_t Code = 2028;

    std::vector<TableJoinWaitingRequestPlayer> WaitingPlayers;
    std::optional<TableJoinWaitingRequestPlayer> LastJoinRequest;

    FIELDS_AFTER(GameResponse, WaitingPlayers, LastJoinRequest)
};

struct CancelJoinVoiceBasicTableJoinRequest {
    static constexpr int32_t Code = 2029;

    FIELDS()
};

struct CancelJoinVoiceBasicTableResponse : GameResponse {
    static constexpr int32_t Code = 2029;

    FIELDS_AFTER(GameResponse)
};

struct ChangeMicrophoneStateRequest {
    static constexpr int32_t Code = 2030;

    bool IsMuted = false;

    FIELDS(IsMuted)
};

struct PlayerMicrophoneStateChangedResponse : GameResponse {
    static constexpr int32_t Code = 2031;

    int64_t Xid = 0;
    bool IsMuted = false;

    FIELDS_AFTER(GameResponse, Xid, IsMuted)
};

struct ChangePlayerMuteStateRequest {
    static constexpr int32_t Code = 2032;

    int64_t TargetXid = 0;
    bool IsMuted = false;

    FIELDS(TargetXid, IsMuted)
};

struct FetchMutedPlayerListRequest {
    static constexpr int32_t Code = 2033;

    FIELDS()
};

struct PlayerMuteState {
    int64_t TargetXid = 0;
    bool IsMuted = false;

    FIELDS(TargetXid, IsMuted)
};

struct FetchMutedPlayerListResponse : GameResponse {
    static constexpr int32_t Code = 2033;

    std::vector<PlayerMuteState> PlayerMuteStates;

    FIELDS_AFTER(GameResponse, PlayerMuteStates)
};
