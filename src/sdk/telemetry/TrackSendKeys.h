#pragma once

#include "sdk/telemetry/TrackMembers.h"

// The service makes a key for each message that goes from one player to another. It comes back with whoever follows the
// message, so that the two can be connected. No build uses it yet: it is there for messages that players send each
// other outside of the game.
struct TrackSendKey {
    static constexpr auto Path = "buildSendKey";

    QString Channel;
    ::Taxonomy Taxonomy;
    std::optional<int32_t> ExternalSendId;
    std::optional<int32_t> FromClientId;
    std::optional<int32_t> ToClientId;
    std::optional<int32_t> ToGameId;
    std::optional<int32_t> ToSnid;
    std::optional<int64_t> ToXid;
    std::optional<int64_t> FromPlayerId;
    std::optional<int64_t> TargetPlayerId;
    std::optional<int64_t> SendPlayerId;

    void Fields(TrackMembers& visit) const {
        visit("channel", OrNull{Channel});
        visit(Taxonomy);
        visit("externalSendId", ExternalSendId);
        visit("fromClientId", FromClientId);
        visit("toClientId", ToClientId);
        visit("toGameId", ToGameId);
        visit("toSnid", ToSnid);
        visit("toXid", ToXid);
        visit("fromPlayerId", AsText{FromPlayerId});
        visit("targetPlayerId", AsText{TargetPlayerId});
        visit("sendPlayerId", AsText{SendPlayerId});
    }
};

// A new key for a message that has one, with what is different now.
struct TrackSendKeyAgain {
    static constexpr auto Path = "rebuildSendKey";

    QString SendKeyOld;
    ::Taxonomy OverrideTaxonomy;
    QString OverrideChannel;
    std::optional<int32_t> OverrideExternalSendId;
    std::optional<bool> SetNewSendTime;
    std::array<QString, 5> OverrideKeys;
    std::optional<int32_t> OverrideFromClientId;
    std::optional<int32_t> OverrideToClientId;
    std::optional<int32_t> OverrideToGameId;
    std::optional<int32_t> OverrideToSnid;
    std::optional<int64_t> OverrideToXid;
    std::optional<int64_t> OverrideFromPlayerId;
    std::optional<int64_t> OverrideTargetPlayerId;
    std::optional<int64_t> OverrideSendPlayerId;

    void Fields(TrackMembers& visit) const {
        visit("sendKeyOld", Required{SendKeyOld});
        visit.Override(OverrideTaxonomy);
        visit("overrideChannel", OverrideChannel);
        visit("overrideExternalSendId", OverrideExternalSendId);
        visit("setNewSendTime", SetNewSendTime);
        for (size_t i = 0; i < OverrideKeys.size(); ++i)
            visit(("overrideKey" + QByteArray::number(i + 1)).constData(), OverrideKeys.at(i));
        visit("overrideFromClientId", OverrideFromClientId);
        visit("overrideToClientId", OverrideToClientId);
        visit("overrideToGameId", OverrideToGameId);
        visit("overrideToSnid", OverrideToSnid);
        visit("overrideToXid", OverrideToXid);
        visit("overrideFromPlayerId", AsText{OverrideFromPlayerId});
        visit("overrideTargetPlayerId", AsText{OverrideTargetPlayerId});
        visit("overrideSendPlayerId", AsText{OverrideSendPlayerId});
    }
};
