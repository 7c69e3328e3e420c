import QtQuick
import Okey.Engine

// The large pictures of a table, read beside the main thread. As long as this lives, a table opens at once. They are found
// again only by the very size and fill mode.
Item {
    id: root

    visible: false

    Repeater {
        model: [
            {
                art: "ui/scenes/felt-green",
                size: Qt.size(2600, root.parent?.height ?? 1080),
                fillMode: Image.PreserveAspectCrop
            },
            { art: "table/board/board", size: Qt.size(1640, 762) },
            { art: "table/racks/rack-classic", size: Qt.size(1448, 276) },
            { art: "table/racks/lips-classic", size: Qt.size(1448, 276) }
        ]

        ArtPicture {
            required property var modelData

            width: modelData.size.width
            height: modelData.size.height
            fillMode: modelData.fillMode ?? Image.Stretch
            asynchronous: true
            art: modelData.art
        }
    }
}
