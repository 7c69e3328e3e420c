import QtQuick
import Okey.Engine

// Darkens what lies behind a popup, also beside the canvas.
Rectangle {
    anchors.centerIn: parent
    width: 6000
    height: 3000
    color: GamePalette.popupVeil
}
