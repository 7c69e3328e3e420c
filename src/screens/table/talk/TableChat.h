#pragma once

#include "game/messages/TableMessages.h"
#include "game/social/SocialModels.h"
#include "screens/table/TableScene.h"
#include "screens/table/talk/ChatLock.h"
#include "screens/table/talk/TableTalkView.h"

// What is said at the table. It opens with the table and closes with it.
class TableChat : public ControllerOf<TableTalkView> {
public:
    explicit TableChat(TableScene scene);

    PanelName Panel() const override { return PanelName::TableTalkView; }
    static PanelRow Row();

    void Tell(const QString& text); // a line of the table itself
    bool CloseTalk();               // false if it was closed
    void SetWatchers(std::vector<Player> watchers);
    void ShowGifts(std::vector<SeatGift> gifts, std::vector<GiftFlight> flights);
    void ShowPeople(const std::vector<PersonRow>& invitable);
    void ShowRequests(const std::vector<PersonRow>& asking);
    bool IsOwner() const;
    int32_t PlaceOf(const QString& userId) const;            // from the bottom, of four; -1 if he has no seat
    std::optional<Player> Find(const QString& userId) const; // also one who watches
    QString Logs() const;                                    // all that was said, for a report

    Event<ReportMessage> reported;
    Event<QString> watcherChosen; // by his id
    Event<QString> giftChosen;    // by its holder
    Event<QString> tabOpened;     // none when the panel closes
    Event<QString> invited;
    Event<QString, bool> answered; // who asks for a seat

private:
    void OnViewLoaded() override;
    void OnClosed() override { lifetime.End(); }
    bool OnBack() override;

    QStringList Tabs() const;
    bool IsAmongFriends() const;
    void ShowTable();
    void OnMessage(const ChatMessageResponse& message);
    void OnTileThrown(const ThrowTileResponse& thrown);
    void Log(const QString& name, const QString& text);
    void Add(ChatLine line);
    bool Say(const QString& text);
    void OfferPack();
    void ShowLines();

    TableScene _scene;
    std::vector<ChatLine> _lines;
    QString _log;
    std::vector<Player> _watchers;
    std::vector<SeatGift> _gifts;
    std::vector<GiftFlight> _flights;
    TalkBubbles _bubbles;
    std::unique_ptr<ChatLock> _lock; // none among friends
    int64_t _sentAt = 0;
};
