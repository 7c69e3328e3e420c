import QtQuick
import Okey.Engine

// The curtain of the train: two halves meet in the middle, as in a saloon car.
TransitionView {
    id: root

    anchors.fill: parent
    kind: "doors"

    Item {
        anchors.centerIn: parent
        width: 1960
        height: 1080
        // also beside the canvas
        scale: Math.max(root.height / 1080, 1.35, 0.56 * Window.width / Math.max(1, Window.height))

        ArtPicture {
            x: (root.coverage - 1) * 1000
            width: 1000
            height: 1080
            visible: root.coverage > 0
            art: "events/express-curtain-left"
        }

        ArtPicture {
            x: 960 + (1 - root.coverage) * 1000
            width: 1000
            height: 1080
            visible: root.coverage > 0
            art: "events/express-curtain-right"
        }
    }
}
