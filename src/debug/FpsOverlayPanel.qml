import QtQuick
import Okey.Debug
import Okey.Engine

FpsOverlayView {
    id: root

    anchors.fill: parent
    takesPresses: false

    Rectangle {
        x: 12
        y: 150
        width: 250
        height: lines.height + 16
        radius: 10
        color: GamePalette.popupVeil

        Column {
            id: lines

            x: 14
            y: 8

            PlainText {
                text: root.frameRate + " Fps"
                font.pixelSize: GamePalette.caption
            }

            PlainText {
                text: "Calibration: " + (root.isCalibrationOn ? "On" : "Off")
                font.pixelSize: GamePalette.caption
            }
        }

        ButtonView {
            anchors.fill: parent
            onClicked: root.switchCalibration()
        }
    }
}
