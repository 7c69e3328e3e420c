pragma ComponentBehavior: Bound

import QtQuick
import Okey.Debug
import Okey.Engine

// Small and on the left, so that balances, messages and the train's statistics stay in sight.
ConsoleView {
    id: root

    readonly property bool hasTools: tools.length > 0
    readonly property bool hasList: pages.length > 0 && !aside

    anchors.fill: parent
    takesPresses: false
    onPageChanged: {
        sheet.contentY = 0;
        list.positionViewAtIndex(page, ListView.Contain);
    }

    GamePanel {
        x: root.aside ? 160 : 16
        y: root.aside ? root.height - height - 8 : 140
        width: root.aside ? 1600 : 1240
        height: root.aside ? 184 : root.height - (root.hasTools ? 270 : 156) // a banner may lie at the lower edge
        title: root.hasTools ? "" : root.aside || root.title

        MouseArea { // keeps presses from what lies below
            anchors.fill: parent
            z: -1
        }

        CloseButton {
            onClicked: root.closePressed()
        }

        RoundButton {
            x: 16
            y: 12
            width: 88
            height: 88
            visible: root.hasTools
            symbol: Symbols.back
            onClicked: root.backPressed()
        }

        TitleText {
            x: 124
            y: 12
            width: toolRow.x - x - 16
            height: 88
            visible: root.hasTools
            text: root.title
            elide: Text.ElideLeft
        }

        Row {
            id: toolRow

            x: parent.width - width - 76
            y: 12
            spacing: 12

            Repeater {
                model: root.tools

                GameButton {
                    required property int index
                    required property string modelData

                    height: 88
                    kind: "plum"
                    text: modelData
                    onClicked: root.toolPressed(index)
                }
            }
        }

        ScrollList {
            id: list

            x: 20
            y: 76
            width: root.hasList ? 300 : 0
            height: parent.height - 96
            dark: true
            model: root.pages

            delegate: ButtonView {
                id: entry

                required property int index
                required property string modelData
                readonly property bool isChosen: root.page === index

                width: 280
                height: 88
                onClicked: root.pageWanted(index)

                Rectangle {
                    anchors.fill: parent
                    anchors.margins: 4
                    visible: entry.isChosen || entry.isDown
                    radius: 20
                    color: GamePalette.hoverShade
                }

                PlainText {
                    x: 20
                    width: parent.width - 28
                    height: parent.height
                    text: entry.modelData
                    color: entry.isChosen ? GamePalette.gold : GamePalette.textOnDark
                    elide: Text.ElideRight
                    font.pixelSize: GamePalette.row
                }
            }
        }

        Flickable {
            id: sheet

            x: root.hasList ? 340 : 24
            y: root.hasTools ? 116 : 76
            width: parent.width - x - 24
            height: parent.height - y - (root.hasTools ? 92 : 20)
            clip: true
            boundsBehavior: Flickable.StopAtBounds
            interactive: contentHeight > height
            contentHeight: controls.height + 16

            Flow {
                id: controls

                width: parent.width
                spacing: 12

                Repeater {
                    model: root.rows

                    ConsoleRow {
                        required property int index

                        readonly property int neighbours: root.aside ? 5 : share

                        width: Math.floor((controls.width - 12 * (neighbours - 1)) / neighbours)
                        onChosen: value => root.set(index, value)
                    }
                }
            }
        }

        PlainText {
            x: 24
            y: parent.height - 84
            width: parent.width - 48
            height: 72
            text: root.toast
            color: GamePalette.gold
            wrapMode: Text.Wrap
            font.pixelSize: GamePalette.caption + 2
        }

        PaperSheet {
            x: 120
            y: 160
            width: parent.width - 240
            height: 400
            visible: root.dialog

            MouseArea {
                anchors.fill: parent
            }

            PlainText {
                x: 40
                y: 40
                width: parent.width - 80
                height: 200
                text: root.dialog
                color: GamePalette.textOnPaper
                wrapMode: Text.Wrap
                horizontalAlignment: Text.AlignHCenter
            }

            GameButton {
                anchors.horizontalCenter: parent.horizontalCenter
                y: 270
                width: 240
                height: 88
                visible: root.canCloseDialog
                text: "OK"
                onClicked: root.dialogClosed()
            }
        }
    }
}
