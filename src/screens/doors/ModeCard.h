#pragma once

#include "engine/navigation/Controller.h"
#include "game/lobby/LiveEventController.h"
#include "game/messages/MenuItemType.h"
#include "sdk/core/Single.h"

#include <QVariantMap>

// A mode of the game as a card of the menu. The room of its lobby adds it; the menu shows it where the server wants it.
struct ModeCard {
    MenuItemType Type = MenuItemType::None;
    const char* Look = "";       // its picture
    const char* Title = "";      // the name of a text
    std::function<void()> Enter; // none for a mode that is still to be built: its card stands there closed
    std::function<bool(const MenuItem&)> IsThere = [](const MenuItem&) { return true; };
    std::function<QString()> Lock = [] { return QString(); };            // why the player may not enter yet
    const char* LockTitle = nullptr;                                     // above that reason
    std::function<std::optional<LiveEventController>()> Time;            // of a mode that is not always open
    const char* Foot = "";                                               // a QML file, for a card that shows more
    std::function<QVariantMap()> Details = [] { return QVariantMap(); }; // which that file is given
};

class ModeCards : public Single<ModeCards> {
public:
    void Add(ModeCard card) { _cards.push_back(std::move(card)); }
    const std::vector<ModeCard>& All() const { return _cards; }
    const ModeCard* Find(MenuItemType type) const {
        const auto found = std::ranges::find(_cards, type, &ModeCard::Type);
        return found == _cards.end() ? nullptr : &*found;
    }

    Event<MenuItemType> pressed;                     // by a link, say: as in the menu, with all that may lock the card
    Event<std::shared_ptr<Controller>> popupEntered; // what a card leads to first; it closes with the menu

private:
    std::vector<ModeCard> _cards;
};
