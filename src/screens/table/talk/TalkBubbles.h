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
    int32_t Place = -1; // from the bottom; -1 for a spectator
    QString Text;

    int32_t Key() const { return Place; }
    FIELDS(Place, Text)
};

// The bubbles of each seat are shown one after another. During the player's turn no new one appears.
class TalkBubbles {
public:
    explicit TalkBubbles(std::function<bool()> isMyTurn) : _isMyTurn(std::move(isMyTurn)) {}

    // Breaks a text into lines that fit a bubble, and cuts what is too long.
    static QString Wrap(const QString& text);

    void Add(TalkBubble bubble);
    void Refresh(); // call it when another player's turn has begun
    void Hide();    // together with the seats; waiting bubbles come later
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
