#pragma once

#include "engine/kit/RecordList.h"
#include "engine/panels/PanelView.h"

struct ConversationRow {
    QString UserId;
    QString Name; // empty for a former friend
    QString Last;
    QString Age;
    bool IsUnread = false;

    const QString& Key() const { return UserId; }
    bool operator==(const ConversationRow&) const = default;

    FIELDS(UserId, Name, Last, Age, IsUnread)
};

struct LetterRow {
    QString Number; // the server's number, or "own-1" for a letter that was just sent
    QString Words;
    QString Age; // or a note that the letter was not sent
    bool IsMine = false;
    bool IsUnsent = false;

    const QString& Key() const { return Number; }
    bool operator==(const LetterRow&) const = default;

    FIELDS(Number, Words, Age, IsMine, IsUnsent)
};

struct InvitationRow {
    QString Number;
    QString UserId;
    QString Name;
    QString Words;
    QString Age;
    QString Sign; // a name in Symbols, for a voice table
    QString Bet;
    QString Settings;
    bool IsUnread = false;
    bool MayJoin = false;

    const QString& Key() const { return Number; }
    bool operator==(const InvitationRow&) const = default;

    FIELDS(Number, UserId, Name, Words, Age, Sign, Bet, Settings, IsUnread, MayJoin)
};

// The conversation at the right.
struct TalkState {
    Q_GADGET
    Q_PROPERTY(QString userId MEMBER userId) // the partner; empty while no conversation is open
    Q_PROPERTY(QString name MEMBER name)
    Q_PROPERTY(bool isLocked MEMBER isLocked)   // neither of the two has the Social Pack
    Q_PROPERTY(bool isExpired MEMBER isExpired) // there is nothing left to read, also with the pack
    Q_PROPERTY(bool isBlocked MEMBER isBlocked) // by the player
    Q_PROPERTY(bool isLoading MEMBER isLoading)
    Q_PROPERTY(bool mayDelete MEMBER mayDelete)

public:
    QString userId;
    QString name;
    bool isLocked = false;
    bool isExpired = false;
    bool isBlocked = false;
    bool isLoading = false;
    bool mayDelete = false;

    bool operator==(const TalkState&) const = default;
};

// Two tabs: conversations, with the open one beside them, and invitations to tables.
class MailboxView : public PanelView {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(int tab MEMBER _tab NOTIFY changed)
    Q_PROPERTY(bool isLoading MEMBER _isLoading NOTIFY changed)
    Q_PROPERTY(bool notifies MEMBER _notifies NOTIFY changed)
    Q_PROPERTY(int unreadLetters MEMBER _unreadLetters NOTIFY changed)
    Q_PROPERTY(int unreadInvitations MEMBER _unreadInvitations NOTIFY changed)
    Q_PROPERTY(TalkState talk MEMBER _talk NOTIFY changed)
    Q_PROPERTY(QAbstractItemModel* conversations READ Conversations CONSTANT)
    Q_PROPERTY(QAbstractItemModel* letters READ Letters CONSTANT)
    Q_PROPERTY(QAbstractItemModel* invitations READ Invitations CONSTANT)

public:
    QAbstractItemModel* Conversations() { return &_conversations; }
    QAbstractItemModel* Letters() { return &_letters; }
    QAbstractItemModel* Invitations() { return &_invitations; }

    void OpenTab(int tab); // shows nothing until `EndLoading`
    void EndLoading();
    void ShowNotifications(bool isOn);
    void ShowUnread(int letters, int invitations);
    void ShowConversations(std::vector<ConversationRow> rows);
    void ShowInvitations(std::vector<InvitationRow> rows);
    void ShowTalk(const TalkState& talk);
    void ShowLetters(std::vector<LetterRow> rows);
    const TalkState& Talk() const { return _talk; }

Q_SIGNALS:
    void changed();
    void letterTaken();       // the letter was accepted: clears the field
    void tabPressed(int tab); // also for the open tab, to load its list again
    void notificationsSwitched(bool isOn);
    void conversationPressed(const QString& userId);
    void profilePressed(const QString& userId);
    void packPressed();
    void deletePressed(); // the open conversation
    void reportPressed(const QString& letter);
    void sendPressed(const QString& words);
    void joinPressed(const QString& invitation);
    void invitationDeletePressed(const QString& invitation);

private:
    int _tab = 0;
    bool _isLoading = false;
    bool _notifies = false;
    int _unreadLetters = 0;
    int _unreadInvitations = 0;
    TalkState _talk;
    RecordList<ConversationRow> _conversations;
    RecordList<LetterRow> _letters;
    RecordList<InvitationRow> _invitations;
};
