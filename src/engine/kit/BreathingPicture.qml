import QtQuick
import Okey.Engine

// A glow that comes and goes for as long as it is seen.
ArtPicture {
    id: root

    property real least: 0.6
    property int duration: 1200 // of one rise or one fall

    SequentialAnimation on opacity {
        running: root.visible
        loops: Animation.Infinite

        NumberAnimation { from: root.least; to: 1; duration: root.duration }
        NumberAnimation { from: 1; to: root.least; duration: root.duration }
    }
}
