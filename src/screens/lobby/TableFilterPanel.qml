pragma ComponentBehavior: Bound

import QtQuick
import Okey.Engine
import Okey.Lobby

TableFilterView {
    id: root

    anchors.fill: parent

    Veil {}

    PaperSheet {
        id: content

        anchors.centerIn: parent
        width: 1160
        height: 900

        TitleText {
            x: 64
            y: 36
            height: 64
            text: qsTrId("ui_filter_title")
            color: GamePalette.textOnPaper
            font.pixelSize: GamePalette.screenTitle
        }

        PlainText {
            x: 64
            y: 100
            height: 44
            text: (root.room.name ?? "") + "  ·  " + root.rounds
            color: GamePalette.quietTextOnPaper
        }

        RoomCaption {
            anchors.right: parent.right
            anchors.rightMargin: 64
            y: 100
            room: root.room
        }

        CloseButton {
            onClicked: root.closePressed()
        }

        Column {
            x: 64
            y: 272
            spacing: 16

            Repeater {
                model: root.options

                GameTabs {
                    required property int index
                    required property var modelData

                    width: 1032
                    visible: modelData.isShown
                    enabled: modelData.canChange
                    opacity: enabled ? 1 : 0.6
                    titles: modelData.titles
                    current: modelData.current
                    onChosen: choice => root.optionChosen(index, choice)
                }
            }
        }

        DropDown {
            x: 64
            y: 164
            width: 1032
            choices: root.bets
            selection: [root.bet]
            onChosen: index => root.betChosen(index)
        }

        GameButton {
            id: applyButton

            anchors.horizontalCenter: parent.horizontalCenter
            y: parent.height - 160
            width: 468
            height: 120
            text: qsTrId("ui_filter_apply")
            onClicked: root.applyPressed()
        }

        PopIn {
            content: content
            rightButton: applyButton
        }
    }
}
