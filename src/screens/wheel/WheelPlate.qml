import QtQuick
import Okey.Engine

// A plate in the wheel's own material.
Item {
    id: root

    property string art

    BorderImage {
        width: root.width
        height: 112 // the size of its picture
        source: root.art ? Art.url(root.art) : ""
        border {
            left: 60
            right: 60
            top: 50
            bottom: 50
        }
        transform: Scale {
            yScale: root.height / 112
        }
    }
}
