#include "screens/table/talk/TalkBubbles.h"

QString TalkBubbles::Wrap(const QString& text) {
    constexpr qsizetype lettersOfLine = 15;
    constexpr qsizetype mostLetters = 50;
    QString wrapped;
    qsizetype used = 0;
    for (const QString& word : text.split(' ')) {
        const bool isTooLong = used + word.size() + 1 >= lettersOfLine;
        wrapped += (isTooLong ? '\n' : ' ') + word;
        used = isTooLong ? 0 : wrapped.size() % lettersOfLine;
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
            Begin(queue);
    }
    changed.Raise();
}

void TalkBubbles::Begin(Queue& queue) {
    constexpr auto shownTime = 3'500ms;
    if (queue.shown || queue.waiting.empty())
        return;
    queue.shown = std::move(queue.waiting.front());
    queue.waiting.pop_front();
    queue.end.Start(shownTime, [this, &queue] {
        queue.shown.reset();
        Refresh();
    });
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
