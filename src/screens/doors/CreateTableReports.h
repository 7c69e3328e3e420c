#pragma once

#include "game/lobby/RoomRules.h"
#include "game/messages/SocialTableMessages.h"
#include "game/player/analytics/AnalyticsEvent.h"

// What kind of table a player may set up: one that anybody may join, one where players may talk, or one among friends.
NAMED_ENUM(CreateTablePopupType, Basic, VoiceBasic, Social)

// A table as the player wants it.
struct CreateTableRequestModel {
    CreateTablePopupType Type{};
    int64_t Bet = 0;
    int32_t MaxRound = 1;
    bool Inc = false;
    bool Help = false;
    bool Team = false;
    bool VoiceChat = false;
};

// Reports tables that players set up for themselves.
class CreateTableReports {
public:
    // `newEvent` starts an event that tells the player's Social Pack, which talking at a table needs.
    explicit CreateTableReports(std::function<AnalyticsEvent()> newEvent) : _newEvent(std::move(newEvent)) {}

    void OnCreatePressed(const Room& room, const CreateTableRequestModel& model, bool isFromMenu) const;
    void OnCreated(CreateTablePopupType type, int64_t tableId) const; // only voice tables and tables among friends
    void OnRefused(CreateSocialTableRejectReason reason) const;
    void OnTurnedAway(RejectReason reason) const; // the player was refused before choosing a table

private:
    AnalyticsEvent PackageEvent(CreateTablePopupType type) const;

    std::function<AnalyticsEvent()> _newEvent;
};
