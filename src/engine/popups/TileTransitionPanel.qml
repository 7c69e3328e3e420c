pragma ComponentBehavior: Bound

import QtQuick
import Okey.Engine

// The screen darkens, and tiles are laid face down over all of it, from left to right. Here and there a tile catches
// the light.
TransitionView {
    id: root

    readonly property int columns: 16
    readonly property int rows: 7
    readonly property size tile: Qt.size(168, 232)

    anchors.fill: parent
    kind: "tiles"

    Rectangle { // also beside the canvas
        anchors.centerIn: parent
        width: 4000
        height: 4000
        color: GamePalette.night
        opacity: root.coverage
    }

    Item {
        id: wall

        property real light: 0
        property int firstLit: 0

        anchors.centerIn: parent
        width: root.columns * root.tile.width
        height: root.rows * root.tile.height
        // on screens narrower than 4:3 or wider than 21:9 the tiles grow
        scale: Math.max(1, root.height / 1440, 0.41 * Window.width / Math.max(1, Window.height))

        Repeater {
            model: root.columns * root.rows

            ArtPicture {
                required property int index
                readonly property int column: index % root.columns
                readonly property int row: index / root.columns
                readonly property real delay: (column + row / 2) / (root.columns + root.rows / 2) * 0.65

                x: column * root.tile.width
                y: row * root.tile.height
                width: root.tile.width
                height: root.tile.height
                art: "table/tiles/tile-back"
                scale: Math.max(0, Math.min(1, (root.coverage - delay) / 0.35))
            }
        }

        Repeater {
            model: 10

            Rectangle {
                required property int index
                readonly property int place: (wall.firstLit + index * 23) % (root.columns * root.rows)

                x: place % root.columns * root.tile.width
                y: Math.floor(place / root.columns) * root.tile.height
                width: root.tile.width
                height: root.tile.height - 12
                radius: 24
                color: GamePalette.gold
                opacity: wall.light
                visible: opacity > 0
            }
        }

        SequentialAnimation {
            running: root.coverage === 1
            loops: Animation.Infinite

            ScriptAction {
                script: wall.firstLit = Math.random() * root.columns * root.rows
            }
            NumberAnimation { target: wall; property: "light"; to: 0.35; duration: 400; easing.type: Easing.InOutSine }
            NumberAnimation { target: wall; property: "light"; to: 0; duration: 500; easing.type: Easing.InOutSine }
        }
    }
}
