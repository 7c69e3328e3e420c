import QtQuick
import Okey.Engine

// The large pictures of a table, read beside the main thread. As long as this lives, a table opens at once. They are found
// again only by the very size and fill mode.
Item {
    id: root

    property string felt: "ui/scenes/felt-green"
    property string rack: "table/racks/rack-classic"

    visible: false

    Repeater {
        model: !root.felt ? [] : [
            {
                art: root.felt,
                size: Qt.size(2600, root.parent?.height ?? 1080),
                fillMode: Image.PreserveAspectCrop
            },
            { art: "table/board/board", size: Qt.size(1640, 762) },
            { art: root.rack, size: Qt.size(1448, 276) },
            { art: root.rack.replace("/rack-", "/lips-"), size: Qt.size(1448, 276) }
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
