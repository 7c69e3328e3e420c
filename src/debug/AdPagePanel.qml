pragma ComponentBehavior: Bound

import QtQuick
import Okey.Debug
import Okey.Engine

// Plain and white, so that nobody mistakes it for the game.
AdPageView {
    id: root

    readonly property bool isStrip: strip.width > 0

    anchors.fill: parent
    coversScreen: !isStrip
    takesPresses: !isStrip
    onChanged: {
        if (length > 0) { // a binding might start it before `length` is set
            runOut.duration = length;
            runOut.start();
        }
    }

    NumberAnimation {
        id: runOut

        target: rest
        property: "width"
        from: root.width
        to: 0
    }

    ButtonView {
        visible: root.isStrip
        x: root.strip.x
        y: root.strip.y
        width: root.strip.width
        height: root.strip.height
        onClicked: root.answered(0)

        Rectangle {
            anchors.fill: parent
            color: "#FFFFFF"
            border.color: "#5F6368"
        }

        PlainText {
            anchors.fill: parent
            anchors.margins: 4
            text: root.title
            color: "#202124"
            font.pixelSize: 24
            elide: Text.ElideRight
            horizontalAlignment: Text.AlignHCenter
            verticalAlignment: Text.AlignVCenter
        }
    }

    Item {
        anchors.fill: parent
        visible: !root.isStrip

        Rectangle {
            anchors.centerIn: parent
            width: 3000
            height: 3000
            color: "#FFFFFF"
        }

        PlainText {
            anchors.horizontalCenter: parent.horizontalCenter
            y: 60
            text: root.title
            color: "#5F6368"
            font.pixelSize: 44
        }

        Rectangle {
            id: rest

            y: parent.height - 24
            height: 12
            color: "#1A73E8"
        }

        Column {
            anchors.centerIn: parent
            spacing: 28

            Repeater {
                model: root.answers

                SheetButton {
                    required property int index
                    required property string modelData

                    width: 620
                    height: 100
                    text: modelData
                    onClicked: root.answered(index)
                }
            }
        }

        ButtonView {
            anchors.right: parent.right
            width: 120
            height: 120
            onClicked: root.closePressed()

            SymbolIcon {
                anchors.centerIn: parent
                symbol: Symbols.close
                color: "#5F6368"
                size: 52
            }
        }
    }
}
