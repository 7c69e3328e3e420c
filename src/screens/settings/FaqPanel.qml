import QtQuick
import Okey.Engine

// The rules first, then frequent questions.
PanelView {
    id: root

    readonly property int questions: 15
    readonly property int onOnePage: 4

    function questionPages(): var {
        return Array.from({ length: Math.ceil(questions / onOnePage) }, (_, page) => ({
                    title: qsTrId("ui_faq_title"),
                    questions: Array.from({ length: Math.min(onOnePage, questions - page * onOnePage) }, (_, line) => {
                        const key = "faq_" + String(page * onOnePage + line + 1).padStart(2, "0");
                        return {
                            title: qsTrId(key + "_question"),
                            text: qsTrId(key + "_answer")
                        };
                    })
                }));
    }

    anchors.fill: parent

    Veil {}

    PagedSheet {
        pages: rules("rules_basic", 7).concat(root.questionPages())
        onClosed: root.closePressed()

        Component { // the indicator, and the okey that follows from it
            RulePicture {
                spacing: 48

                RuleStep {
                    first: "blue-6"
                    firstTitle: qsTrId("ui_rules_indicator")
                    second: "okey-blue-7"
                    secondTitle: qsTrId("ui_rules_okey")
                }

                RuleStep {
                    first: "fake"
                    firstTitle: qsTrId("ui_rules_fake_okey")
                    second: "blue-7"
                }
            }
        }

        Component {
            RulePicture {
                spacing: 40

                RuleTiles {
                    title: qsTrId("ui_rules_run")
                    tiles: ["red-4", "red-5", "red-6"]
                }

                RuleTiles {
                    title: qsTrId("ui_rules_group")
                    tiles: ["red-9", "black-9", "blue-9"]
                }

                RuleTiles {
                    title: qsTrId("ui_rules_pair")
                    tiles: ["yellow-11", "yellow-11"]
                }
            }
        }

        Component { // take from the left or from the middle, throw to the right
            RulePicture {
                spacing: 12

                Row {
                    anchors.horizontalCenter: parent.horizontalCenter
                    spacing: 70

                    ArtPicture {
                        y: 5
                        width: 134
                        height: 170
                        art: "table/board/pile-place"

                        RuleTile {
                            anchors.centerIn: parent
                            face: "yellow-3"
                        }
                    }

                    ArtPicture {
                        width: 110
                        height: 180
                        art: "table/board/draw-pile-high"
                    }

                    ArtPicture {
                        y: 5
                        width: 134
                        height: 170
                        art: "table/board/pile-place-active"

                        RuleTile {
                            anchors.centerIn: parent
                            face: "red-1"
                        }
                    }
                }

                Row {
                    anchors.horizontalCenter: parent.horizontalCenter
                    spacing: 103

                    Repeater {
                        model: [0, 0, 180]

                        SymbolIcon {
                            required property int modelData

                            size: 84
                            symbol: Symbols.expand
                            color: GamePalette.gold
                            rotation: modelData
                        }
                    }
                }

                RuleTiles {
                    x: 50
                    tiles: ["black-7", "black-8", "black-9", "black-10"]
                }
            }
        }

        Component { // an opening worth 101
            RulePicture {
                spacing: 24

                RuleTiles {
                    tiles: ["red-9", "red-10", "red-11", "red-12"]
                    worth: "42"
                }

                RuleTiles {
                    tiles: ["blue-11", "black-11", "yellow-11"]
                    worth: "33"
                }

                RuleTiles {
                    tiles: ["black-5", "black-6", "black-7", "black-8"]
                    worth: "26"
                }

                RuleSum {
                    text: "101"
                }
            }
        }

        Component { // a tile that fits, and one that takes an okey's place
            RulePicture {
                spacing: 40

                RuleTiles {
                    tiles: ["blue-5", "blue-6", "blue-7"]
                    beside: "blue-8"
                }

                RuleTiles {
                    tiles: ["red-9", "okey-black-2", "red-11"]
                    beside: "red-10"
                }

                RuleTiles {
                    tiles: ["red-9", "red-10", "red-11"]
                    beside: "okey-black-2"
                    isTaken: true
                }
            }
        }

        Component { // how a round counts: the last tile thrown, a hand never opened, an okey kept
            RulePicture {
                implicitWidth: 480
                spacing: 40

                RuleTiles {
                    tiles: ["red-1"]
                    worth: "-101"
                }

                RuleTiles {
                    tiles: ["back", "back"]
                    worth: "202"
                }

                RuleTiles {
                    tiles: ["okey-black-2"]
                    worth: "101"
                }
            }
        }

        Component {
            RulePicture {
                spacing: 40

                RuleTiles {
                    title: qsTrId("help_game")
                    tiles: ["red-4", "red-5", "red-6"]
                    marked: 2
                }

                RuleTiles {
                    title: qsTrId("incremental_game")

                    Row {
                        x: 188
                        height: parent.height
                        spacing: 20

                        PlainText {
                            height: parent.height
                            text: "101"
                            font.pixelSize: GamePalette.largeButton
                            font.weight: Font.Black
                        }

                        SymbolIcon {
                            height: parent.height
                            size: 76
                            symbol: Symbols.next
                            color: GamePalette.gold
                        }

                        PlainText {
                            height: parent.height
                            text: "118"
                            color: GamePalette.gold
                            font.pixelSize: GamePalette.heroButton
                            font.weight: Font.Black
                        }
                    }
                }

                RuleTiles {
                    title: qsTrId("team_game")

                    Row {
                        x: 204
                        spacing: 48

                        PlayerPortrait {
                            y: 12
                            width: 124
                            portrait: "man-short-beard"
                            frame: "teal"
                        }

                        PlayerPortrait {
                            y: 12
                            width: 124
                            portrait: "woman-long-brown-hair"
                            frame: "teal"
                        }
                    }
                }
            }
        }
    }
}
