import QtQuick
import Okey.Engine
import Okey.Table

// The large pictures of a table, read beside the main thread. As long as this lives, a table opens at once. They are found
// again only by the very size and fill mode.
Item {
    id: root

    property int mode: TableArt.Classic
    readonly property string rack: TableArt.rack(mode)

    visible: false

    Repeater {
        model: [
            {
                art: TableArt.felt(root.mode),
                size: Qt.size(2600, Math.max(1080, root.parent?.height ?? 0)),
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
