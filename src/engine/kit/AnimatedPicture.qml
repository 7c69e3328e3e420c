import QtQuick
import Okey.Engine

// Shows pictures one after another, for as long as it is seen. Each time it begins with the first.
ArtPicture {
    id: root

    property var arts: []
    property int stepTime: 100 // in milliseconds
    property int step: 0

    art: arts.length ? arts[step % arts.length] : ""
    onArtsChanged: step = 0
    onVisibleChanged: step = 0

    Timer {
        running: root.visible && root.arts.length > 1
        interval: root.stepTime
        repeat: true
        onTriggered: root.step += 1
    }
}
