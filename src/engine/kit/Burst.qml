import QtQuick
import Okey.Engine

// Pictures that fly apart from one place, each in its own way: the larger, the faster. They go on as long as it `emits`;
// `play()` is one explosion.
Item {
    id: root

    property var arts: ["ui/icons/chip"]
    property int count: 20
    property real distance: 500
    property int duration: 2400 // for which the smallest picture flies
    property real leastSize: 24
    property real mostSize: 64
    property bool emits: true // when false, what is under way still ends

    function play() {
        emits = true;
        emits = false;
    }

    Repeater {
        model: root.count

        ArtPicture {
            id: part

            required property int index
            property real share: 1
            readonly property bool mayStart: root.emits && root.visible
            readonly property real largeness: Math.random()
            readonly property real direction: Math.random() * 2 * Math.PI

            width: root.leastSize + largeness * (root.mostSize - root.leastSize)
            height: width
            x: Math.cos(direction) * root.distance * share + (root.width - width) / 2
            y: Math.sin(direction) * root.distance * share + (root.height - height) / 2
            art: root.arts[index % root.arts.length]
            opacity: 1 - share
            rotation: share * 360 * (largeness - 0.5)
            onMayStartChanged: {
                if (mayStart)
                    flight.start();
            }
            Component.onCompleted: {
                if (mayStart)
                    flight.start();
            }

            NumberAnimation {
                id: flight

                target: part
                property: "share"
                from: 0
                to: 1
                duration: root.duration * (1 - part.largeness / 2)
                onFinished: {
                    if (part.mayStart)
                        start();
                }
            }
        }
    }
}
