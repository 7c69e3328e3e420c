pragma ComponentBehavior: Bound

import QtQuick
import Okey.Debug
import Okey.Engine

// Dense, and at the left: balances, messages and the statistics of the express stay in sight.
ConsoleView {
    id: root

    readonly property bool hasList: pages.length > 0 && !aside

    anchors.fill: parent
    takesPresses: false
    onPageChanged: page.contentY = 0

    GamePanel {
        x: root.aside ? 160 : 16
        y: root.aside ? root.height - height - 8 : 140
        width: root.aside ? 1600 : 1240
        height: root.aside ? 172 : root.height - 156
        title: root.aside || root.title

        MouseArea { // what lies below is not pressed
            anchors.fill: parent
            z: -1
        }

        CloseButton {
            onClicked: root.closePressed()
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
            id: page

            x: root.hasList ? 340 : 24
            y: 76
            width: parent.width - x - 24
            height: parent.height - 96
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
    }
}
