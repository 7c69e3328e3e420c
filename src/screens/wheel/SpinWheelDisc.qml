pragma ComponentBehavior: Bound

import QtQuick
import Okey.Engine
import Okey.Wheel

// The wheel itself, 900 wide. Disc and amounts turn as one picture.
Item {
    id: root

    required property SpinWheelView view
    required property Beat beat
    readonly property int count: view.scene.slices.length
    readonly property real sliceAngle: count ? 360 / count : 0
    readonly property real chord: 2 * 250 * Math.tan(sliceAngle / 360 * Math.PI) - 26 // the greatest width of an amount
    readonly property bool hasPrize: view.scene.prize

    width: 900
    height: 900

    component Amount: PlainText { // a long one is scaled: a font of its own size for each would take a while to come
        x: 360 - width / 2
        y: 95 - height / 2
        scale: Math.min(1, root.chord / Math.max(1, width))
        font.pixelSize: 38
        font.weight: Font.Black
    }

    Connections {
        target: root.view

        function onTicked() {
            tick.restart();
        }
    }

    ArtPicture {
        x: -150
        y: -150
        width: 1200
        height: 1200
        asynchronous: true
        art: root.view.scene.art("glow")
    }

    ArtPicture {
        y: 705
        width: 900
        height: 330
        asynchronous: true
        art: root.view.scene.art("stand")
    }

    Item {
        x: 90
        y: 90
        width: 720
        height: 720
        rotation: root.view.angle
        layer.enabled: true

        ArtPicture {
            anchors.fill: parent
            art: root.count ? root.view.scene.art("disc-" + root.count) : ""
        }

        Repeater { // a fixed number: without a graphics card the layer misses items that are made later
            model: 12

            Item {
                id: slice

                required property int index

                anchors.fill: parent
                visible: index < root.count
                rotation: root.sliceAngle * index

                Amount { text: root.view.scene.slices[slice.index] ?? "" }
            }
        }
    }

    ArtPicture {
        x: 90
        y: 90
        width: 720
        height: 720
        art: "events/wheel-gloss"
    }

    ArtPicture {
        x: 90
        y: 90
        width: 720
        height: 720
        art: "events/wheel-shade"
        opacity: root.view.scene.isDimmed ? 0.6 : 0

        Behavior on opacity {
            NumberAnimation { duration: 150 }
        }
    }

    ArtPicture {
        x: 90
        y: 90
        width: 720
        height: 720
        visible: root.hasPrize
        asynchronous: true
        art: root.count ? "events/wheel-slice-win-" + root.count : ""

        Amount { text: root.view.scene.prize } // repeated here, because the slice below is darkened
    }

    ArtPicture {
        width: 900
        height: 900
        asynchronous: true
        art: root.view.scene.art("ring")
    }

    Repeater { // both pictures stay loaded, because they are large
        model: ["events/wheel-lights-a", "events/wheel-lights-b"]

        ArtPicture {
            required property int index
            required property string modelData

            width: 900
            height: 900
            visible: root.beat.time % 1 < 0.5 === (index === 0)
            asynchronous: true
            art: modelData
        }
    }

    ArtPicture {
        x: 340
        y: 340
        width: 220
        height: 220
        art: root.view.scene.art("hub")
    }

    ArtPicture {
        x: 370
        y: -20
        width: 160
        height: 190
        art: root.view.scene.art("pointer")
        transform: Rotation {
            id: pointer

            origin.x: 80
            origin.y: 46
        }

        SequentialAnimation {
            id: tick

            NumberAnimation { target: pointer; property: "angle"; to: -18; duration: 50 }
            NumberAnimation { target: pointer; property: "angle"; to: 0; duration: 90; easing.type: Easing.OutBack }
        }
    }

    PlainText { // the prize on the stand's plate
        x: 332
        y: 882
        width: 236
        height: 98
        text: root.view.scene.prize
        color: GamePalette.gold
        fontSizeMode: Text.HorizontalFit
        minimumPixelSize: GamePalette.caption
        horizontalAlignment: Text.AlignHCenter
        font.pixelSize: 42
        font.weight: Font.Black
    }
}
