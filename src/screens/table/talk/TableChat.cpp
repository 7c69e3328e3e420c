#include "screens/table/talk/TableChat.h"

#include "engine/kit/Portraits.h"
#include "engine/popups/InfoBar.h"
#include "game/connection/GameService.h"
#include "game/foundation/Logger.h"
#include "game/foundation/localization/Localization.h"
#include "game/foundation/util/Formats.h"
#include "game/messages/SocialTableMessages.h"
#include "game/messages/TournamentMessages.h"
#include "game/player/CurrentUser.h"
#include "game/social/FriendsManager.h"
#include "sdk/core/threading/TimeUtil.h"

// --- The view

void TableTalkView::SetTable(TableView* table, const QStringList& tabs, bool takesGifts) {
    _table = table;
    _tabs = tabs;
    _takesGifts = takesGifts;
    if (table)
        connect(table, &TableView::placesChanged, this, &TableTalkView::tableChanged, Qt::UniqueConnection);
    Q_EMIT tableChanged();
}

void TableTalkView::SetLocked(bool isLocked) {
    _isLocked = isLocked;
    Q_EMIT lockChanged();
}

void TableTalkView::SetWatchers(const std::vector<Player>& watchers) {
    std::vector<PersonRow> rows;
    for (const Player& each : watchers)
        rows.push_back({each.UserId, Faces::NameOf(each.UserId, each.Name), Formats::ChipFormat(each.Chips)});
    _watchers.Set(std::move(rows));
}

void TableTalkView::SetGifts(const std::vector<SeatGift>& gifts, const std::vector<GiftFlight>& flights) {
    _gifts.Set(gifts);
    _flights.Set(flights);
}

void TableTalkView::CountUnread() {
    if (!_isOpen)
        ++_unread;
    Q_EMIT openChanged();
}

// Opens the tab that was open last, but the requests if somebody asks for a seat.
void TableTalkView::SetOpen(bool isOpen) {
    _isOpen = isOpen;
    _unread = 0;
    if (isOpen && _tabs.contains("requests") && !_requests.Rows().empty())
        _tab = "requests";
    Q_EMIT openChanged();
    Q_EMIT tabOpened(isOpen ? _tab : "");
}

void TableTalkView::SetTab(const QString& tab) {
    _tab = tab;
    Q_EMIT openChanged();
    if (_isOpen)
        Q_EMIT tabOpened(tab);
}

// --- The controller

// A bubble may end after the table has gone; then there is no turn to ask for.
TableChat::TableChat(TableScene scene)
    : _scene(scene),
      _bubbles([this] { return lifetime.HasEnded() || _scene.IsMyTurn(); }) {
    if (IsAmongFriends())
        return;
    _lock = std::make_unique<ChatLock>(scene.client);
    _lock->changed.Subscribe(lifetime, [this] {
        if (view)
            view->SetLocked(_lock->IsLocked());
    });
    _lock->timeIsUp.Subscribe(lifetime, [this] { Tell(Localization::Localized("chat_restriction_info")); });
}

PanelRow TableChat::Row() {
    return {PanelName::TableTalkView,
            QUrl("qrc:/qt/qml/Okey/Table/talk/TalkPanel.qml"),
            {Layer::GamePopup, 5}, // above the start and the result, because players talk meanwhile
            [](PanelView& panel) {
                auto& view = *qobject_cast<TableTalkView*>(&panel);
                view.SetTable(nullptr, {"chat", "spectators", "invite", "requests"}, true);
                view.SetLines({{"-900001", "Burak", 3, "Hayırlı oyunlar!"},
                               {"-900002", "Kemal A.", -1, "Buradan iyi görünüyor, kimseye söylemem."},
                               {"-900003", "Selin", 2, "Sağ ol! Çay söyleyen yok mu?", "", true}});
                view.SetBubbles({{3, TalkBubbles::Wrap("Bu eli bırakmam, haberiniz olsun!")}, {2, "Sağ ol!"}});
                view.SetGifts({{3, "-900001", "tea-glass"}, {0, "-900004", ""}}, {});
                view.SetOpen(true);
            }};
}

