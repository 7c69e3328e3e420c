pragma ComponentBehavior: Bound

import QtQuick
import Okey.Engine

// Each tab is as wide as its title. If there are too many, the row scrolls by the finger, or by an arrow at its end.
StretchPicture {
    id: root

    required property var tabs
    required property int section
    property real mostWidth

    signal chosen(int section)

    function chosenTab(): Item {
        for (let i = 0; i < all.count; ++i) {
            if (all.itemAt(i)?.section === section)
                return all.itemAt(i);
        }
        return row;
    }

    // The next tab on that side that is not wholly in sight.
    function hiddenTab(isRight: bool): Item {
        for (let i = 0; i < all.count; ++i) {
            const tab = all.itemAt(isRight ? i : all.count - 1 - i);
            if (isRight ? tab.x + tab.width > line.contentX + next.x : tab.x < line.contentX + previous.width)
                return tab;
        }
        return row;
    }

    component Arrow: ButtonView {
        id: arrow

        property string symbol

        width: 72
        height: root.height

        StretchPicture {
            anchors.fill: parent
            art: "ui/controls/tab-bar-evening"
            margin: 32
        }

        SymbolIcon {
            anchors.centerIn: parent
            symbol: arrow.symbol
            size: 56
        }
    }

    onSectionChanged: line.moveToItem(chosenTab(), 250)

    width: Math.min(row.width + 12, mostWidth)
    height: 96
    art: "ui/controls/tab-bar-evening"
    margin: 32

    FocusFlickable {
        id: line

        anchors.fill: parent
        anchors.margins: 6
        contentWidth: row.width
        clip: contentWidth > width
        boundsBehavior: Flickable.StopAtBounds

        Row {
            id: row

            onPositioningComplete: line.focusOnItem(root.chosenTab()) // the chosen tab may stand at the far end

            Repeater {
                id: all

                model: root.tabs

                ButtonView {
                    id: tab

                    required property int section
                    required property string title
                    readonly property bool isChosen: root.section === section

                    width: Math.max(150, word.implicitWidth + 56)
                    height: 84
                    enabled: !isChosen
                    onClicked: root.chosen(section)

                    StretchPicture {
                        anchors.fill: parent
                        visible: tab.isChosen
                        art: "ui/controls/tab-active"
                        margin: 30
                    }

                    PlainText {
                        id: word

                        anchors.centerIn: parent
                        anchors.verticalCenterOffset: -3
                        text: tab.title
                        color: tab.isChosen ? GamePalette.buttonText.green : GamePalette.quietTextOnDark
                        font.weight: tab.isChosen ? Font.Black : Font.Bold
                    }
                }
            }
        }
    }

    Arrow {
        id: previous

        visible: line.contentX > 1
        symbol: Symbols.previous
        onClicked: line.moveToItem(root.hiddenTab(false), 250)
    }

    Arrow {
        id: next

        x: root.width - width
        visible: line.contentX + 1 < line.contentWidth - line.width
        symbol: Symbols.next
        onClicked: line.moveToItem(root.hiddenTab(true), 250)
    }
}
