import QtQuick
import Okey.Engine

// A button for the sheets of simulated platforms, which must not look like the game.
ButtonView {
    id: root

    property string text
    property color paper: "#E8EAED"
    property color ink: "#202124"

    Rectangle {
        anchors.fill: parent
        color: root.paper
    }

    PlainText {
        anchors.centerIn: parent
        text: root.text
        color: root.ink
        font.pixelSize: 32
    }
}
