#include "screens/lobby/RoomSelectionPopup.h"

#include "engine/popups/LoadingController.h"
#include "engine/popups/MessagePopup.h"
#include "game/connection/GameService.h"
#include "game/foundation/Logger.h"
#include "game/foundation/localization/Localization.h"
#include "game/foundation/util/Formats.h"
#include "game/lobby/RoomTexts.h"
#include "screens/doors/StoreVisit.h"

namespace {

struct Refusal {
    const char* title;
    const char* icon;
};

Refusal RefusalFor(RejectReason reason) {
    switch (reason) {
    case RejectReason::NotEnoughChips:
        return {"chip_room_reject_title", "ui/icons/chip-heap"};
    case RejectReason::NotEnoughLevel:
    case RejectReason::NotEnoughUserBoughtAndLevel:
        return {"level_room_reject_title", "ui/icons/experience-star"};
    case RejectReason::TooGoodToPlay:
        return {"too_good_room_reject_title", "ui/icons/cup"};
    default:
        return {"level_and_chip_room_reject_title", "ui/icons/chip-bag"};
    }
}

} // namespace

void RoomSelectionView::Show(const std::vector<Room>& rooms, int current, RejectReason reason) {
    const Room& room = rooms.at(static_cast<size_t>(current));
    const auto text = [](const char* key) { return Localization::Localized(key); };
    _rooms.clear();
    for (const Room& each : rooms)
        _rooms += RoomTexts::NameOf(each);
    _current = current;
    _room = RoomTexts::Of(room);
    _isOpen = reason == RejectReason::None;
    const auto fact = [&](const char* key, const QString& value) {
        return QVariantMap{{"title", text(key)}, {"value", value}};
    };
    _facts = {fact("ui_room_bet", Formats::ChipFormat(room.MinCost) + " - " + Formats::ChipFormat(room.MaxCost)),
              fact("ui_room_rounds", (room.IsDynamicRound ? "1-" : "") + QString::number(room.MaxRound)),
              fact("ui_room_min_chips", Formats::ChipFormat(room.MinChips))};
    if (room.MinLevel != 0)
        _facts += fact("ui_room_min_level", QString::number(room.MinLevel));
    const Refusal refusal = RefusalFor(reason);
    _rejectIcon = refusal.icon;
    _rejectTitle = _isOpen ? "" : text(refusal.title);
    _rejectText = _isOpen ? "" : RoomRules::Explain(room, reason);
    _offersOpponent = reason == RejectReason::TooGoodToPlay;
    _offersStore = !_isOpen && !_offersOpponent && reason != RejectReason::NotEnoughLevel && Visits::Has<StoreVisit>();
    Q_EMIT changed();
}

PanelRow RoomSelectionPopup::Row() {
    return {PanelName::RoomSelectionView,
            QUrl("qrc:/qt/qml/Okey/Lobby/RoomSelectionPanel.qml"),
            {Layer::UI, 5},
            [](PanelView& panel) {
                std::vector<Room> rooms(4);
                for (size_t i = 0; i < rooms.size(); ++i) {
                    rooms[i].RoomId = static_cast<int64_t>(i + 1);
                    rooms[i].MinCost = rooms[i].MinChips = 5'000 * static_cast<int64_t>(i + 1);
                    rooms[i].MaxCost = 50'000 * static_cast<int64_t>(i + 1);
                    rooms[i].MinLevel = 8;
                    rooms[i].MaxRound = 11;
                    rooms[i].IsDynamicRound = true;
                    rooms[i].Users = 1'248;
                }
                qobject_cast<RoomSelectionView*>(&panel)->Show(rooms, 2, RejectReason::NotEnoughLevel);
            }};
}

void RoomSelectionPopup::OnViewLoaded() {
    _current = 0;
    for (int index = static_cast<int>(_rooms.size()) - 1; index > 0 && _current == 0; --index) {
        if (ReasonOf(index) == RejectReason::None)
            _current = index;
    }
    Choose(_current);
    On(&RoomSelectionView::roomChosen, [this](int index) { Choose(index); });
    On(&RoomSelectionView::enterPressed, [this] { Enter(); });
    On(&RoomSelectionView::storePressed, [this] {
        const bool lacksPackage = ReasonOf(_current) == RejectReason::SocialPackageNotAvailable;
        Visits::Open(StoreVisit{.From = StoreOrigin::NotEnough,
                                .Section = lacksPackage ? StoreSection::SocialPackage : StoreSection::Chips,
                                .Location = NameOf(PurchaseLocation::room),
                                .Reason = "not_enough",
                                .Context = "room_name:" + _rooms.at(static_cast<size_t>(_current)).Name.toLower()});
        Close();
    });
    On(&RoomSelectionView::opponentPressed, [this] {
        Close();
        opponentWanted.Raise();
    });
}

void RoomSelectionPopup::Choose(int index) {
    _current = index;
    view->Show(_rooms, _current, ReasonOf(_current));
}

Task<void> RoomSelectionPopup::Enter() {
    Logger::Info("[RoomSelectionController] :: OnRoomSelected");
    const Undo loading = LoadingController::Instance().Show();
    const auto joined = co_await _client.rooms.Enter(_rooms.at(_current).RoomId);
    if (joined.Success())
        entered.Raise(joined);
    else if (_client.game.IsConnected()) // else `Reconnection` tells of it
        MessagePopup::ShowError(Localization::Localized("default_error_message_2"));
    Close();
}

#include "moc_RoomSelectionPopup.cpp"
