#include "screens/table/talk/TalkBubbles.h"

#include <QStringList>

QString TalkBubbles::Wrap(const QString& text) {
    constexpr qsizetype lettersOfLine = 16;
    constexpr qsizetype mostLetters = 50;
    QString wrapped;
    qsizetype used = 0;
    for (const QString& word : text.split(' ')) {
        const bool fits = used + word.size() <= lettersOfLine;
        wrapped += (fits ? ' ' : '\n') + word;
        used = (fits ? used : 0) + word.size() + 1;
    }
    wrapped = wrapped.trimmed();
    if (wrapped.size() <= mostLetters)
        return wrapped;
    const bool isInsideLetter = wrapped.at(mostLetters - 1).isHighSurrogate();
    return wrapped.first(mostLetters - (isInsideLetter ? 1 : 0)) + "...";
}

void TalkBubbles::Add(TalkBubble bubble) {
    _queues[bubble.Place].waiting.push_back(std::move(bubble));
    Refresh();
}

void TalkBubbles::Refresh() {
    if (!_isMyTurn()) {
        for (auto& [place, queue] : _queues)
            Begin(place, queue);
    }
    changed.Raise();
}

// A hidden seat shows no bubble. Bubbles of spectators are shown anyway; see `SetSeen`.
void TalkBubbles::Begin(int32_t place, Queue& queue) {
    constexpr auto shownTime = 3'500ms;
    if (queue.shown || queue.waiting.empty() || (!_areSeatsSeen && place >= 0))
        return;
    queue.shown = std::move(queue.waiting.front());
    queue.waiting.pop_front();
    queue.since = FrameClock::Instance().Now();
    if (_areSeatsSeen)
        EndAfter(queue, shownTime);
}

void TalkBubbles::EndAfter(Queue& queue, std::chrono::milliseconds time) {
    queue.end.Start(time, [this, &queue] {
        queue.shown.reset();
        Refresh();
    });
}

// A spectator's bubble that came while the seats were hidden stays for as long as it has already stood, or goes if old.
void TalkBubbles::SetSeen(bool areSeatsSeen) {
    constexpr auto longestWait = 3s;
    if (std::exchange(_areSeatsSeen, areSeatsSeen) == areSeatsSeen)
        return;
    if (!areSeatsSeen)
        return Hide();
    for (auto& [place, queue] : _queues) {
        const auto waited = std::chrono::floor<std::chrono::seconds>(FrameClock::Instance().Now() - queue.since);
        if (queue.shown && waited > longestWait)
            queue.shown.reset();
        else if (queue.shown)
            EndAfter(queue, waited);
    }
    Refresh();
}

void TalkBubbles::Hide() {
    for (auto& [place, queue] : _queues) {
        queue.end.Cancel();
        queue.shown.reset();
    }
    changed.Raise();
}

std::vector<TalkBubble> TalkBubbles::Shown() const {
    std::vector<TalkBubble> shown;
    for (const auto& [place, queue] : _queues) {
        if (queue.shown)
            shown.push_back(*queue.shown);
    }
    return shown;
}
