#pragma once

#include "engine/kit/RecordList.h"
#include "engine/popups/HomeScreen.h"
#include "game/Client.h"
#include "game/lobby/RoomsManager.h"
#include "game/messages/LobbyMessages.h"
#include "game/messages/MenuItemType.h"
#include "game/player/CurrentUser.h"
#include "screens/doors/ModeCard.h"
#include "screens/leagues/LeagueSection.h"
#include "screens/menu/MenuVideos.h"
#include "screens/menu/OtherGames.h"

#include <set>

// A card of the menu.
struct ModeRow {
    int32_t Type = 0;
    QString Look;
    QString Title;
    QString Players;
    bool IsOpen = true;
    QString LockMessage;
    QString Event; // how long the mode is open, if it is not always open
    QString Rules; // the rules of the running event
    QString Foot;  // a QML file with more content, and its data
    QVariantMap Details;

    bool operator==(const ModeRow&) const = default;
    FIELDS(Type, Look, Title, Players, IsOpen, LockMessage, Event, Rules, Foot, Details)
};

// What the game offers right now, left of "play now".
struct OfferCard {
    Q_GADGET
    Q_PROPERTY(QString emblem MEMBER Emblem) // empty if there is no offer
    Q_PROPERTY(QString title MEMBER Title)
    Q_PROPERTY(QString rest MEMBER Rest)
    Q_PROPERTY(bool isReady MEMBER IsReady) // there is something to collect

public:
    QString Emblem;
    QString Title;
    QString Rest;
    bool IsReady = false;

    bool operator==(const OfferCard&) const = default;
};

class MainView : public PanelView {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QAbstractItemModel* modes READ Modes CONSTANT)
    Q_PROPERTY(QAbstractItemModel* leagues READ Leagues CONSTANT)
    Q_PROPERTY(QString online MEMBER _online NOTIFY onlineChanged)
    Q_PROPERTY(int onlineFriends MEMBER _onlineFriends NOTIFY onlineFriendsChanged)
    Q_PROPERTY(QString video MEMBER _video NOTIFY videoChanged)                   // the reward; empty without a video
    Q_PROPERTY(QString videoAction MEMBER _videoAction NOTIFY videoActionChanged) // or the time until the next video
    Q_PROPERTY(bool hasTicketVideo MEMBER _hasTicketVideo NOTIFY videoChanged)
    Q_PROPERTY(OfferCard offer MEMBER _offer NOTIFY offerChanged)
    Q_PROPERTY(QStringList otherGames MEMBER _otherGames NOTIFY otherGamesChanged)

public:
    QAbstractItemModel* Modes() { return &_modes; }
    void SetModes(std::vector<ModeRow> modes);
    QAbstractItemModel* Leagues() { return &_leagues; }
    void SetLeagues(std::vector<LeagueCardRow> leagues);
    void SetCcu(int64_t count);
    void SetOnlineFriendCount(int count);
    void SetOtherGames(const QStringList& names);
    void SetVideo(const VideoOffer& offer);
    void SetOffer(const OfferCard& offer);

    Q_INVOKABLE void open(int type) { Q_EMIT modePressed(static_cast<MenuItemType>(type)); }

Q_SIGNALS:
    void playNowPressed();
    void createPressed();
    void modePressed(MenuItemType value);
    void otherGamePressed(int place);
    void leaguePressed(int place);
    void videoPressed();
    void offerPressed();
    void lessonPressed();
    void idled(); // nobody has touched the screen for a long time
    void onlineChanged();
    void onlineFriendsChanged();
    void videoChanged();
    void videoActionChanged();
    void offerChanged();
    void otherGamesChanged();

private:
    RecordList<ModeRow> _modes;
    RecordList<LeagueCardRow> _leagues;
    QString _online;
    int _onlineFriends = 0;
    QString _video;
    QString _videoAction;
    bool _hasTicketVideo = false;
    OfferCard _offer;
    QStringList _otherGames;
};

// The first screen after the login, and the way into every mode. It closes when a table opens and comes back after it.
class MainController : public HomeScreen<MainView> {
public:
    explicit MainController(Client& client);

    PanelName Panel() const override { return PanelName::MainPanel; }
    static PanelRow Row();

private:
    void OnLogin(const LoginResponse& login);
    void OnViewLoaded() override;
    void OnViewUnloaded() override;
    void OnOpened() override { OnSeen(); }
    Task<void> OnSeen();
    void RefreshLocalizedItemsOnView() override { ConfigureView(); }
    void ConfigureView();
    void OnTableRefused();
    void FollowEvents();
    Task<void> PlayNow();
    void ShowOffer();
    void OpenMode(MenuItemType type);
    void ExplainLock(const QString& reason);
    void UpdateMenuItems();
    std::vector<ModeRow> Cards() const;
    static void TrackEvent(const ModeCard& card, const char* phylum);
    Task<void> SyncUserPaymentInfo();
    Task<void> ShowFrameEarned();
    void CreateTable();
    Task<void> Learn();

    Client& _client;
    LeagueSection _leagues{_client, *this};
    std::vector<MenuItem> _items;
    int64_t _ccu = 0;
    OtherGames _otherGames;
    MenuVideos _videos;
    Timer _second;
    std::set<MenuItemType> _seenEvents; // reported once, and again only after they have ended
};
