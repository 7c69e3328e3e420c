import QtQuick
import Okey.Engine

// Where thrown tiles lie. The tiles themselves are the table's.
Item {
    id: root

    property bool active: false // one may take from here, or throw here now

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
