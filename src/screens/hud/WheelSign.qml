import QtQuick
import Okey.Engine

// The small wheel in the menu, with the time until the event begins or ends. Before it begins, it cannot be pressed.
ButtonView {
    id: root

    property string look
    property string text
    property bool isOpen: true

    signal turned

    width: 232
    height: 122
    enabled: isOpen

    ArtPicture {
        x: 70
        y: 0
        width: 92
        height: 92
        art: root.look ? "events/wheel-" + root.look + "-glow" : ""
        scale: 1.3
        opacity: 0.7
    }

    Item {
        x: 72
        y: root.isDown ? 4 : 0
        width: 88
        height: 88

        ArtPicture {
            id: disc

            anchors.centerIn: parent
            width: 72
            height: 72
            art: root.look ? "events/wheel-" + root.look + "-disc-8" : ""

            SequentialAnimation {
                running: root.visible && root.isOpen
                loops: Animation.Infinite

                PauseAnimation { duration: 30000 }
                ScriptAction { script: Qt.callLater(root.turned) }
                NumberAnimation { target: disc; property: "rotation"; from: 0; to: 720; duration: 1400; easing.type: Easing.OutCubic }
            }
        }

        ArtPicture {
            anchors.fill: parent
            art: root.look ? "events/wheel-" + root.look + "-ring" : ""
        }

        ArtPicture {
            x: 32
            y: 32
            width: 24
            height: 24
            art: root.look ? "events/wheel-" + root.look + "-hub" : ""
        }
    }

    StretchPicture {
        x: 6
        y: 84
        width: 220
        height: 38
        art: "ui/panels/pill-night"

        PlainText {
            x: 10
            width: 200
            height: 38
            text: root.text
            fontSizeMode: Text.HorizontalFit
            horizontalAlignment: Text.AlignHCenter
            font.pixelSize: GamePalette.caption
        }
    }
}
