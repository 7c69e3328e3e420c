#include "screens/tutorial/LessonGuide.h"

namespace {

struct Standing {
    HostessPosition position;
    int left;
    bool isAtRight;
    bool isSmall; // leaves the board in sight
};

constexpr std::array standings{Standing{HostessPosition::CenterLeft, 160, false, false},
                               Standing{HostessPosition::CenterMidLeft, 440, false, false},
                               Standing{HostessPosition::CenterMidRight, 1140, true, false},
                               Standing{HostessPosition::CenterRight, 1420, true, false},
                               Standing{HostessPosition::BottomLeft, 160, false, true},
                               Standing{HostessPosition::BottomMidRight, 1080, true, true}};

} // namespace

void LessonGuide::Say(const QString& speech, HostessPosition position, HostessState state, const QString& answer) {
    const Standing& standing = *std::ranges::find(standings, position, &Standing::position);
    _speech = speech;
    _answer = answer;
    _mood = state == HostessState::Happy ? "smiling" : "explaining"; // a lesson never blames the player
    _place = standing.left;
    _isAtRight = standing.isAtRight;
    _isSmall = standing.isSmall;
    _isSpeaking = true;
    Q_EMIT changed();
}

void LessonGuide::BeSilent() {
    _isSpeaking = false;
    Q_EMIT changed();
}

void LessonGuide::SetDark(bool isDark) {
    if (std::exchange(_isDark, isDark) != isDark)
        Q_EMIT changed();
}

void LessonGuide::SetLit(QVariantList places) {
    if (std::exchange(_lit, places) != places)
        Q_EMIT litChanged();
}

void LessonGuide::SetHand(QVariantList points) {
    if (std::exchange(_hand, points) != points)
        Q_EMIT handChanged();
}

void LessonGuide::AllowToLeave() {
    _canLeave = true;
    Q_EMIT changed();
}

// Counts an answer once, however often it is pressed.
void LessonGuide::giveAnswer() {
    if (_isSpeaking && !std::exchange(_answer, "").isEmpty())
        ++_answers;
}

QRectF LessonGuide::PlaceOf(Spot spot, const TableLayout& table) {
    const TablePlaces& places = table.places;
    const auto atHand = [&places](const QRectF& usual) { return usual.translated(0, places.drop); };
    const auto seat = [&places](int32_t place) { return places.seats[place].adjusted(-4, -8, 24, 38); }; // and penalty
    switch (spot) {
    case Spot::DrawPile:
        return {places.drawPile - QPointF(8, 8), QSizeF(100, 153)};
    case Spot::Indicator:
        return atHand({120, 790, 104, 148});
    case Spot::LeftPile:
        return table.PileOf(3);
    case Spot::RightPile:
        return table.PileOf(0);
    case Spot::OpenRuns:
        return atHand({1686, 772, 115, 162});
    case Spot::OpenPairs:
        return atHand({1800, 790, 108, 144});
    case Spot::Join:
        return atHand({1796, 934, 112, 140});
    case Spot::GiveBack:
        return {places.takenTile - QPointF(18, 14), QSizeF(124, 130)};
    case Spot::Score:
        return atHand({1730, 786, 80, 60});
    case Spot::Stake:
        return {places.stake - QPointF(10, 10), QSizeF(212, 92)};
    case Spot::Multiplier:
        return {places.multiplier - QPointF(18, 18), QSizeF(100, 100)}; // a square light becomes a circle
    case Spot::RightSeat:
        return seat(1);
    case Spot::OwnSeat:
        return seat(0);
    }
    return {};
}

#include "moc_LessonGuide.cpp"
