import QtQuick

// The time for what only decorates a screen. All of it moves in the same moment, some twenty times a second: Qt draws
// the whole window anew for whatever has changed, however small it is.
//
//     scale: 1 + 0.03 * beat.swing(1.4)
Item {
    id: root

    property real time: 0 // in seconds
    property bool isSmooth: false // moves in every frame, while larger things move anyway

    function swing(period: real): real { // from 0 to 1 and back
        return (1 - Math.cos(time / period * 2 * Math.PI)) / 2;
    }

    Timer {
        running: root.visible
        interval: root.isSmooth ? 16 : 55
        repeat: true
        onTriggered: root.time += interval / 1000
    }
}
