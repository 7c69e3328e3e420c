import QtQuick
import Okey.Engine

// Shows pictures one after another, for as long as it is seen.
ArtPicture {
    id: root

    property var arts: []
    property int stepTime: 100 // in milliseconds
    property int step: 0

    art: arts.length ? arts[step % arts.length] : ""

    Timer {
        running: root.visible && root.arts.length > 1
        interval: root.stepTime
        repeat: true
        onTriggered: root.step += 1
    }
}
