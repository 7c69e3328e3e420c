#include "screens/doors/InvitationPopup.h"

#include "engine/kit/Portraits.h"
#include "engine/sound/AudioManager.h"
#include "game/foundation/localization/Localization.h"
#include "game/foundation/util/Formats.h"

namespace {

constexpr auto timeOutDuration = 12s;

} // namespace

void InvitationView::PopulateView(const InvitationIncomingResponse& invitation) {
    std::vector<InvitedBy> players;
    for (const Player& player : invitation.Players)
        players.push_back(
            {Faces::NameOf(player.UserId, player.Name), Formats::ChipFormat(player.Chips), player.UserId});
    _players.Set(std::move(players));
    const GameData& data = invitation.GameData;
    _stake = Formats::ChipFormat(data.Bet);
    _settings = data.SettingTexts();
    if (data.VoiceChat)
        _settings += Localization::Localized("ui_table_voice");
    Q_EMIT changed();
}

PanelRow InvitationPopup::Row() {
    return {PanelName::InvitationComingPanel,
            QUrl("qrc:/qt/qml/Okey/Doors/InvitationPanel.qml"),
            {Layer::UI, 5},
            [](PanelView& panel) {
                InvitationIncomingResponse invitation;
                invitation.GameData.Bet = 25'000;
                invitation.GameData.MaxRound = 5;
                invitation.Players = {{.UserId = "-3005", .Name = "Kemal", .Chips = 310'000},
                                      {.UserId = "-3019", .Name = "Zeynep Kaya", .Chips = 86'200}};
                qobject_cast<InvitationView*>(&panel)->PopulateView(invitation);
            }};
}

void InvitationPopup::OnViewLoaded() {
    AudioManager::PlayHaptic(HapticPresetType::LightImpact);
    view->PopulateView(_invitation);
    On(&InvitationView::answered, [this](bool isAccepted) {
        _isAccepted = isAccepted;
        Close();
    });
    _timeOut.Start(timeOutDuration, [this] { Close(); });
}

#include "moc_InvitationPopup.cpp"
