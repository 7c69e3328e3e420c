pragma ComponentBehavior: Bound

import QtQuick
import Okey.Engine

// The advantages of a grade, in two columns.
Grid {
    id: root

    property var values: []
    property bool hasSupport: false
    property real rowHeight: 68
    readonly property var captions: [qsTrId("ui_vip_advantage_chips"), qsTrId("ui_vip_advantage_tickets"), qsTrId("ui_vip_advantage_bonus"), qsTrId("ui_vip_advantage_friends"), qsTrId("ui_vip_advantage_level"), qsTrId("ui_vip_advantage_support")]

    columns: 2
    columnSpacing: 24
    rowSpacing: 10

    Repeater {
        model: root.values

        PaperRow {
            id: advantage

            required property int index
            required property string modelData

            width: (root.width - root.columnSpacing) / 2
            height: root.rowHeight

            PlainText {
                x: 28
                width: value.x - 44
                height: parent.height
                text: root.captions[advantage.index]
                color: GamePalette.textOnPaper
                fontSizeMode: Text.HorizontalFit
            }

            PlainText {
                id: value

                x: parent.width - 28 - width
                height: parent.height
                text: advantage.modelData
                color: advantage.index === 5 && !root.hasSupport ? GamePalette.quietTextOnPaper : GamePalette.goodOnPaper
                font.pixelSize: GamePalette.amount
                font.weight: Font.Black
            }
        }
    }
}