QStringList TableChat::Tabs() const {
    const GameType mode = _scene.table.GetRules().Mode;
    const bool isSolo = mode == GameType::Tournament && !_scene.table.GetGameData().IsTeamGame; // they send faces
    if (isSolo || _scene.IsGift())
        return {};
    QStringList tabs{"chat"};
    if (mode == GameType::Basic)
        tabs.append("spectators");
    if (!_scene.IsSpectator() && (mode == GameType::Basic || IsAmongFriends()))
        tabs.append("invite");
    if (IsAmongFriends() && IsOwner())
        tabs.append("requests");
    return tabs;
}

bool TableChat::IsAmongFriends() const { return _scene.table.GetRules().IsAmongFriends; }

bool TableChat::IsOwner() const {
    const auto self = Find(_scene.client.user.UserId);
    return self && self->IsOwner;
}

void TableChat::ShowTable() { view->SetTable(&_scene.view, Tabs(), _scene.table.GetRules().TakesGifts); }

void TableChat::OnViewLoaded() {
    ShowTable();
    ShowLines();
    view->SetWatchers(_watchers);
    view->SetGifts(_gifts, _flights);
    _bubbles.changed.Subscribe(view->lifetime, [this] { view->SetBubbles(_bubbles.Shown()); });
    QObject::connect(&_scene.view, &TableView::magnifiedChanged, view,
                     [this] { _bubbles.SetSeen(!_scene.view.IsMagnified()); });
    view->SetLocked(_lock && _lock->IsLocked());
    view->say = [this](const QString& text) { return Say(text); };
    On(&TableTalkView::packPressed, [this] { OfferPack(); });
    On(&TableTalkView::watcherPressed, [this](const QString& userId) { watcherChosen.Raise(userId); });
    On(&TableTalkView::giftPressed, [this](const QString& userId) { giftChosen.Raise(userId); });
    On(&TableTalkView::tabOpened, [this](const QString& tab) { tabOpened.Raise(tab); });
    On(&TableTalkView::invitePressed, [this](const QString& userId) { invited.Raise(userId); });
    On(&TableTalkView::answerPressed,
       [this](const QString& userId, bool isAccepted) { answered.Raise(userId, isAccepted); });
    On(&TableTalkView::reportPressed, [this](int index) {
        const ChatLine& line = _lines.at(static_cast<size_t>(index));
        Logger::Info("[ChatController] OnReportButtonPressed userId: " + line.SenderId);
        reported.Raise({line.SenderId, line.Name, line.Text, line.MessageId});
    });
    On(&TableTalkView::hidePressed, [this](int index) {
        ChatLine& line = _lines.at(static_cast<size_t>(index));
        line.IsHidden = !line.IsHidden;
        Logger::Info(QString("[ChatController] On%1ButtonPressed userId: ").arg(line.IsHidden ? "Delete" : "Recover")
                     + line.SenderId);
        ShowLines();
    });
    GameService& game = _scene.client.game;
    game.On<ChatMessageResponse>(view->lifetime, [this](const ChatMessageResponse& message) { OnMessage(message); });
    game.On<JoinTableResponse>(view->lifetime, [this](const JoinTableResponse&) { ShowTable(); });
    game.On<JoinSocialTableResponse>(view->lifetime, [this](const JoinSocialTableResponse&) { ShowTable(); });
    game.On<TournamentJoinTableResponse>(view->lifetime, [this](const TournamentJoinTableResponse&) { ShowTable(); });
    game.On<ThrowTileResponse>(view->lifetime, [this](const ThrowTileResponse& thrown) { OnTileThrown(thrown); });
}

bool TableChat::OnBack() { return CloseTalk(); }

bool TableChat::CloseTalk() {
    if (!view || !view->IsOpen())
        return false;
    view->SetOpen(false);
    return true;
}

QString TableChat::Logs() const { return _log; }

void TableChat::SetWatchers(std::vector<Player> watchers) {
    std::erase_if(watchers, [](const Player& each) { return each.IsAdmin(); });
    _watchers = std::move(watchers);
    if (view)
        view->SetWatchers(_watchers);
}

