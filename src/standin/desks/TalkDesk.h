#pragma once

#include "sdk/core/Timer.h"
#include "standin/Desk.h"
#include "standin/Spoken.h"

#include <span>

// What is said at the tables. Companions answer if the setting says so. Their choices have a random source of their
// own: the server's one deals the tiles, and a game that has a seed stays the same.
class TalkDesk : public Desk {
public:
    explicit TalkDesk(GameServer& server);

    bool Handle(Session& session, const Envelope& request) override;
    void OnCame(Session& session) override;

private:
    struct Talk {
        Timer answer;
        Timer second;     // right behind the first one
        int32_t turn = 0; // when the companions last spoke
        bool hasTea = false;
        bool isLookedOn = false; // or a companion is on the way
    };

    std::vector<const Account*> CompanionsAt(const ServerTable& table) const;
    std::optional<QString> PersonAt(const ServerTable& table) const; // the first who has a seat
    void Say(ServerTable& table, const Account& account, const QString& text);
    void LetSay(int64_t tableId, std::span<const Spoken> lines);
    void Answer(int64_t tableId);
    void AnswerFace(int64_t tableId);
    void GiveTea(ServerTable& table);
    void ChatEverywhere();
    void Chat(ServerTable& table);
    Task<void> LookOn(int64_t tableId);
    std::chrono::milliseconds Pause() { return 2s + std::chrono::milliseconds(_choice() % 2'000); }

    const bool _doCompanionsTalk;
    std::mt19937 _choice;
    std::map<int64_t, Talk> _talks; // by table: companions greet it once, however many people sit there
    Timer _chatter;
    bool _hasBegun = false;
    int64_t _lastMessage = 0;
};
