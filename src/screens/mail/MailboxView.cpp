#include "screens/mail/MailboxView.h"

void MailboxView::OpenTab(int tab) {
    _tab = tab;
    _isLoading = true;
    _conversations.Set({});
    _invitations.Set({});
    Q_EMIT changed();
}

void MailboxView::EndLoading() {
    _isLoading = false;
    Q_EMIT changed();
}

void MailboxView::ShowNotifications(bool isOn) {
    _notifies = isOn;
    Q_EMIT changed();
}

void MailboxView::ShowUnread(int letters, int invitations) {
    _unreadLetters = letters;
    _unreadInvitations = invitations;
    Q_EMIT changed();
}

void MailboxView::ShowConversations(std::vector<ConversationRow> rows) {
    if (rows != _conversations.Rows())
        _conversations.Set(std::move(rows));
}

void MailboxView::ShowInvitations(std::vector<InvitationRow> rows) {
    if (rows != _invitations.Rows())
        _invitations.Set(std::move(rows));
}

void MailboxView::ShowTalk(const TalkState& talk) {
    if (talk == _talk)
        return;
    _talk = talk;
    Q_EMIT changed();
}

void MailboxView::ShowLetters(std::vector<LetterRow> rows) {
    if (rows != _letters.Rows())
        _letters.Set(std::move(rows));
}

#include "moc_MailboxView.cpp"
