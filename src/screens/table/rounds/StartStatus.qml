import QtQuick
import Okey.Engine

// What the start of a game waits for, with the countdown.
Row {
    id: root

    required property string seconds
    required property string status

    spacing: 14

    PlainText {
        height: 64
        visible: root.seconds
        text: root.seconds
        color: "#1F8A5B"
        font.pixelSize: GamePalette.heroButton
        font.weight: Font.Black
    }

    PlainText {
        height: 64
        text: root.status
        color: GamePalette.textOnPaper
        font.pixelSize: GamePalette.message
    }
}
