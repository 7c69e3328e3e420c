import QtQuick
import Okey.Engine

// Pictures that drift out of a place and begin anew, each in its own way: the larger, the faster.
Item {
    id: root

    property var arts: ["ui/icons/chip"]
    property int count: 20
    property real distance: 500
    property real leastSize: 24
    property real mostSize: 64

    Repeater {
        model: root.count

        ArtPicture {
            id: part

            required property int index
            property real share: Math.random()
            readonly property real largeness: Math.random()
            readonly property real direction: Math.random() * 2 * Math.PI

            width: root.leastSize + largeness * (root.mostSize - root.leastSize)
            height: width
            x: Math.cos(direction) * root.distance * share + (root.width - width) / 2
            y: Math.sin(direction) * root.distance * share + (root.height - height) / 2
            art: root.arts[index % root.arts.length]
            opacity: 1 - share
            rotation: share * 360 * (largeness - 0.5)

            NumberAnimation on share {
                running: root.visible
                from: 0
                to: 1
                duration: 2400 - part.largeness * 1200
                loops: Animation.Infinite
            }
        }
    }
}
