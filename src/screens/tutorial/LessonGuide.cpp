#include "screens/tutorial/LessonGuide.h"

namespace {

struct Standing {
    HostessPosition position;
    int left;
    bool isAtRight;
    bool isSmall; // and leaves the board free
};

constexpr std::array standings{Standing{HostessPosition::CenterLeft, 160, false, false},
                               Standing{HostessPosition::CenterMidLeft, 440, false, false},
                               Standing{HostessPosition::CenterMidRight, 1140, true, false},
                               Standing{HostessPosition::CenterRight, 1420, true, false},
                               Standing{HostessPosition::BottomLeft, 160, false, true},
                               Standing{HostessPosition::BottomMidRight, 1140, true, true}};

} // namespace

void LessonGuide::Say(const QString& speech, HostessPosition position, HostessState state, const QString& answer) {
    const Standing& standing = *std::ranges::find(standings, position, &Standing::position);
    _speech = speech;
    _answer = answer;
    _mood = state == HostessState::Happy ? "smiling" : "explaining"; // nobody has done anything wrong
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

// The answer counts once, however often it is pressed.
void LessonGuide::giveAnswer() {
    if (_isSpeaking && !std::exchange(_answer, "").isEmpty())
        ++_answers;
}

// A square one is round.
QRectF LessonGuide::PlaceOf(Spot spot) {
    switch (spot) {
    case Spot::DrawPile:
        return {18, 788, 100, 153};
    case Spot::Indicator:
        return {120, 790, 104, 148};
    case Spot::LeftPile:
        return TableLayout::PileOf(3);
    case Spot::RightPile:
        return TableLayout::PileOf(0);
    case Spot::TopPile:
        return TableLayout::PileOf(1);
    case Spot::OpenRuns:
        return {1686, 772, 124, 162};
    case Spot::OpenPairs:
        return {1806, 790, 102, 144};
    case Spot::Join:
        return {1796, 934, 112, 140};
    case Spot::GiveBack:
        return {14, 506, 124, 130};
    case Spot::Score:
        return {1718, 756, 120, 120};
    case Spot::Stake:
        return {130, 22, 212, 92};
    case Spot::Multiplier:
        return {156, 742, 100, 100};
    case Spot::RightSeat:
        return {1688, 344, 232, 250}; // with its penalty
    case Spot::OwnSeat:
        return {1688, 824, 232, 250};
    }
    return {};
}

#include "moc_LessonGuide.cpp"
