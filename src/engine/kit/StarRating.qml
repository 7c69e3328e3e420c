import QtQuick
import Okey.Engine

// Stars to touch or to stroke over.
Item {
    id: root

    property int rating: 0
    property int most: 5

    function rateAt(x: real) {
        rating = Math.ceil(Math.min(Math.max(x / width, 0), 1) * most);
    }

    implicitWidth: most * 112
    implicitHeight: 112

    Row {
        Repeater {
            model: root.most

            ArtPicture {
                required property int index

                width: root.width / root.most
                height: root.height
                art: index < root.rating ? "social/stars/result-star-full" : "social/stars/result-star-empty"
            }
        }
    }

    MouseArea {
        anchors.fill: parent
        preventStealing: true
        onPressed: mouse => root.rateAt(mouse.x)
        onPositionChanged: mouse => root.rateAt(mouse.x)
    }
}
