import QtQuick
import Okey.Engine

PanelView {
    id: root

    anchors.fill: parent

    Veil {}

    PagedSheet {
        pages: rules("rules_fortune_teller", 2)
        onClosed: root.closePressed()
    }
}
