import QtQuick
import Okey.Engine
import Okey.Table

// Loads the large pictures of a table beside the main thread. As long as this item exists, a table opens at once. Qt
// finds the loaded pictures again only if size and fill mode are exactly the same.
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
