#include "engine/kit/JourneyView.h"

#include "game/foundation/Logger.h"

#include <QEasingCurve>

namespace {

struct WayPoint {
    QPointF place;
    std::chrono::milliseconds duration;
    QEasingCurve easing;
};

std::vector<WayPoint> Read(const QVariantList& rows) {
    std::vector<WayPoint> wayPoints;
    for (const QVariant& row : rows) {
        const QVariantMap fields = row.toMap();
        wayPoints.push_back({{fields["x"].toDouble(), fields["y"].toDouble()},
                             std::chrono::milliseconds(fields["duration"].toInt()),
                             static_cast<QEasingCurve::Type>(fields["easing"].toInt())});
    }
    return wayPoints;
}

// Qt finds no place on a path without length; between two equal points the item rests.
QPointF PlaceOn(const QPainterPath& way, double share) {
    return way.isEmpty() ? way.currentPosition() : way.pointAtPercent(std::clamp(share, 0.0, 1.0));
}

} // namespace

Task<void> JourneyView::Travel() {
    const int journey = ++_journey;
    if (!std::exchange(_isUnderWay, true))
        _home = position();
    setPosition(_home);
    setVisible(true);
    const std::vector<Stage> stages = Stages();
    if (stages.empty()) {
        Logger::Warn("A journey without a way point leads nowhere");
        co_return;
    }
    Q_EMIT started();
    int wayPoint = 0;
    for (const Stage& stage : stages) {
        co_await Pass(stage, wayPoint, journey);
        wayPoint += static_cast<int>(stage.ends.size());
    }
    co_await Delay(std::chrono::milliseconds(_restTime));
    if (journey != _journey)
        throw Cancelled();
    _isUnderWay = false;
    setVisible(false);
    setPosition(_home);
    Q_EMIT finished();
}

Task<void> JourneyView::Pass(Stage stage, int firstWayPoint, int journey) {
    const auto start = FrameClock::Instance().Now();
    size_t reachedPoints = 0;
    while (reachedPoints < stage.ends.size()) {
        co_await NextFrame();
        if (journey != _journey)
            throw Cancelled();
        const std::chrono::duration<double> passed = FrameClock::Instance().Now() - start;
        const double time = stage.duration > 0ms ? std::min(1.0, passed / stage.duration) : 1;
        const double share = stage.easing.valueForProgress(time);
        setPosition(_home + PlaceOn(stage.way, share));
        const auto isReached = [&](double end) { return time >= 1 || (end < 1 && share >= end); };
        while (reachedPoints < stage.ends.size() && isReached(stage.ends[reachedPoints]))
            Q_EMIT reached(firstWayPoint + static_cast<int>(reachedPoints++));
    }
}

std::vector<JourneyView::Stage> JourneyView::Stages() const {
    const std::vector<WayPoint> wayPoints = Read(_wayPoints);
    std::vector<Stage> stages;
    QPointF place;
    if (!_isCurved) {
        for (const WayPoint& wayPoint : wayPoints) {
            QPainterPath way(place);
            way.lineTo(place = wayPoint.place);
            stages.push_back({way, wayPoint.duration, wayPoint.easing, {1}});
        }
        return stages;
    }
    // The curve leaves each point in the direction from the one before it to the one after it.
    const auto at = [&wayPoints](int i) {
        return i <= 0 ? QPointF() : wayPoints[std::min(size_t(i), wayPoints.size()) - 1].place;
    };
    Stage stage{QPainterPath(place), 0ms, static_cast<QEasingCurve::Type>(_easing), {}};
    std::vector<double> lengths;
    for (int i = 0; i < static_cast<int>(wayPoints.size()); ++i) {
        stage.way.cubicTo(at(i) + (at(i + 1) - at(i - 1)) / 6, at(i + 1) - (at(i + 2) - at(i)) / 6, at(i + 1));
        stage.duration += wayPoints[size_t(i)].duration;
        lengths.push_back(stage.way.length());
    }
    for (const double length : lengths)
        stage.ends.push_back(length / std::max(1.0, lengths.back()));
    if (!wayPoints.empty())
        stages.push_back(std::move(stage));
    return stages;
}

#include "moc_JourneyView.cpp"
