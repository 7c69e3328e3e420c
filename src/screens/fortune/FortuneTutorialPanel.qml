import QtQuick
import Okey.Engine
import Okey.Fortune

FortuneTutorialView {
    id: root

    anchors.fill: parent

    Introduction {
        title: qsTrId("ui_menu_fortune_teller")
        speech: qsTrId("fortune_teller_lobby_regular_bubble_text")
        timeLeft: root.timeLeft
        action: qsTrId("fortune_teller_league_main_cards_action_button_text")
        onAccepted: root.fortunePressed()
        onClosed: root.closePressed()

        ArtPicture {
            anchors.fill: parent
            art: "events/fortune-hostess-happy"
        }
    }
}
