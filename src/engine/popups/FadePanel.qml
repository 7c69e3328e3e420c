import QtQuick
import Okey.Engine

TransitionView {
    id: root

    anchors.fill: parent

    Rectangle {
        anchors.centerIn: parent
        width: 3000
        height: 3000
        color: GamePalette.night
        opacity: root.coverage
    }
}
