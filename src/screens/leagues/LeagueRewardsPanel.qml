pragma ComponentBehavior: Bound

import QtQuick
import Okey.Engine
import Okey.Leagues

// The end of a season: a chest to open, and beside it the rank that has earned it. "Collect" takes the place of "open".
LeagueRewardsView {
    id: root

    anchors.fill: parent
    fades: true

    Veil {
        color: GamePalette.deepVeil
    }

    Item {
        width: root.width
        height: 1080
        y: (root.height - 1080) / 2

        TurningRays {
            x: 40
            y: -40
            width: 1040
            height: 1040
        }

        TitleText {
            x: 560 - width / 2
            y: 72
            text: qsTrId("ui_league_reward_title")
            font.pixelSize: 72
        }

        Burst {
            x: 560
            y: 480
            visible: root.isOpen
        }

        ArtPicture {
            x: 260
            y: 226
            width: 600
            height: 506
            visible: !root.isOpen
            art: root.chest ? `events/chest-${root.chest}-part-body` : ""
        }

        ArtPicture {
            id: lid

            x: 260
            y: 226
            width: 600
            height: 506
            visible: !root.isOpen
            art: root.chest ? `events/chest-${root.chest}-part-lid` : ""
        }

        ArtPicture {
            x: 260
            y: 138
            width: 600
            height: 638
            visible: root.isOpen
            art: root.chest ? `events/chest-${root.chest}-open` : ""
        }

        SequentialAnimation {
            id: jump

            NumberAnimation { target: lid; property: "y"; to: 246; duration: 120; easing.type: Easing.InQuad }
            NumberAnimation { target: lid; property: "y"; to: 150; duration: 180; easing.type: Easing.OutBack }
            ScriptAction { script: Qt.callLater(root.opened) }
        }

        AmountRow {
            x: 560 - width / 2
            y: 744
            visible: root.isOpen
            spacing: 14
            size: 80
            text: root.chips
            color: GamePalette.gold
            fontSize: 80
        }

        GameButton {
            x: 279
            y: 855
            width: 561
            height: 160
            enabled: !jump.running && !root.isCollecting
            text: root.isOpen ? qsTrId("ui_league_claim") : qsTrId("ui_league_open_chest")
            onClicked: {
                if (root.isOpen)
                    root.collected();
                else
                    jump.start();
            }
        }

        PaperSheet {
            x: root.width - 80 - width
            y: 160
            width: Math.min(720, root.width - 1200)
            height: 856

            ArtPicture {
                anchors.horizontalCenter: parent.horizontalCenter
                y: -116
                width: 232
                height: 232
                art: root.emblem
            }

            TitleText {
                anchors.horizontalCenter: parent.horizontalCenter
                y: 116
                text: root.group
                color: GamePalette.textOnPaper
                font.pixelSize: GamePalette.cardTitle
            }

            PaperRow {
                x: 40
                y: 180
                width: parent.width - 80
                height: 128

                PlayerPortrait {
                    x: 24
                    y: 16
                    width: 96
                    userId: root.userId
                }

                PlainText {
                    x: 148
                    y: 22
                    width: place.x - x - 12
                    text: root.name
                    color: GamePalette.textOnPaper
                    elide: Text.ElideRight
                    font.pixelSize: GamePalette.row
                }

                PlainText {
                    x: 148
                    y: 66
                    text: root.score
                    color: GamePalette.quietTextOnPaper
                }

                Column {
                    id: place

                    x: parent.width - 24 - width
                    y: 14

                    PlainText {
                        anchors.horizontalCenter: parent.horizontalCenter
                        text: qsTrId("ui_league_rank")
                        color: GamePalette.quietTextOnPaper
                        font.pixelSize: GamePalette.caption
                    }

                    PlainText {
                        anchors.horizontalCenter: parent.horizontalCenter
                        text: root.rank
                        color: GamePalette.textOnPaper
                        font.pixelSize: GamePalette.heroButton
                        font.weight: Font.Black
                    }
                }
            }

            ListView {
                id: prizes

                x: 40
                y: 328
                width: parent.width - 80
                height: 300
                clip: true
                interactive: contentHeight > height
                spacing: 6
                model: root.prizes

                delegate: PaperRow {
                    id: line

                    required property int index
                    required property string range
                    required property string prize
                    required property bool isOwn

                    Component.onCompleted: if (isOwn)
                        Qt.callLater(prizes.positionViewAtIndex, index, ListView.Contain)

                    width: prizes.width
                    height: 66
                    marked: isOwn
                    opacity: isOwn ? 1 : 0.75

                    PlainText {
                        x: 28
                        height: parent.height
                        text: line.range
                        color: GamePalette.textOnPaper
                    }

                    PlainText {
                        x: parent.width - 28 - width
                        height: parent.height
                        text: line.prize
                        color: GamePalette.textOnPaper
                        font.pixelSize: GamePalette.amount
                        font.weight: Font.Black
                    }
                }
            }

            Repeater {
                model: [{
                        text: qsTrId("ui_league_prize_advantage"),
                        percent: root.advantage
                    }, {
                        text: qsTrId("ui_league_prize_extra"),
                        percent: root.extra
                    }]

                Item {
                    id: more

                    required property int index
                    required property var modelData

                    x: 68
                    y: 648 + index * 64
                    width: parent.width - 136
                    height: 56

                    PlainText {
                        height: parent.height
                        text: more.modelData.text
                        color: GamePalette.textOnPaper
                    }

                    PlainText {
                        x: parent.width - width
                        height: parent.height
                        text: more.modelData.percent
                        color: GamePalette.textOnPaper
                        font.pixelSize: GamePalette.amount
                        font.weight: Font.Black
                    }
                }
            }
        }
    }
}
