#include "screens/lobby/CreateTablePopup.h"

#include "engine/navigation/ScreenDirectory.h"
#include "engine/popups/InfoBar.h"
#include "engine/popups/LoadingController.h"
#include "engine/sound/AudioManager.h"
#include "game/foundation/Logger.h"
#include "game/foundation/localization/Localization.h"
#include "game/foundation/util/Formats.h"
#include "game/protocol/SocialTableMessages.h"

int64_t CreateTableView::SuggestedBet(const Room& room, int64_t chips) {
    const int64_t quarter = chips / 4;
    return quarter >= room.MaxCost ? room.MaxCost : std::max(quarter, room.MinChips);
}

void CreateTableView::Show(const Room& room, const User& user, bool hasSocialPackage) {
    _hasSocialPackage = hasSocialPackage;
    _isSpecial = room.IsSpecial();
    _roomName = Localization::Localized("room_name_" + QByteArray::number(qlonglong(room.RoomId)));
    _online = Localization::Localized("ccu_text2", {Formats::ChipFormat(room.Users)});
    const int64_t most = std::min(room.MaxCost, user.Chips);
    _canCreate = most >= room.MinCost;
    _minBet = static_cast<double>(room.MinCost);
    _maxBet = static_cast<double>(std::max(most, room.MinCost));
    const int64_t start = room.IsSpecial() || room.IsSocial() ? SuggestedBet(room, user.Chips) : room.MinChips;
    _bet = std::clamp(static_cast<double>(start), _minBet, _maxBet);
    _rounds.clear();
    for (int32_t round = room.IsDynamicRound ? 1 : room.MaxRound; round <= room.MaxRound; ++round)
        _rounds += Formats::RoundFormat(round);
    _round = 0;

    RoomSpecOption voice = RoomSpecOption::VoiceChatGame(room);
    const bool offersVoice = voice.Enabled && !room.IsSocial(); // friends talk anyway
    voice.DefaultValue = offersVoice && (voice.DefaultValue || hasSocialPackage);
    const std::array presets{RoomSpecOption::TeamGame(room), RoomSpecOption::IncrementalGame(room),
                             RoomSpecOption::HelpGame(room), voice};
    constexpr std::array titles{
        std::pair("team_game", "solo_game"), std::pair("incremental_game", "non_incremental_game"),
        std::pair("help_game", "no_help_game"), std::pair("ui_table_voice", "ui_table_no_voice")};
    _options.clear();
    for (size_t i = 0; i < presets.size(); ++i) {
        _chosen[i] = presets[i].DefaultValue ? 0 : 1;
        if (i == 3 && !offersVoice)
            break;
        _options += QVariantMap{{"titles", QStringList{Localization::Localized(titles[i].first),
                                                       Localization::Localized(titles[i].second)}},
                                {"current", _chosen[i]},
                                {"canChange", presets[i].Enabled}};
    }
    Q_EMIT changed();
    Q_EMIT betChanged();
    Q_EMIT choicesChanged();
}

void CreateTableView::SetNeighbours(bool hasPrevious, bool hasNext) {
    _hasPrevious = hasPrevious;
    _hasNext = hasNext;
    Q_EMIT changed();
}

void CreateTableView::choose(int option, int choice) {
    _chosen.at(static_cast<size_t>(option)) = choice;
    Q_EMIT choicesChanged();
}

CreateTableRequestModel CreateTableView::Model() const {
    return {static_cast<int64_t>(_bet), _round + 1, _chosen[1] == 0, _chosen[2] == 0, _chosen[0] == 0, _chosen[3] == 0};
}

PanelRow CreateTablePopup::Row() {
    return {PanelName::CreateTablePopupView,
            QUrl("qrc:/qt/qml/Okey/Screens/Lobby/CreateTablePanel.qml"),
            {Layer::UI, 20},
            [](PanelView& panel) {
                Room room;
                room.RoomId = 5;
                room.MinCost = room.MinChips = 1'000;
                room.MaxCost = 25'000;
                room.MaxRound = 11;
                room.IsDynamicRound = true;
                room.Users = 1'248;
                User user;
                user.Chips = 128'450;
                auto& view = *qobject_cast<CreateTableView*>(&panel);
                view.Show(room, user);
                view.SetNeighbours(true, false);
            }};
}

void CreateTablePopup::OnViewLoaded() {
    AudioManager::PlayHaptic(HapticPresetType::LightImpact);
    ShowRoom();
    view->closePressed.Subscribe(view->lifetime, [this] { Close(); });
    view->createPressed.Subscribe(view->lifetime, [this] { Create(); });
    view->packagePressed.Subscribe(view->lifetime, [this] {
        Screens().open("StorePanel");
        Close();
    });
    view->roomTurned.Subscribe(view->lifetime, [this](int step) {
        _index = std::clamp(_index + step, 0, static_cast<int>(_choice.size()) - 1);
        ShowRoom();
    });
}

void CreateTablePopup::ShowRoom() {
    view->Show(_choice.at(static_cast<size_t>(_index)), _user);
    view->SetNeighbours(_index > 0, _index + 1 < std::ssize(_choice));
}

bool CreateTablePopup::OnBack() {
    Close();
    return true;
}

Task<void> CreateTablePopup::Create() {
    if (std::exchange(_isCreating, true))
        co_return;
    const Undo created([this] { _isCreating = false; });
    const Undo loading = LoadingController::Instance().Show();
    const Room room = _choice.at(static_cast<size_t>(_index));
    const bool isOpen =
        room.IsSocial() ? co_await CreateAmongFriends(view->Model()) : co_await CreateIn(room, view->Model());
    if (isOpen)
        Close();
}

// From the menu the player first enters the room. If no table comes of it, he leaves it again.
Task<bool> CreateTablePopup::CreateIn(Room room, CreateTableRequestModel model) {
    const bool wasInRoom = _rooms.CurrentRoom() != nullptr;
    if (!wasInRoom && !(co_await _game.Ask<JoinRoomResponse>(JoinRoomRequest{room.RoomId})).Success()) {
        InfoBar::Instance().TriggerMessage(Localization::Localized("join_table_error"), InfoKind::Trouble);
        co_return false;
    }
    const CreateTableRequest request{model.Bet, model.Help, model.Inc, model.Team, model.Round, model.VoiceChat};
    if ((co_await _game.Ask<JoinTableResponse>(request)).Success())
        co_return true;
    if (!wasInRoom)
        _game.Send(LeaveRoomRequest());
    co_return false;
}

Task<bool> CreateTablePopup::CreateAmongFriends(CreateTableRequestModel model) {
    const CreateSocialTableRequest request{model.Bet, model.Help, model.Inc, model.Team, model.Round};
    const auto created = co_await _game.Ask<CreateSocialTableResponse>(request);
    if (created.Success())
        co_return true;
    const auto reason = static_cast<CreateSocialTableRejectReason>(created.ErrorCode);
    Logger::Warn("[CreateTablePopup]::CreateAmongFriends failed: " + NameOf(reason));
    InfoBar::Instance().TriggerMessage(Localization::Localized("join_table_error"), InfoKind::Trouble);
    co_return false;
}

#include "moc_CreateTablePopup.cpp"
