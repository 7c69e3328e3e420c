pragma ComponentBehavior: Bound

import QtQuick
import Okey.Engine
import Okey.Screens.Table

ResultView {
    id: root

    anchors.fill: parent

    Rectangle {
        anchors.centerIn: parent
        width: 3000
        height: 3000
        visible: !root.isBrowsing
        color: GamePalette.popupVeil
    }

    Item {
        id: content

        anchors.centerIn: parent
        anchors.verticalCenterOffset: -8
        width: 1080
        height: 860
        visible: !root.isBrowsing

        SoftShadow {
            size: "large"
        }

        StretchPicture {
            anchors.fill: parent
            art: "ui/panels/popup-paper"
            margin: 56
        }

        ArtPicture {
            anchors.horizontalCenter: parent.horizontalCenter
            y: -74
            width: 148
            height: 148
            art: "ui/seals/seal-green"

            SymbolIcon {
                anchors.centerIn: parent
                symbol: Symbols.trophy
                size: 64
            }
        }

        TitleText {
            anchors.horizontalCenter: parent.horizontalCenter
            y: 88
            text: root.title
            color: GamePalette.textOnPaper
            font.pixelSize: GamePalette.screenTitle
        }

        Column {
            x: 64
            y: 176
            width: parent.width - 128
            spacing: 12

            Repeater {
                model: root.rows

                StretchPicture {
                    id: row

                    required property string name
                    required property string portrait
                    required property int score
                    required property string wonChips
                    required property bool isWinner
                    required property bool isOwn

                    width: parent.width
                    height: 96
                    art: isOwn ? "ui/panels/list-row-own" : "ui/panels/list-row"
                    margin: 28

                    PlayerPortrait {
                        x: 24
                        anchors.verticalCenter: parent.verticalCenter
                        width: 72
                        portrait: row.portrait
                        frame: row.isWinner ? "gold" : "bronze"
                    }

                    PlainText {
                        x: 124
                        height: parent.height
                        text: row.name
                        color: GamePalette.textOnPaper
                        font.pixelSize: GamePalette.row
                        font.weight: Font.Black
                    }

                    PlainText {
                        x: 520
                        width: 130
                        height: parent.height
                        text: row.score
                        color: GamePalette.textOnPaper
                        font.pixelSize: GamePalette.amount
                        font.weight: Font.Black
                        horizontalAlignment: Text.AlignRight
                    }

                    Row {
                        anchors.right: parent.right
                        anchors.rightMargin: 28
                        anchors.verticalCenter: parent.verticalCenter
                        visible: row.wonChips
                        spacing: 10

                        ArtPicture {
                            width: 44
                            height: 44
                            art: "ui/icons/chip"
                        }

                        PlainText {
                            height: 44
                            text: row.wonChips
                            color: GamePalette.textOnPaper
                            font.pixelSize: GamePalette.amount
                            font.weight: Font.Black
                        }
                    }
                }
            }
        }

        Row {
            anchors.horizontalCenter: parent.horizontalCenter
            y: 618
            spacing: 10

            PlainText {
                height: 56
                visible: root.seconds
                text: root.seconds
                color: "#1F8A5B"
                font.pixelSize: GamePalette.screenTitle
                font.weight: Font.Black
            }

            PlainText {
                height: 56
                text: root.status
                color: GamePalette.quietTextOnPaper
                font.pixelSize: GamePalette.row
            }
        }

        GameButton {
            id: leaveButton

            x: 64
            y: parent.height - 180
            width: 340
            height: 120
            kind: "red"
            text: qsTrId("ui_result_leave")
            onClicked: root.leave()
        }

        GameButton {
            id: newGameButton

            x: parent.width - 64 - width
            y: parent.height - 180
            width: 468
            height: 120
            visible: root.hasNextGame
            text: qsTrId("ui_result_new_game")
            onClicked: root.playAgain()
        }

        RoundButton {
            x: parent.width - 140
            y: 40
            width: 88
            height: 88
            visible: root.hasNextGame
            kind: "paper"
            symbol: Symbols.trophy
            onClicked: root.showScores()
        }

        PopIn {
            content: content
            leftButton: leaveButton
            rightButton: newGameButton
        }
    }

    GameButton {
        x: 1920 - 48 - width
        y: parent.height - 48 - height
        width: 340
        kind: "plum"
        text: root.isBrowsing ? qsTrId("come_back") : qsTrId("browse_table")
        onClicked: root.isBrowsing = !root.isBrowsing
    }
}
