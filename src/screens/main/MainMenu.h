#pragma once

#include "engine/kit/RecordList.h"
#include "engine/navigation/Controller.h"
#include "game/model/CurrentUser.h"
#include "game/model/LobbyMessages.h"
#include "game/model/MenuItemType.h"
#include "game/protocol/GameService.h"

// A card of the menu.
struct ModeRow {
    int32_t Type = 0;
    QString Look;
    QString Title;
    QString Players;

    bool operator==(const ModeRow&) const = default;
    FIELDS(Type, Look, Title, Players)
};

struct UserState {
    Q_GADGET
    Q_PROPERTY(QString name MEMBER name)
    Q_PROPERTY(QString portrait MEMBER portrait)
    Q_PROPERTY(int level MEMBER level)
    Q_PROPERTY(double progress MEMBER progress)
    Q_PROPERTY(QString chips MEMBER chips)
    Q_PROPERTY(QString tickets MEMBER tickets)

public:
    QString name;
    QString portrait;
    int level = 0;
    double progress = 0; // within the level, 0 to 1
    QString chips;
    QString tickets;
};

class MainMenuView : public PanelView {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(UserState user READ GetUser NOTIFY userChanged)
    Q_PROPERTY(QAbstractItemModel* modes READ Modes CONSTANT)

public:
    const UserState& GetUser() const { return _user; }
    void SetUser(const User& user);
    QAbstractItemModel* Modes() { return &_modes; }
    void SetModes(std::vector<ModeRow> modes) { _modes.Set(std::move(modes)); }

    Event<> playNowPressed;
    Event<MenuItemType> modePressed;
    Q_INVOKABLE void playNow() { playNowPressed.Raise(); }
    Q_INVOKABLE void open(int type) { modePressed.Raise(static_cast<MenuItemType>(type)); }

Q_SIGNALS:
    void userChanged();

private:
    UserState _user;
    RecordList<ModeRow> _modes;
};

// The first screen after the login. A table covers it, and it is there again when the player has left.
class MainMenuController : public ControllerOf<MainMenuView> {
public:
    MainMenuController(GameService& game, CurrentUser& user, std::vector<MenuItem> items);

    PanelName Panel() const override { return PanelName::MainPanel; }
    static PanelRow Row();

private:
    void OnViewLoaded() override;
    void Open(MenuItemType type);
    Task<void> KeepUpToDate();

    GameService& _game;
    CurrentUser& _user;
    std::vector<MenuItem> _items;
};
