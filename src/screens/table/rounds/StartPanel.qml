import QtQuick
import Okey.Engine
import Okey.Table

// The players stay in sight around it.
GameStartView {
    id: root

    anchors.fill: parent
    takesPresses: false

    PaperSheet {
        id: content

        anchors.horizontalCenter: parent.horizontalCenter
        y: (parent.height - 1080) / 2 + 150
        width: 840
        height: 624

        TitleText {
            anchors.horizontalCenter: parent.horizontalCenter
            y: root.stake ? 36 : 88
            text: qsTrId("ui_start_title")
            color: GamePalette.textOnPaper
        }

        Row {
            anchors.horizontalCenter: parent.horizontalCenter
            y: 96
            visible: root.stake
            spacing: 16

            ArtPicture {
                width: 80
                height: 80
                art: "ui/icons/chip"
            }

            PlainText {
                height: 80
                text: root.stake
                color: GamePalette.textOnPaper
                font.pixelSize: GamePalette.heroButton
                font.weight: Font.Black
            }
        }

        Grid {
            anchors.horizontalCenter: parent.horizontalCenter
            y: 196
            columns: 2
            spacing: 16

            Repeater {
                model: root.settings

                StretchPicture {
                    required property string modelData

                    width: 340
                    height: 64
                    art: "ui/panels/list-row"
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

        Row {
            anchors.horizontalCenter: parent.horizontalCenter
            y: 388
            spacing: 14

            PlainText {
                height: 64
                visible: root.seconds
                text: root.seconds
                color: "#1F8A5B"
                font.pixelSize: GamePalette.heroButton
                font.weight: Font.Black
            }

            PlainText {
                height: 64
                text: root.status
                color: GamePalette.textOnPaper
                font.pixelSize: GamePalette.message
            }
        }

        GameButton {
            id: leaveButton

            anchors.horizontalCenter: parent.horizontalCenter
            y: 468
            width: 300
            visible: root.canLeave
            kind: "red"
            text: qsTrId("ui_start_leave")
            onClicked: root.leavePressed()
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
        }
    }
}
