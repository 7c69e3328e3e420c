pragma ComponentBehavior: Bound

import QtQuick
import Okey.Engine
import Okey.Tournament

// The rooms of one kind of tournament, as cards on a wheel. The one in front can be entered.
Item {
    id: root

    required property TournamentLobbyView view

    WheelView {
        id: wheel

        property bool isPlaced: false // turned to the room where the player left it

        y: 188 + (root.height - 1080) / 2
        width: root.width
        height: 692
        radius: 446
        leastScale: 0.7
        onCurrentChanged: {
            if (isPlaced)
                root.view.frontRoom = current;
        }
        Component.onCompleted: {
            show(root.view.frontRoom);
            isPlaced = true;
        }

        Repeater {
            model: root.view.rooms

            Item {
                id: card

                required property int index
                required property string type
                required property bool isOpen
                required property string time // until the room closes or opens; empty if it is always open
                required property string best
                required property string least
                required property int price
                required property int stages
                required property int losses
                readonly property bool isInFront: wheel.current === index
                readonly property bool isStill: !moving.running

                width: 560
                height: 692

                onXChanged: moving.restart()

                Timer {
                    id: moving

                    interval: 150
                }

                Item { // a single picture while the wheel turns; larger than the card, for what stands out of it
                    x: -80
                    y: -90
                    width: 720
                    height: 850
                    layer.enabled: true
                    layer.smooth: true
                    layer.textureSize: Qt.size(width * GamePalette.canvasScale, height * GamePalette.canvasScale)

                    Item {
                        x: 80
                        y: 90
                        width: 560
                        height: 692

                        SoftShadow {
                            size: "large"
                        }

                        StretchPicture {
                            anchors.fill: parent
                            art: "ui/cards/card-tournament"
                            margin: 52
                        }

                        StretchPicture {
                            anchors.fill: parent
                            anchors.margins: -10
                            visible: card.isInFront
                            art: "ui/buttons/selected-ring-large"
                            margin: 56
                        }

                        Item {
                            anchors.fill: parent
                            opacity: card.isOpen ? 1 : 0.5

                            TurningRays {
                                anchors.horizontalCenter: parent.horizontalCenter
                                y: 50
                                width: 420
                                height: 420
                                period: 40
                                isTurning: card.isInFront && card.isStill
                            }

                            Repeater {
                                model: ["bronze", "silver", "gold"]

                                ArtPicture {
                                    required property int index
                                    required property string modelData

                                    x: [94, 338, 196][index]
                                    y: index === 2 ? 140 : 178
                                    width: index === 2 ? 168 : 128
                                    height: width * 9 / 7
                                    art: "events/tournament-medal-" + card.type + "-" + modelData

                                    TournamentGlare {
                                        x: parent.width * 0.6
                                        visible: card.isInFront && card.isStill && root.visible
                                    }
                                }
                            }

                            AmountRow {
                                anchors.horizontalCenter: parent.horizontalCenter
                                y: 354
                                spacing: 12
                                size: 64
                                text: card.best
                                color: GamePalette.gold
                                fontSize: GamePalette.heroButton
                            }

                            PlainText {
                                anchors.horizontalCenter: parent.horizontalCenter
                                y: 416
                                text: qsTrId("ui_tournament_sure").replace("{0}", card.least)
                            }
                        }

                        TagRow {
                            readonly property int kind: root.view.kind // rising, solo or for teams

                            anchors.horizontalCenter: parent.horizontalCenter
                            y: 464
                            tags: [kind === 2 ? qsTrId("team_game_lower") : qsTrId("solo_game_lower"), kind === 0 ? qsTrId("incremental_game_lower") : qsTrId("non_incremental_game_lower")]
                        }

                        PlainText {
                            x: 24
                            y: 520
                            width: parent.width - 48
                            text: qsTrId("tournament_room_ruleset_info").replace("{0}", qsTrId("tournament_" + card.type + "_room_type_text")).replace("{1}", card.stages).replace("{2}", card.losses)
                            color: GamePalette.quietTextOnDark
                            fontSizeMode: Text.HorizontalFit
                            minimumPixelSize: GamePalette.caption
                            horizontalAlignment: Text.AlignHCenter
                        }

                        GameButton {
                            x: 24
                            y: 572
                            width: parent.width - 48
                            kind: card.isInFront ? "green" : "plum"
                            enabled: card.isOpen
                            text: qsTrId("join_with_x_ticket").replace("{0}", card.price)
                            onClicked: root.view.roomPressed(card.index)
                        }

                        TournamentBanner {
                            anchors.horizontalCenter: parent.horizontalCenter
                            y: -56
                            width: 684
                            type: card.type
                        }

                        StretchPicture {
                            anchors.horizontalCenter: parent.horizontalCenter
                            y: 78
                            width: clock.width + 40
                            height: 52
                            visible: card.time
                            art: "ui/panels/pill-night"

                            TimeLeft {
                                id: clock

                                anchors.centerIn: parent
                                text: (card.isOpen ? qsTrId("to_end") : qsTrId("to_begin")) + ": " + card.time
                                color: card.isOpen ? GamePalette.timeEnough : GamePalette.gold
                            }
                        }
                    }
                }
            }
        }
    }

    WheelControls {
        wheel: wheel
        count: root.view.rooms.rowCount()
    }
}
