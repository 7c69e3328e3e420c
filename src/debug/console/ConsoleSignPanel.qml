import QtQuick
import Okey.Engine

PanelView {
    id: root

    anchors.fill: parent
    takesPresses: false

    ButtonView {
        y: 220
        width: 56
        height: 88
        onClicked: root.closePressed()

        Rectangle {
            y: 20
            width: 48
            height: 48
            radius: 8
            color: GamePalette.popupVeil

            SymbolIcon {
                anchors.centerIn: parent
                symbol: Symbols.settings
                size: 36
            }
        }
    }
}
