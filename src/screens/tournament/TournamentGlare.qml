import QtQuick
import Okey.Engine

// Light that runs over a medal now and then.
ArtPicture {
    id: root

    property bool running: visible

    width: 56
    height: 56
    scale: 0
    art: "ui/light/sparkle"

    SequentialAnimation {
        running: root.running
        loops: Animation.Infinite

        PauseAnimation { duration: 3000 }
        ParallelAnimation {
            NumberAnimation { target: root; property: "rotation"; from: 0; to: 240; duration: 2000 }
            SequentialAnimation {
                NumberAnimation { target: root; property: "scale"; from: 0; to: 1.5; duration: 1000 }
                NumberAnimation { target: root; property: "scale"; to: 0; duration: 1000 }
            }
        }
    }
}
