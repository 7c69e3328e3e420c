import QtQuick
import Okey.Engine

// The words of somebody at the table. The tail points to the speaker's seat.
Item {
    id: root

    property string text
    property string side: "left" // where the tail is: left, right, top-left or top-right
    readonly property bool hangs: side.startsWith("top")

    width: Math.max(136, words.width + 64) // a narrower paper has no room for its tail
    height: words.height + 88

    PlainText { // measures the text: one that may wrap does not know the width of its lines
        id: unwrapped

        visible: false
        text: root.text
    }

    BubblePaper {
        side: root.side
    }

    PlainText {
        id: words

        x: (root.width - width) / 2
        y: (root.height - 34 - height) / 2 + (root.hangs ? 28 : 0)
        width: Math.min(280, Math.ceil(unwrapped.implicitWidth))
        text: root.text
        color: GamePalette.textOnPaper
        lineHeight: 1.1
        wrapMode: Text.Wrap
    }
}
