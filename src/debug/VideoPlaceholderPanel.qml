import QtQuick
import Okey.Engine

PanelView {
    id: root

    anchors.fill: parent
    coversScreen: true

    Rectangle {
        anchors.centerIn: parent
        width: 3000
        height: 3000
        color: GamePalette.night
    }

    SymbolIcon {
        anchors.centerIn: parent
        symbol: Symbols.play
        size: 320
        color: GamePalette.gold
    }
}
