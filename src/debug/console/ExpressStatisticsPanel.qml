pragma ComponentBehavior: Bound

import QtQuick
import Okey.Debug
import Okey.Engine

// Covers the right third of the screen. Only its list takes presses.
ExpressStatisticsView {
    id: root

    x: 1280
    y: 40
    width: 640
    height: 800
    takesPresses: false

    Rectangle {
        anchors.fill: parent
        visible: root.totals
        color: "#000000"
    }

    PlainText {
        id: sums

        x: 16
        y: 12
        text: root.totals
        color: "#FFFFFF"
        font.pixelSize: GamePalette.caption
    }

    PlainText {
        x: 16
        y: sums.y + sums.height + 20
        visible: root.totals
        text: "Total Stats of Each Player:"
        color: "#FFFFFF"
        font.pixelSize: GamePalette.caption
    }

    ScrollList {
        x: 16
        y: root.height - height - 16
        width: root.width - 32
        height: 400
        dark: true
        model: root.players

        delegate: Column {
            id: player

            required property string name
            required property string lines
            required property int sign
            readonly property color shade: sign < 0 ? "#FF5A48" : sign > 0 ? "#5BE38C" : "#FFFFFF"

            width: ListView.view.width
            bottomPadding: 20

            PlainText {
                width: parent.width - 20
                text: player.name
                color: player.shade
                elide: Text.ElideRight
                font.pixelSize: GamePalette.caption
            }

            PlainText {
                text: player.lines
                color: player.shade
                font.pixelSize: GamePalette.caption
            }
        }
    }
}
