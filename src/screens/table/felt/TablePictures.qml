import QtQuick
import Okey.Engine

// The large pictures of a table, read beside the main thread. As long as this lives, a table opens at once.
Item {
    id: root

    visible: false

    Repeater {
        model: [
            { art: "ui/scenes/felt-green", size: Qt.size(2600, root.parent?.height ?? 1080) },
            { art: "table/board/board", size: Qt.size(1640, 762) },
            { art: "table/racks/rack-classic", size: Qt.size(1448, 276) },
            { art: "table/racks/lips-classic", size: Qt.size(1448, 276) }
        ]

        ArtPicture {
            required property var modelData

            width: modelData.size.width
            height: modelData.size.height
            asynchronous: true
            art: modelData.art
        }
    }
}
