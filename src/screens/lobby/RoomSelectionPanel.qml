pragma ComponentBehavior: Bound

import QtQuick
import Okey.Engine
import Okey.Lobby

RoomSelectionView {
    id: root

    anchors.fill: parent

    Veil {}

    PaperSheet {
        id: content

        anchors.centerIn: parent
        width: 1080
        height: 860

        RoomCaption {
            anchors.horizontalCenter: parent.horizontalCenter
            y: 40
            room: root.room
        }

        CloseButton {
            onClicked: root.closePressed()
        }

        ChoiceField {
            x: 64
            y: 104
            width: 952
            choices: root.rooms
            current: root.current
            onChosen: index => root.roomChosen(index)
        }

        Column {
            x: 64
            y: 204 + (480 - height) / 2 // between the room's name and the button
            spacing: 20
            visible: root.isOpen

            Repeater {
                model: root.facts

                PaperRow {
                    id: fact

                    required property var modelData

                    width: 952
                    height: 88

                    PlainText {
                        x: 32
                        height: parent.height
                        text: fact.modelData.title
                        color: GamePalette.quietTextOnPaper
                        font.pixelSize: GamePalette.row
                    }

                    PlainText {
                        anchors.right: parent.right
                        anchors.rightMargin: 32
                        height: parent.height
                        text: fact.modelData.value
                        color: GamePalette.textOnPaper
                        font.pixelSize: GamePalette.amount
                        font.weight: Font.Black
                    }
                }
            }
        }

        Column {
            x: 90
            y: enterButton.visible ? 250 : 320
            width: 900
            spacing: 24
            visible: !root.isOpen

            ArtPicture {
                anchors.horizontalCenter: parent.horizontalCenter
                width: 148
                height: 148
                art: "ui/seals/seal-plum"

                ArtPicture {
                    anchors.centerIn: parent
                    width: 84
                    height: 84
                    art: root.rejectIcon
                }
            }

            TitleText {
                width: parent.width
                text: root.rejectTitle
                color: GamePalette.textOnPaper
                font.pixelSize: GamePalette.cardTitle
                horizontalAlignment: Text.AlignHCenter
            }

            Paragraph {
                width: parent.width
                text: root.rejectText
                color: GamePalette.quietTextOnPaper
                font.pixelSize: GamePalette.message
            }
        }

        GameButton {
            id: enterButton

            readonly property bool isOffer: root.offersStore || root.offersOpponent

            anchors.horizontalCenter: parent.horizontalCenter
            y: parent.height - 176
            width: 468
            height: 120
            visible: root.isOpen || isOffer
            kind: root.isOpen ? "green" : "gold"
            text: root.isOpen ? qsTrId("ui_room_enter") : root.offersStore ? qsTrId("purchase") : qsTrId("ui_menu_play_now")
            onClicked: root.isOpen ? root.enterPressed() : root.offersStore ? root.storePressed() : root.opponentPressed()
        }

        PopIn {
            content: content
            rightButton: enterButton
        }
    }
}
