import QtQuick
import Okey.Engine

// Tells when nobody has touched the screen for a while, and again after each further while. Only while it is visible.
OutsidePress {
    id: root

    property int threshold: 5000

    signal idle

    function restartCountdown() {
        countdown.restart();
    }

    takesBackKey: false
    onPressedOutside: restartCountdown()

    Timer {
        id: countdown

        interval: root.threshold
        repeat: true
        running: root.visible && Qt.application.state !== Qt.ApplicationSuspended // but behind another window, too
        onTriggered: Qt.callLater(root.idle)
    }
}
