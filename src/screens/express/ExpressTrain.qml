pragma ComponentBehavior: Bound

import QtQuick
import Okey.Engine
import Okey.Express

// The night outside, each layer at its own speed, and the train in front of it. Everything is placed by the train's way
// so far, so a new speed lets nothing jump.
Item {
    id: root

    required property ExpressView view
    readonly property real rails: 833
    readonly property real way: view.way
    readonly property real turn: way / 70 * 180 / Math.PI // of a large wheel

    width: 1920
    height: 1080

    Beat {
        id: beat

        isSmooth: root.view.scene.phase === "journey"
    }

    component Passing: Item { // repeats a picture without end
        id: passing

        property string art
        property real pictureWidth: 1920
        property real pictureHeight
        property real foot
        property real share: 1 // of the layer, as a share of the train's speed

        Repeater {
            model: Math.ceil(sky.width / passing.pictureWidth) + 1

            ArtPicture {
                required property int index

                x: sky.x + index * passing.pictureWidth - root.way * passing.share % passing.pictureWidth
                y: passing.foot - height
                width: passing.pictureWidth
                height: passing.pictureHeight
                art: passing.art
            }
        }
    }

    ScenePicture {
        id: sky

        anchors.verticalCenterOffset: 11
        height: 1462
        art: "events/express-sky"
    }

    Passing { art: "events/express-hills"; pictureHeight: 400; foot: root.rails; share: 0.08 }
    Passing { art: "events/express-town"; pictureHeight: 360; foot: root.rails; share: 0.2 }

    Repeater {
        id: poles

        model: Math.ceil((sky.width + 126) / 940)

        ArtPicture {
            required property int index

            x: sky.x + sky.width + 40 - (root.way * 0.6 + index * 940 + 700) % (poles.count * 940)
            y: root.rails - 470
            width: 126
            height: 480
            visible: x > sky.x - width
            art: "events/express-pole"
        }
    }

    Rectangle {
        x: sky.x
        y: root.rails
        width: sky.width
        height: 800
        color: "#150B1E"
    }

    Item { // the station, ahead of the train or behind it
        x: root.view.station
        visible: Math.abs(x) < sky.width

        ArtPicture {
            x: 120
            y: root.rails - 620
            width: 1500
            height: 640
            art: "events/express-station"
        }

        Item { // the ringing bell, in the clock's place
            x: 870
            y: root.rails - 596
            visible: root.view.scene.phase === "bell"

            Rectangle {
                x: -60
                y: 18
                width: 120
                height: 120
                radius: 60
                color: "#2A1233"
                border { width: 6; color: GamePalette.gold }
            }

            ArtPicture {
                id: clapper

                x: -width / 2
                y: 74
                width: 32
                height: 70
                transformOrigin: Item.Top
                rotation: -bell.rotation * 0.7
                art: "events/express-bell-clapper"
            }

            ArtPicture {
                id: bell

                x: -70
                width: 140
                height: 130
                transformOrigin: Item.Top
                rotation: 44 * beat.swing(0.52) - 22
                art: "events/express-bell"
            }
        }
    }

    Passing { art: "events/express-track"; pictureWidth: 960; pictureHeight: 130; foot: root.rails + 108 }

    Repeater {
        model: ["ruby", "teal", "plum"]

        Item {
            id: wagon

            required property int index
            required property string modelData

            x: 420 - 686 * index
            y: root.rails - 392

            Repeater {
                model: [116, 206, 494, 584]

                ArtPicture {
                    required property int modelData

                    x: modelData - 45
                    y: 351 - 45
                    width: 90
                    height: 90
                    rotation: root.turn * 140 / 90
                    art: "events/express-wheel-small"
                }
            }

            ArtPicture {
                width: 700
                height: 400
                art: "events/express-wagon-" + wagon.modelData
            }
        }
    }

    Item {
        x: 1120
        y: root.rails - 466

        Repeater { // smoke from the chimney
            model: 3

            ArtPicture {
                required property int index
                readonly property real age: (beat.time / 3.6 + index / 3) % 1 // one after another, without a pause

                x: 600 - width / 2 - age * (root.view.scene.phase === "journey" ? 420 : 60)
                y: 50 - age * 260 - height / 2
                width: 70 + age * 230
                height: width
                opacity: 1 - age
                art: "events/express-smoke-" + (index + 1)
            }
        }

        ArtPicture {
            x: 690
            y: -9
            width: 800
            height: 300
            art: "events/express-beam"
        }

        ArtPicture {
            width: 820
            height: 470
            art: "events/express-locomotive"
        }

        Repeater {
            model: [[118, 400, 140, "large"], [262, 400, 140, "large"], [406, 400, 140, "large"], [540, 425, 90, "small"], [640, 425, 90, "small"]]

            ArtPicture {
                required property var modelData

                x: modelData[0] - width / 2
                y: modelData[1] - height / 2
                width: modelData[2]
                height: width
                rotation: root.turn * 140 / width
                art: "events/express-wheel-" + modelData[3]
            }
        }

        ArtPicture {
            x: 262 - width / 2 + 18 * Math.cos(root.turn * Math.PI / 180)
            y: 400 - height / 2 + 18 * Math.sin(root.turn * Math.PI / 180)
            width: 324
            height: 36
            art: "events/express-rod"
        }
    }

    ArtPicture {
        x: root.view.station + 1050
        y: root.rails - 310
        width: 102
        height: 350
        visible: Math.abs(root.view.station) < sky.width
        art: "events/express-signal-" + (root.view.scene.phase === "bell" ? "green" : "red")
    }

    Repeater { // marks where players got off
        model: root.view.marks

        Item {
            id: mark

            required property string name
            required property bool isMine
            required property real way
            required property int line

            x: 900 - (root.way - way)
            y: root.rails

            NumberAnimation on y {
                from: root.rails - 220
                to: root.rails
                duration: 420
                easing.type: Easing.OutBounce
            }

            ArtPicture {
                x: -65
                y: -184
                width: 130
                height: 190
                art: "events/express-jump-mark-" + (mark.isMine ? "gold" : "green")
            }

            StretchPicture {
                x: -width / 2
                y: 12 + mark.line * 50
                width: words.width + 40
                height: 46
                art: "ui/panels/pill-night"

                PlainText {
                    id: words

                    anchors.centerIn: parent
                    width: Math.min(implicitWidth, 240)
                    text: mark.name
                    elide: Text.ElideRight
                    font.pixelSize: GamePalette.caption
                }
            }
        }
    }

    Passing { art: "events/express-bushes"; pictureHeight: 200; foot: 1130 + root.y; share: 1.5 }
}