void TableChat::ShowGifts(std::vector<SeatGift> gifts, std::vector<GiftFlight> flights) {
    _gifts = std::move(gifts);
    _flights = std::move(flights);
    if (view)
        view->SetGifts(_gifts, _flights);
}

void TableChat::ShowPeople(const std::vector<PersonRow>& invitable) {
    if (view)
        view->SetInvitable(invitable);
}

void TableChat::ShowRequests(const std::vector<PersonRow>& asking) {
    if (view)
        view->SetRequests(asking);
}

std::optional<Player> TableChat::Find(const QString& userId) const {
    std::vector<Player> all = _scene.Players();
    all.insert(all.end(), _watchers.begin(), _watchers.end());
    const auto found = std::ranges::find(all, userId, &Player::UserId);
    if (found != all.end())
        return *found;
    const CurrentUser& user = _scene.client.user;
    return userId == user.UserId ? std::optional(Player{.Position = -1, .UserId = userId, .Name = user.Name})
                                 : std::nullopt;
}

// --- What others say

int32_t TableChat::PlaceOf(const QString& userId) const {
    const std::vector<Player> players = _scene.Players();
    const auto found = std::ranges::find(players, userId, &Player::UserId);
    if (userId.isEmpty() || found == players.end())
        return -1;
    const auto place = static_cast<int32_t>(found - players.begin());
    return players.size() == 2 ? place * 2 : place; // with two players the second one sits at the top
}

void TableChat::OnMessage(const ChatMessageResponse& message) {
    if (message.FromUserId.isEmpty() && message.Message.isEmpty())
        return; // the server has refused the player's own line
    const CurrentUser& user = _scene.client.user;
    const int32_t place = PlaceOf(message.FromUserId);
    const bool isOwn = message.FromUserId == user.UserId;
    Log(message.FromUserName, message.Message);
    if (!user.Config.Chat || _scene.client.friends.IsUserBlocked(message.FromUserId))
        return;
    Add({message.FromUserId, Faces::NameOf(message.FromUserId, message.FromUserName), place, message.Message,
         message.MessageId, false, isOwn});
    if (!isOwn && view)
        view->CountUnread();
    const bool isShown = place >= 0 || _scene.table.GetRules().Mode == GameType::Basic;
    if (!isOwn && isShown && !message.Message.trimmed().isEmpty())
        _bubbles.Add({place, TalkBubbles::Wrap(message.Message)});
}

// During the player's turn the seats are hidden, and so are their bubbles.
void TableChat::OnTileThrown(const ThrowTileResponse& thrown) {
    if (thrown.NextPlayerId == _scene.client.user.UserId)
        _bubbles.Hide();
    else
        _bubbles.Refresh();
}

void TableChat::Tell(const QString& text) {
    const QString name = Localization::Localized("chat_system");
    Log(name, text);
    Add({"", name, -1, text});
}

// For reports: with the names on the server, not those that the player has given.
void TableChat::Log(const QString& name, const QString& text) { _log += name + ": " + text + '\n'; }

void TableChat::Add(ChatLine line) {
    if (view)
        view->AddLine(line);
    _lines.push_back(std::move(line));
}

void TableChat::ShowLines() {
    if (view)
        view->SetLines(_lines);
}

// --- What the player says

bool TableChat::Say(const QString& text) {
    constexpr int64_t pause = 3;
    if (!_scene.client.user.Config.Chat) {
        InfoBar::Instance().TriggerMessage(Localization::Localized("settings_enable_chat"));
        return false;
    }
    const int64_t now = TimeUtil::CurrentTimestamp();
    const bool isTooSoon = std::abs(now - _sentAt) < pause; // `abs`, because the device's clock may have been set back
    if (isTooSoon || !_scene.client.game.IsConnected())
        return false;
    _sentAt = now;
    if (!text.isEmpty())
        _scene.client.game.Send(ChatMessageRequest{.Message = text});
    return true;
}

void TableChat::OfferPack() {
    Logger::Info("[ChatController] OnGoToSocialPackStoreButtonPressed");
    view->SetOpen(false);
    Open(_scene.WayToStore(StoreSection::SocialPackage));
}

#include "moc_TableTalkView.cpp"
