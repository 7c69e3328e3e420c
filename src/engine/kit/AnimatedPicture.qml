import QtQuick
import Okey.Engine

// Shows numbered pictures one after another, for as long as it is seen: "coin-turn-1" to "coin-turn-8" are eight steps
// of "coin-turn". Without steps it is a picture like any other.
ArtPicture {
    id: root

    property int steps: 0
    property int stepTime: 60 // in milliseconds
    property int step: 0

    source: Art.url(steps > 0 ? art + "-" + (step % steps + 1) : art)

    Timer {
        running: root.visible && root.steps > 0
        interval: root.stepTime
        repeat: true
        onTriggered: root.step += 1
    }
}
