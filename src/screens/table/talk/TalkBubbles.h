#pragma once

#include "sdk/core/Event.h"
#include "sdk/core/Record.h"
#include "sdk/core/Timer.h"

#include <QString>

#include <deque>
#include <functional>
#include <map>
#include <optional>
#include <vector>

struct TalkBubble {
    int32_t Place = -1; // from the bottom; -1 for who has no seat
    QString Text;

    int32_t Key() const { return Place; }
    FIELDS(Place, Text)
};

// What is said at one seat shows there one after another. While the player is on turn nothing new begins.
class TalkBubbles {
public:
    explicit TalkBubbles(std::function<bool()> isMyTurn) : _isMyTurn(std::move(isMyTurn)) {}

    // In lines that fit a bubble, and not more than it can hold.
    static QString Wrap(const QString& text);

    void Add(TalkBubble bubble);
    void Refresh(); // after a turn of somebody else has begun
    void Hide();    // with the seats; what still waits comes later
    void SetSeen(bool areSeatsSeen);
    std::vector<TalkBubble> Shown() const;

    Event<> changed;

private:
    struct Queue {
        std::deque<TalkBubble> waiting;
        std::optional<TalkBubble> shown;
        std::chrono::milliseconds since{};
        Timer end;
    };

    void Begin(int32_t place, Queue& queue);
    void EndAfter(Queue& queue, std::chrono::milliseconds time);

    std::function<bool()> _isMyTurn;
    std::map<int32_t, Queue> _queues;
    bool _areSeatsSeen = true;
};
