pragma ComponentBehavior: Bound

import QtQuick
import Okey.Engine
import Okey.Vip

// One row for each grade; the player's own is highlighted.
VipFaqView {
    id: root

    anchors.fill: parent
    coversScreen: true

    EveningScreen {
        title: qsTrId("ui_vip_title")
        onBack: root.closePressed()
    }

    ScrollList {
        id: list

        x: 120
        y: 156
        width: parent.width - 240
        height: parent.height - 180
        dark: true
        model: root.grades
        spacing: 20

        delegate: PaperRow {
            id: grade

            required property int number
            required property string title
            required property string status
            required property var advantages
            required property bool hasSupport
            required property bool isOwn

            width: list.width - 32
            height: 268
            marked: isOwn

            ArtPicture {
                x: 24
                y: 16
                width: 112
                height: 112
                art: "social/vip/vip-" + Math.min(grade.number, 7)
            }

            TitleText {
                x: 24
                y: 132
                width: 400
                text: grade.title
                color: GamePalette.textOnPaper
                fontSizeMode: Text.HorizontalFit
                font.pixelSize: GamePalette.panelTitle
            }

            PlainText {
                x: 24
                y: 214
                width: 400
                text: grade.status
                color: GamePalette.quietTextOnPaper
            }

            VipAdvantages {
                x: 440
                y: 22
                width: parent.width - x - 28
                rowHeight: 68
                values: grade.advantages
                hasSupport: grade.hasSupport
            }
        }
    }

    RoundButton {
        x: root.width - 24 - width
        y: root.height - 24 - height
        visible: list.isLonger && !list.atYEnd
        symbol: Symbols.expand
        onClicked: toEnd.restart()
    }

    NumberAnimation {
        id: toEnd

        target: list
        property: "contentY"
        to: list.originY + list.contentHeight - list.height
        duration: 1000
        easing.type: Easing.OutQuad
    }
}
