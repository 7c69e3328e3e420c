#pragma once

#include "game/messages/FriendMessages.h"

// What the lists of friends, invitations and messages show.

NAMED_ENUM(FriendGiftState, None, Collect, CollectLimit, Send, SendLimit, SendDisabled)

// Anything that a player can report.
struct ReportMessage {
    QString ReportMessageSenderId;
    QString ReportMessageSenderName;
    QString ReportMessageContent;
    QString ReportMessageId;
};

struct GameInviteCellModel {
    bool IsUnread = false;
    int64_t InviteTime = 0;
    int64_t InvitorUserId = 0;
    QString InvitorName;
    int32_t JoinStatus = 0;
    int64_t RoomId = 0;
    int64_t TableId = 0;
    int32_t Type = 0;
    ::TableStatus TableStatus;

    std::pair<int64_t, int64_t> ModelUniqueId() const { return {TableId, InvitorUserId}; }
    bool IsFacebookUser() const { return InvitorUserId > 0; }
    bool IsMe(const User& user) const { return user.UserId == QString::number(InvitorUserId); }
    bool IsInvitorTableOwner() const {
        return std::ranges::find(TableStatus.Users, QString::number(InvitorUserId), &SeatPlayerInfo::UserId)
               != TableStatus.Users.end();
    }
};

struct InboxMessageCellModel {
    int64_t UserId = 0;
    QString Xid;
    QString Name;
    QString LastMessage;
    std::chrono::milliseconds LastMessageTime{}; // by the frame clock: an age would stand still
    int64_t LastMessageSenderId = 0;
    bool IsUnread = false;
    bool IsExpired = false;
    QString MessageId;
    bool HasAnyoneSocialPackage = false;

    bool IsFacebookUser() const { return UserId > 0; }
    bool IsMe(const User& user) const { return user.UserId == QString::number(UserId); }
    bool IsLastMessageMine(const User& user) const { return user.UserId == QString::number(LastMessageSenderId); }
};

NAMED_ENUM(EJoinRequestDirectory, friends, lobby, game_invite)

// Where the wish to join a voice table began.
struct JoinVoiceBasicRequestModel {
    EJoinRequestDirectory JoinRequestDirectory = EJoinRequestDirectory::lobby;
    bool IsSocialTable = false;
    ::TableStatus TableStatus;
    bool IsInvitorTableOwner = false;
};

NAMED_ENUM(StatisticsSection, Basic, Risky, Vorid51, Tournament)

// How a profile opens.
struct UserProfileViewOptions {
    bool GiftViewShouldOpen = false;
    bool ReportViewShouldOpen = false;
    bool FramesSectionViewShouldOpen = false;
    bool UserLeagueHistoryShouldOpen = false;
    bool UserLevelShouldOpen = false;
    bool FullReportingEnabled = false;
    bool DSAReportingEnabled = false;
    bool EnableSendGiftButton = false;
    bool DisableAddFriend = false;
    bool IsSpectator = false;
    int64_t UserTableBet = 0;
    int32_t GiftId = 0;
    bool IsInTournament = false;
    ::StatisticsSection StatisticsSection = ::StatisticsSection::Basic;
};
