import QtQuick
import Okey.Engine

// The place of a pile of thrown tiles. The tiles themselves are drawn by the table.
Item {
    id: root

    property bool active: false // the player may take a tile from here, or throw one here, now

    width: 104
    height: 132

    ArtPicture {
        anchors.centerIn: parent
        width: 230
        height: 230
        visible: root.active
        art: "ui/light/glow-mint"
        opacity: 0.8
    }

    ArtPicture {
        anchors.fill: parent
        art: root.active ? "table/board/pile-place-active" : "table/board/pile-place"
    }
}
