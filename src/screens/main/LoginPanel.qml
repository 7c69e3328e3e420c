import QtQuick
import Okey.Engine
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

    // Four tiles that say what is played here.
    Item {
        id: logo

        anchors.horizontalCenter: parent.horizontalCenter
        y: root.height / 2 - 400
        width: 560
        height: 220

        ArtPicture {
            anchors.centerIn: parent
            width: 760
            height: 500
            art: "ui/light/popup-lamp"
            opacity: 0.6
        }

        Repeater {
            model: [{ letter: "O", color: "#D2263C" }, { letter: "K", color: "#1C62C9" }, { letter: "E", color: "#2A2733" }, { letter: "Y", color: "#C67E00" }]

            ArtPicture {
                required property int index
                required property var modelData

                x: index * 140
                y: Math.abs(index - 1.5) * 16 - 8
                width: 134
                height: 185
                rotation: (index - 1.5) * 5
                art: "table/tiles/tile"

                Text {
                    anchors.horizontalCenter: parent.horizontalCenter
                    y: 14
                    text: parent.modelData.letter
                    color: parent.modelData.color
                    font.family: GamePalette.textFont
                    font.pixelSize: 118
                    font.weight: Font.Black
                }
            }
        }

        SequentialAnimation on scale {
            loops: Animation.Infinite

            PauseAnimation { duration: 3000 }
            NumberAnimation { to: 1.025; duration: 1000; easing.type: Easing.InBack }
            NumberAnimation { to: 1; duration: 1000; easing.type: Easing.OutBack }
        }
    }

    Column {
        anchors.horizontalCenter: parent.horizontalCenter
        y: root.height / 2
        visible: root.hasButtons
        spacing: 28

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
            kind: "plum"
            text: qsTrId("facebook_login")
            symbol: Symbols.profile
            onClicked: root.logInWithFacebook()
        }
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
