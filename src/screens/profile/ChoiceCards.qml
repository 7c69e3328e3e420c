import QtQuick
import Okey.Engine

// Portraits to choose from, in as many rows as fit.
GridView {
    readonly property real cardWidth: cellWidth - 20
    readonly property real cardHeight: cellHeight - 20

    width: parent.width + 20
    flow: GridView.FlowTopToBottom
    cellWidth: 245
    cellHeight: height / Math.max(1, Math.round(height / 400))
    clip: true
    boundsBehavior: Flickable.StopAtBounds
}
