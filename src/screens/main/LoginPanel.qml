import QtQuick
import Okey.Engine
import Okey.Screens.Hud
import Okey.Screens.Main

LoginView {
    id: root

    anchors.fill: parent

    ArtPicture {
        anchors.centerIn: parent
        width: 2600
        height: Math.max(1080, root.height)
        fillMode: Image.PreserveAspectCrop
        art: "ui/scenes/evening-town"
    }

    ArtPicture { // hangs above the screen
        anchors.horizontalCenter: parent.horizontalCenter
        width: 760
        height: root.height / 2
        art: "ui/light/popup-lamp"
        opacity: 0.6
    }

    GameLogo {
        anchors.horizontalCenter: parent.horizontalCenter
        y: root.height / 2 - 400

        SequentialAnimation on scale {
            loops: Animation.Infinite

            PauseAnimation { duration: 3000 }
            NumberAnimation { to: 1.025; duration: 1000; easing.type: Easing.InBack }
            NumberAnimation { to: 1; duration: 1000; easing.type: Easing.OutBack }
        }
    }

    Column {
        id: buttons

        anchors.horizontalCenter: parent.horizontalCenter
        y: root.height / 2
        visible: root.hasButtons
        opacity: root.hasButtons ? 1 : 0
        spacing: 28
        transform: Translate { y: 64 * (1 - buttons.opacity) }

        Behavior on opacity {
            NumberAnimation { duration: 260; easing.type: Easing.OutQuad }
        }

        GameButton {
            width: 620
            height: 160
            text: qsTrId("guest_login")
            symbol: Symbols.play
            onClicked: root.logInAsGuest()
        }

        GameButton {
            width: 620
            height: 104
            visible: root.offersFacebook
            kind: "plum"
            text: qsTrId("facebook_login")
            symbol: Symbols.profile
            onClicked: root.logInWithFacebook()
        }
    }

    RoundButton {
        x: root.width - 168
        y: root.height - 184
        visible: root.hasButtons
        enabled: Screens.has("FeedbackPopupPanel")
        symbol: Symbols.help
        label: qsTrId("feedbacks")
        onClicked: Screens.open("FeedbackPopupPanel")
    }

    Column {
        anchors.horizontalCenter: parent.horizontalCenter
        y: root.height / 2 + 160
        visible: root.isLoading
        spacing: 20

        ProgressLine {
            width: 720
            height: 40
            color: "green"
            share: root.progress
        }

        PlainText {
            anchors.horizontalCenter: parent.horizontalCenter
            text: qsTrId("ui_loading")
        }
    }
}
