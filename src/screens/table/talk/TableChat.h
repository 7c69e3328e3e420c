#pragma once

#include "game/messages/TableMessages.h"
#include "game/social/SocialModels.h"
#include "screens/table/TableScene.h"
#include "screens/table/talk/ChatLock.h"
#include "screens/table/talk/TableTalkView.h"

// The conversation at the table. It opens and closes with the table.
class TableChat : public ControllerOf<TableTalkView> {
public:
    explicit TableChat(TableScene scene);

    PanelName Panel() const override { return PanelName::TableTalkView; }
    static PanelRow Row();

    void Tell(const QString& text); // adds a line in the name of the table
    bool CloseTalk();               // false if the panel was not open
    void SetWatchers(std::vector<Player> watchers);
    void ShowGifts(std::vector<SeatGift> gifts, std::vector<GiftFlight> flights);
    void ShowPeople(const std::vector<PersonRow>& invitable);
    void ShowRequests(const std::vector<PersonRow>& asking);
    bool IsOwner() const;
    int32_t PlaceOf(const QString& userId) const;            // from the bottom, out of four; -1 without a seat
    std::optional<Player> Find(const QString& userId) const; // players and spectators
    QString Logs() const;                                    // everything that was said, for a report

    Event<ReportMessage> reported;
    Event<QString> watcherChosen; // the spectator's id
    Event<QString> giftChosen;    // id of the player who has the gift
    Event<QString> tabOpened;     // empty when the panel closes
    Event<QString> invited;
    Event<QString, bool> answered; // the player who asks for a seat, and the owner's answer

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
    std::unique_ptr<ChatLock> _lock; // nullptr at tables among friends
    int64_t _sentAt = 0;
};
