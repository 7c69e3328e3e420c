import QtQuick
import Okey.Engine

PanelView {
    id: root

    anchors.fill: parent

    Veil {}

    PagedSheet {
        pages: rules("rules_fortune_teller", 2)
        onClosed: root.closePressed()

        Component { // a cup holds a reward or a fake okey
            RulePicture {
                isEvening: true
                spacing: 64

                Repeater {
                    model: [{ cup: "gold", prize: "chips" }, { cup: "joker", prize: "joker" }]

                    Item {
                        id: choice

                        required property var modelData

                        width: 544
                        height: 220

                        ArtPicture {
                            width: 254
                            height: 220
                            art: `events/fortune-cup-${choice.modelData.cup}-lifted`
                        }

                        SymbolIcon {
                            x: 264
                            height: parent.height
                            size: 76
                            symbol: Symbols.next
                            color: GamePalette.gold
                        }

                        ArtPicture {
                            x: 344
                            y: 10
                            width: 200
                            height: 200
                            art: "events/fortune-prize-" + choice.modelData.prize
                        }
                    }
                }
            }
        }

        Component { // the prizes, and the grand prize in the last cup
            RulePicture {
                isEvening: true
                spacing: 24

                ArtPicture {
                    anchors.horizontalCenter: parent.horizontalCenter
                    width: 340
                    height: 340
                    art: "events/fortune-prize-grand"

                    ArtPicture {
                        z: -1
                        anchors.centerIn: parent
                        width: 500
                        height: 500
                        art: "ui/light/rays-gold"
                        opacity: 0.6
                    }
                }

                Row {
                    anchors.horizontalCenter: parent.horizontalCenter
                    spacing: 8

                    Repeater {
                        model: ["chips", "silver-key", "social", "gold-key", "wheel"]

                        ArtPicture {
                            required property string modelData

                            width: 102
                            height: 102
                            art: "events/fortune-prize-" + modelData
                        }
                    }
                }
            }
        }
    }
}
