import QtQuick
import Okey.Engine

// What somebody at the table says. The tail points to his seat.
Item {
    id: root

    property string text
    property string side: "left" // where the tail is: left, right, top-left or top-right
    readonly property bool hangs: side.startsWith("top")

    width: Math.min(400, Math.ceil(unwrapped.implicitWidth) + 64)
    height: words.height + 88

    PlainText { // one that may wrap does not know how wide its own lines are
        id: unwrapped

        visible: false
        text: root.text
    }

    BorderImage {
        width: root.width * 2
        height: root.height * 2
        scale: 0.5
        transformOrigin: Item.TopLeft
        source: Art.url("table/signs/speech-bubble-" + root.side)
        border {
            left: root.side.endsWith("right") ? 80 : 176
            right: root.side.endsWith("right") ? 176 : 80
            top: root.hangs ? 144 : 72
            bottom: root.hangs ? 72 : 144
        }
    }

    PlainText {
        id: words

        x: 32
        y: (root.height - 34 - height) / 2 + (root.hangs ? 28 : 0)
        width: root.width - 64
        text: root.text
        color: GamePalette.textOnPaper
        lineHeight: 1.1
        wrapMode: Text.Wrap
    }
}
