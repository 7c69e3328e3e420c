import QtQuick
import Okey.Engine

// The star that turns while somebody waits.
ArtPicture {
    id: root

    art: "ui/seals/spinner"

    Timer {
        running: root.visible
        interval: 100
        repeat: true
        onTriggered: root.rotation = (root.rotation + 45) % 360
    }
}
