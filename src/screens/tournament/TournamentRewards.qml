pragma ComponentBehavior: Bound

import QtQuick
import Okey.Engine
import Okey.Tournament

// The prizes for the last three stages of a room: a cup around the player's portrait for some days, a medal and chips.
Item {
    id: root

    required property TournamentLobbyView view
    readonly property var prizes: view.prizes

    Item {
        width: root.width
        height: 1080
        y: (root.height - 1080) / 2

        PaperSheet {
            x: (parent.width - width) / 2
            y: 214
            width: 1480
            height: 800

            Repeater {
                model: root.prizes.cupRewards

                PaperRow {
                    id: column

                    required property int index
                    required property string modelData
                    readonly property string cup: ["bronze", "silver", "gold"][index]

                    x: 48 + index * 468
                    y: 132
                    width: 448
                    height: 560
                    marked: index === 2

                    TitleText {
                        anchors.horizontalCenter: parent.horizontalCenter
                        y: 20
                        text: qsTrId("x_stage").replace("{0}", root.prizes.stages - 2 + column.index)
                        color: GamePalette.textOnPaper
                        font.pixelSize: GamePalette.cardTitle
                    }

                    ArtPicture {
                        anchors.horizontalCenter: parent.horizontalCenter
                        y: 72
                        width: 330
                        height: 330
                        art: "events/league-laurel-" + column.cup
                    }

                    PlayerPortrait {
                        anchors.horizontalCenter: parent.horizontalCenter
                        y: 138
                        width: 172
                        userId: root.view.userId
                        frame: column.cup
                    }

                    ArtPicture {
                        anchors.horizontalCenter: parent.horizontalCenter
                        y: 268
                        width: 150
                        height: 160
                        art: "events/tournament-cup-" + column.cup
                    }

                    Row {
                        anchors.horizontalCenter: parent.horizontalCenter
                        y: 438
                        spacing: 14

                        ArtPicture {
                            width: 78
                            height: 100
                            art: "events/tournament-medal-" + root.prizes.type + "-" + column.cup

                            TournamentGlare {
                                x: 40
                                visible: root.visible
                            }
                        }

                        PlainText {
                            height: 100
                            text: column.modelData
                            color: GamePalette.textOnPaper
                            font.pixelSize: GamePalette.largeButton
                            font.weight: Font.Black
                        }

                        ArtPicture {
                            y: 24
                            width: 52
                            height: 52
                            art: "ui/icons/chip"
                        }
                    }
                }
            }

            PlainText {
                anchors.horizontalCenter: parent.horizontalCenter
                y: 714
                text: qsTrId("tournament_reward_title2").replace("{0}", root.prizes.frameDays)
                color: GamePalette.quietTextOnPaper
            }
        }

        TournamentBanner {
            anchors.horizontalCenter: parent.horizontalCenter
            y: 140
            type: root.prizes.type
        }

        Repeater {
            model: 2

            RoundButton {
                required property int index

                x: index ? root.width - 80 - width : 80
                y: 566
                symbol: index ? Symbols.next : Symbols.previous
                onClicked: root.view.prizesTurned(index ? 1 : -1)
            }
        }
    }
}
