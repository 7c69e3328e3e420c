pragma ComponentBehavior: Bound

import QtQuick
import Okey.Engine

// Tiles, face down, that grow together from left to right.
TransitionView {
    id: root

    readonly property int size: 200

    anchors.fill: parent
    hasTiles: true

    Grid {
        anchors.centerIn: parent
        columns: 14

        Repeater {
            model: 14 * 8

            Item {
                id: place

                required property int index
                readonly property real delay: (index % 14) / 14 * 0.6

                width: root.size
                height: root.size
                scale: Math.max(0, Math.min(1, (root.coverage - delay) / 0.4))
                visible: scale > 0

                Rectangle {
                    anchors.fill: parent
                    anchors.margins: -1
                    color: GamePalette.night
                }

                ArtPicture {
                    anchors.centerIn: parent
                    width: 132
                    height: 132
                    art: "ui/seals/spinner"
                    opacity: 0.35
                }
            }
        }
    }
}
