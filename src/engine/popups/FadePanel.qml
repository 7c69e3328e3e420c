import QtQuick
import Okey.Engine

TransitionView {
    id: root

    anchors.fill: parent

    Veil {
        color: GamePalette.night
        opacity: root.coverage
    }
}
