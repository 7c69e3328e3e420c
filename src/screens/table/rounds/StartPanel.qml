import QtQuick
import Okey.Engine
import Okey.Table

// The wait for the next game. The players stay in sight around it.
GameStartView {
    id: root

    anchors.fill: parent
    takesPresses: false

    PaperSheet {
        id: content

        anchors.horizontalCenter: parent.horizontalCenter
        y: (parent.height - 1080) / 2 + 150
        width: 840
        height: root.code ? 716 : root.canLeave ? 624 : 504

        TitleText {
            anchors.horizontalCenter: parent.horizontalCenter
            y: root.stake ? 36 : 88
            text: qsTrId("ui_start_title")
            color: GamePalette.textOnPaper
        }

        AmountRow {
            anchors.horizontalCenter: parent.horizontalCenter
            y: 96
            visible: root.stake
            spacing: 16
            size: 80
            text: root.stake
            color: GamePalette.textOnPaper
            fontSize: GamePalette.heroButton
        }

        Grid {
            anchors.horizontalCenter: parent.horizontalCenter
            y: 196
            columns: 2
            spacing: 16

            Repeater {
                model: root.settings

                PaperRow {
                    required property string modelData

                    width: 340
                    height: 64
                    margin: 24

                    PlainText {
                        anchors.centerIn: parent
                        text: parent.modelData
                        color: GamePalette.textOnPaper
                    }
                }
            }
        }

        PlainText {
            anchors.horizontalCenter: parent.horizontalCenter
            y: 346
            height: 36
            text: root.commission
            color: GamePalette.quietTextOnPaper
            font.pixelSize: GamePalette.caption
        }

        PlainText { // the code, large enough to be read out
            anchors.horizontalCenter: parent.horizontalCenter
            y: 388
            height: 88
            visible: root.code
            text: qsTrId("social_table_game_start_popup_password_text") + root.code
            color: GamePalette.textOnPaper
            font.pixelSize: GamePalette.heroButton
            font.weight: Font.Black
        }

        StartStatus {
            anchors.horizontalCenter: parent.horizontalCenter
            y: root.code ? 480 : 388
            seconds: root.seconds
            status: root.status
        }

        GameButton {
            id: leaveButton

            x: root.code ? 96 : (parent.width - width) / 2
            y: content.height - 156
            width: 300
            visible: root.canLeave
            kind: "red"
            text: qsTrId(root.isWatching ? "ui_table_stop_watching" : "ui_start_leave")
            onClicked: root.leavePressed()
        }

        GameButton {
            id: shareButton

            x: parent.width - 96 - width
            y: content.height - 156
            width: 300
            visible: root.code
            kind: "gold"
            text: qsTrId("ui_start_share")
            onClicked: root.sharePressed()
        }

        RoundButton {
            x: parent.width - 116
            y: 28
            width: 88
            height: 88
            visible: root.canFill && !root.seconds
            kind: "paper"
            symbol: Symbols.computer
            onClicked: root.fillPressed()
        }

        PopIn {
            content: content
            leftButton: leaveButton
            rightButton: shareButton
        }
    }
}
