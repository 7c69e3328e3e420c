#pragma once

#include "engine/navigation/Controller.h"
#include "game/lobby/LiveEventController.h"
#include "game/messages/MenuItemType.h"
#include "sdk/core/Single.h"

#include <QVariantMap>

// A mode of the game as a card of the menu. The module of its lobby adds it; the menu shows it where the server says.
struct ModeCard {
    MenuItemType Type = MenuItemType::None;
    const char* Look = "";       // name of the card's picture
    const char* Title = "";      // key of a text
    std::function<void()> Enter; // empty for a mode that does not exist yet: its card is locked
    std::function<bool(const MenuItem&)> IsThere = [](const MenuItem&) { return true; };
    std::function<QString()> Lock = [] { return QString(); };            // why the player may not enter yet
    const char* LockTitle = nullptr;                                     // above that reason
    std::function<std::optional<LiveEventController>()> Time;            // for a mode that is not always open
    const char* Foot = "";                                               // a QML file with more content for the card
    std::function<QVariantMap()> Details = [] { return QVariantMap(); }; // data for that file
};

class ModeCards : public Single<ModeCards> {
public:
    void Add(ModeCard card) { _cards.push_back(std::move(card)); }
    const std::vector<ModeCard>& All() const { return _cards; }
    const ModeCard* Find(MenuItemType type) const {
        const auto found = std::ranges::find(_cards, type, &ModeCard::Type);
        return found == _cards.end() ? nullptr : &*found;
    }

    Event<MenuItemType> pressed;                     // in the menu or by a link; the card may be locked
    Event<std::shared_ptr<Controller>> popupEntered; // the card opened a popup first, which must close with the menu

private:
    std::vector<ModeCard> _cards;
};
