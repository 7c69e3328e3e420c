#include "standin/platform/SessionBook.h"

#include <algorithm>

namespace {

constexpr int64_t oneSecond = 1000; // stored times are whole seconds

} // namespace

QString SessionBook::LineOf(const JsonObject& record) {
    if (record.GetString("telvoEvent") == "session")
        return record.GetString("startTs") + ' ' + record.GetString("endTs");
    return record.GetString("counter") == "session" ? record.GetString("kingdom") + ' ' + record.GetString("attribute")
                                                    : QString();
}

void SessionBook::Note(const QString& line, const QString& group, int32_t index) {
    if (line.isEmpty())
        return;
    const QString first = line.section(' ', 0, 0);
    const QString second = line.section(' ', 1);
    if (const int64_t start = first.toLongLong(); start > 0)
        _spans.emplace_back(start, second.toLongLong());
    else
        _sessions[second][{group, index}] = first;
}

int64_t SessionBook::SecondsOfEnded() const {
    int64_t length = 0;
    for (const auto& [start, end] : _spans)
        length += end - start;
    return length / oneSecond;
}

QStringList SessionBook::Faults() const {
    QStringList faults;
    for (const auto& [id, words] : _sessions) {
        int started = 0;
        int ended = 0;
        for (auto word = words.begin(); word != words.end(); ++word) {
            started += word->second == "started";
            ended += word->second == "ended";
            const auto next = std::next(word);
            const bool isFollowed = next != words.end() && next->first.first == word->first.first;
            if (isFollowed && (word->second == "ended" || next->second == "started"))
                faults += QString("The session %1 was %2 while it did not run").arg(id, next->second);
        }
        if (started != 1 || ended > 1)
            faults += QString("The session %1 began %2 times and ended %3 times").arg(id).arg(started).arg(ended);
    }
    auto spans = _spans;
    std::ranges::sort(spans);
    for (size_t i = 0; i < spans.size(); ++i) {
        if (spans[i].second < spans[i].first)
            faults += "A session ended before it began";
        if (i > 0 && spans[i].first + oneSecond < spans[i - 1].second)
            faults += "Two sessions ran at once";
    }
    return faults;
}
