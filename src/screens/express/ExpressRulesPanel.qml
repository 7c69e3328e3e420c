import QtQuick
import Okey.Engine

PanelView {
    id: root

    anchors.fill: parent

    Veil {}

    PagedSheet {
        pages: rules("rules_express", 1)
        onClosed: root.closePressed()
    }
}
