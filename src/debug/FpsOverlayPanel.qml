import QtQuick
import Okey.Debug
import Okey.Engine

// At the left edge, where no screen has texts or buttons.
FpsOverlayView {
    id: root

    anchors.fill: parent
    takesPresses: false

    Rectangle {
        x: 4
        y: 140
        width: 134
        height: lines.height + 12
        radius: 8
        color: GamePalette.popupVeil

        Column {
            id: lines

            x: 6
            y: 6

            PlainText {
                text: root.frameRate + " Fps"
                font.pixelSize: GamePalette.caption
            }

            PlainText {
                text: "Calibration: " + (root.isCalibrationOn ? "On" : "Off")
                font.pixelSize: 17
            }
        }

        ButtonView {
            anchors.fill: parent
            onClicked: root.calibrationPressed()
        }
    }
}
