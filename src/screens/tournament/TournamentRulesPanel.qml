import QtQuick
import Okey.Engine
import Okey.Tournament

TournamentRulesView {
    id: root

    anchors.fill: parent

    Veil {}

    PagedSheet {
        pages: rules("rules_tournament", 3).concat(root.rooms.length ? [{ title: qsTrId("ui_tournament_stages"), text: root.rooms.join("\n\n") }] : [])
        onClosed: root.closePressed()

        Component { // up the stages to the cup
            RulePicture {
                isEvening: true

                Item {
                    width: parent.width
                    height: 560

                    TournamentLives {
                        y: 16
                        lives: 3
                        losses: 1
                        size: 72
                    }

                    ArtPicture {
                        x: 344
                        y: 6
                        width: 200
                        height: 213
                        art: "events/tournament-cup-gold"
                    }

                    Repeater {
                        model: 5

                        Item { // a step of the stairs
                            id: stage

                            required property int index
                            readonly property string time: index < 2 ? "done" : index === 2 ? "now" : "next"

                            x: index * 109
                            y: 468 - index * 66
                            width: 109
                            height: parent.height - y

                            Rectangle {
                                y: 40
                                width: 109
                                height: parent.height - y
                                color: GamePalette.night
                            }

                            ArtPicture {
                                width: 109
                                height: 76
                                art: "events/tournament-step-middle-" + stage.time
                            }

                            PlainText {
                                width: 109
                                height: 68
                                text: stage.index + 1
                                color: stage.time === "now" ? GamePalette.buttonText.gold : GamePalette.textOnDark
                                horizontalAlignment: Text.AlignHCenter
                                font.pixelSize: GamePalette.mediumButton
                                font.weight: Font.Black
                            }
                        }
                    }

                    ArtPicture {
                        x: 202
                        y: 312
                        width: 140
                        height: 140
                        art: "events/tournament-cursor"
                    }
                }
            }
        }

        Component { // a taken tile, here faint, does not count for the opening
            RulePicture {
                spacing: 24

                RuleTiles {
                    tiles: ["red-9", "red-10", "red-11", "red-12"]
                    faint: 3
                    worth: "30"
                }

                RuleTiles {
                    tiles: ["blue-11", "black-11", "yellow-11"]
                    worth: "33"
                }

                RuleTiles {
                    tiles: ["black-8", "black-9", "black-10", "black-11"]
                    worth: "38"
                }

                RuleSum {
                    text: "101"
                }
            }
        }

        Component {
            RulePicture {
                isEvening: true

                Item {
                    width: parent.width
                    height: 560

                    ArtPicture {
                        anchors.horizontalCenter: parent.horizontalCenter
                        y: -60
                        width: 460
                        height: 460
                        art: "ui/light/rays-gold"
                        opacity: 0.6
                    }

                    ArtPicture {
                        anchors.horizontalCenter: parent.horizontalCenter
                        width: 330
                        height: 352
                        art: "events/tournament-cup-gold"
                    }

                    ArtPicture {
                        y: 316
                        width: 225
                        height: 240
                        art: "events/tournament-cup-silver"
                    }

                    ArtPicture {
                        x: parent.width - width
                        y: 316
                        width: 225
                        height: 240
                        art: "events/tournament-cup-bronze"
                    }
                }
            }
        }

        Component {
            RulePicture {
                isEvening: true

                Grid {
                    anchors.horizontalCenter: parent.horizontalCenter
                    columns: 2
                    columnSpacing: 72
                    rowSpacing: 48

                    Repeater {
                        model: ["amateur", "experienced", "veteran", "professional"]

                        ArtPicture {
                            required property string modelData

                            width: 182
                            height: 234
                            art: `events/tournament-medal-${modelData}-gold`
                        }
                    }
                }
            }
        }
    }
}
