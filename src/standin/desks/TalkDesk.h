#pragma once

#include "sdk/core/Timer.h"
#include "standin/Desk.h"

#include <span>

// What is said at the tables. Companions answer if the setting says so. Their choices come from a source of their own:
// the server's deals the tiles, and a game that has a seed stays the same.
class TalkDesk : public Desk {
public:
    explicit TalkDesk(GameServer& server);

    bool Handle(Session& session, const Envelope& request) override;
    void OnCame(Session& session) override;
    void OnLeft(Session& session) override { _talks.erase(&session); }

private:
    struct Talk {
        int64_t tableId = 0; // somebody is on his way to look on there
        Timer answer;
        Timer second; // right behind the first one
        Timer chatter;
        int32_t turn = 0; // when they were last heard
        bool hasTea = false;
    };

    std::vector<const Account*> CompanionsAt(const ServerTable& table) const;
    void Say(ServerTable& table, const Account& account, const QString& text);
    void LetSay(const Session& session, std::span<const char* const> lines);
    void Answer(Session& session);
    void AnswerFace(Session& session);
    void GiveTea(Session& session);
    void Chat(Session& session);
    Task<void> LookOn(int64_t tableId);
    std::chrono::milliseconds Pause() { return 2s + std::chrono::milliseconds(_choice() % 2'000); }

    const bool _doCompanionsTalk;
    std::mt19937 _choice;
    std::map<const Session*, Talk> _talks;
    int64_t _lastMessage = 0;
};
