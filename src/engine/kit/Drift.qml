import QtQuick
import Okey.Engine

// Pictures that drift through this area without end, snow or petals: the larger, the faster. Each goes `distance` far
// and begins anew; at the start they are already spread. They move with `time`, which comes from a `Beat`.
Item {
    id: root

    required property real time // in seconds
    property var arts: ["ui/light/sparkle"]
    property int count: 40
    property real distance: 400
    property point leastSpeed: Qt.point(0, 40) // of the smallest picture, in pixels a second
    property point mostSpeed: Qt.point(0, 90)
    property real leastSize: 16
    property real mostSize: 40
    property real leastSpin: -40 // in degrees a second
    property real mostSpin: 40
    property real mostRotation: 360 // at the start

    function between(least: real, most: real, share: real): real {
        return least + (most - least) * share;
    }

    Repeater {
        model: root.count

        ArtPicture {
            id: part

            required property int index
            property real startX
            property real startY
            property real startRotation
            property real spin
            property real largeness
            property real start
            readonly property real age: root.time - start
            readonly property real speedX: root.between(root.leastSpeed.x, root.mostSpeed.x, largeness)
            readonly property real speedY: root.between(root.leastSpeed.y, root.mostSpeed.y, largeness)

            readonly property real length: root.distance / Math.max(1, Math.hypot(speedX, speedY))

            function begin(behind: real) {
                startX = Math.random() * root.width;
                startY = Math.random() * root.height;
                startRotation = Math.random() * root.mostRotation;
                spin = root.between(root.leastSpin, root.mostSpin, Math.random());
                largeness = Math.random();
                start = root.time + behind * length;
            }

            width: root.between(root.leastSize, root.mostSize, largeness)
            height: width
            x: startX + speedX * age - width / 2
            y: startY + speedY * age - height / 2
            rotation: startRotation + spin * age
            art: root.arts[index % root.arts.length]
            Component.onCompleted: begin(Math.random())

            Connections {
                target: root

                function onTimeChanged() {
                    if (part.age > part.length)
                        part.begin(0);
                }
            }
        }
    }
}
