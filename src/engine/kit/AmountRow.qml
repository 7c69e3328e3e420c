import QtQuick
import Okey.Engine

// An amount behind the picture of what it counts, both as high as `size`.
Row {
    id: root

    property real size: 36
    property string art: "ui/icons/chip"
    property alias text: amount.text
    property alias color: amount.color
    property alias fontSize: amount.font.pixelSize

    spacing: 8

    ArtPicture {
        width: root.size
        height: root.size
        art: root.art
    }

    PlainText {
        id: amount

        height: root.size
        font.weight: Font.Black
    }
}
