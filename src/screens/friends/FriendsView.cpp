#include "screens/friends/FriendsView.h"

#include "game/foundation/util/Formats.h"

void FriendsView::Show(std::vector<FriendRow> friends, int64_t giftChips) {
    if (friends != _friends.Rows())
        _friends.Set(std::move(friends));
    _isThere = true;
    _giftChips = static_cast<double>(giftChips);
    Q_EMIT changed();
}

void FriendsView::ShowOrder(int order) {
    _order = order;
    Q_EMIT changed();
}

void FriendsView::ShowInvitation(int64_t chips) {
    _inviteChips = Formats::ChipFormat(chips);
    Q_EMIT changed();
}

void FriendsView::ShowAppeal(const QString& appeal, const QString& answer) {
    _appeal = appeal;
    _appealAnswer = answer;
    Q_EMIT changed();
}

QString FriendsView::timeSince(double seconds) const {
    return Formats::LastSeenTimeFormat(QDateTime::fromSecsSinceEpoch(static_cast<qint64>(seconds)));
}

#include "moc_FriendsView.cpp"
