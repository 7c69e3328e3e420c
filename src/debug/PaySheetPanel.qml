pragma ComponentBehavior: Bound

import QtQuick
import Okey.Debug
import Okey.Engine

// Plain and white, unlike any sheet of the game.
PaySheetView {
    id: root

    anchors.fill: parent

    Rectangle {
        anchors.centerIn: parent
        width: 3000
        height: 3000
        color: "#80000000"
    }

    Rectangle {
        anchors.bottom: parent.bottom
        anchors.horizontalCenter: parent.horizontalCenter
        width: 1100
        height: 420
        color: "#FFFFFF"

        Column {
            x: 60
            y: 40
            spacing: 12

            PlainText {
                text: "Test store"
                color: "#5F6368"
                font.pixelSize: 28
            }

            PlainText {
                text: root.product
                color: "#202124"
                font.pixelSize: 40
            }

            PlainText {
                text: root.price
                color: "#202124"
                font.pixelSize: 48
            }
        }

        ButtonView {
            anchors.right: parent.right
            width: 100
            height: 100
            onClicked: root.closePressed()

            SymbolIcon {
                anchors.centerIn: parent
                symbol: Symbols.close
                color: "#5F6368"
                size: 44
            }
        }

        Row {
            x: 60
            y: 280
            spacing: 24

            Repeater {
                model: ["Pay", "Pay in cash", "Decline the card"]

                SheetButton {
                    required property int index
                    required property string modelData

                    width: 310
                    height: 92
                    text: modelData
                    paper: index === 0 ? "#01875F" : "#E8EAED"
                    ink: index === 0 ? "#FFFFFF" : "#202124"
                    onClicked: root.answer(index)
                }
            }
        }
    }
}
