import QtQuick
import Okey.Engine
import Okey.Table

// Loads the large pictures of a table beside the main thread. As long as this item exists, a table opens at once. Qt
// finds the loaded pictures again only if size and fill mode are exactly the same.
Item {
    id: root

    property int mode: TableArt.Classic
    readonly property string rack: TableArt.rack(mode)

    height: parent?.height ?? 0
    visible: false

    ScenePicture {
        asynchronous: true
        art: TableArt.felt(root.mode)
    }

    Repeater {
        model: [
            { art: "table/board/board", size: Qt.size(1640, 762) },
            { art: root.rack, size: Qt.size(1448, 276) },
            { art: root.rack.replace("/rack-", "/lips-"), size: Qt.size(1448, 276) }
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
