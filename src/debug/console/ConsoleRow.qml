import QtQuick
import Okey.Engine

// A value with its name, or a button.
Item {
    id: root

    required property string name
    required property string control
    required property string value
    required property var choices
    required property int share
    required property bool isEnabled

    signal chosen(string value)

    height: Math.max(88, part.item?.implicitHeight ?? 0)
    z: part.item?.isOpen ? 1 : 0 // an open list covers the rows below

    PlainText {
        visible: root.control !== "button"
        width: root.width / 2 - 12
        height: parent.height
        text: root.name
        elide: Text.ElideRight
        font.pixelSize: GamePalette.caption + 2
    }

    Loader {
        id: part

        x: root.control === "button" ? 0 : root.width / 2
        width: root.width - x
        sourceComponent: ({
                button: button,
                value: reading,
                switch: onOff,
                choice: choice,
                picture: picture
            })[root.control] ?? entry
    }

    Component {
        id: button

        GameButton {
            height: 88
            kind: "plum"
            enabled: root.isEnabled
            onClicked: {
                forceActiveFocus(); // ends typing in a field, which reports its value only then
                root.chosen("");
            }

            PlainText {
                anchors.centerIn: parent
                anchors.verticalCenterOffset: -4
                width: Math.min(implicitWidth, parent.width - 32)
                text: root.name.replace(/([a-z])([A-Z])/g, "$1\u200B$2") // a long name may be broken between its words
                color: GamePalette.buttonText[root.isEnabled ? "plum" : "disabled"]
                wrapMode: Text.Wrap
                maximumLineCount: 2
                horizontalAlignment: Text.AlignHCenter
                font.pixelSize: GamePalette.caption
            }
        }
    }

    Component {
        id: reading

        PlainText {
            height: Math.max(88, implicitHeight)
            text: root.value
            color: GamePalette.gold
            wrapMode: Text.Wrap
            font.pixelSize: GamePalette.caption + 2
        }
    }

    Component {
        id: onOff

        Item {
            implicitHeight: 88

            GameSwitch {
                anchors.verticalCenter: parent.verticalCenter
                checked: root.value
                onToggled: checked => root.chosen(checked ? "1" : "")
            }
        }
    }

    Component {
        id: choice

        DropDown {
            choices: root.choices
            selection: [root.choices.indexOf(root.value)]
            onChosen: index => root.chosen(root.choices[index])
        }
    }

    Component {
        id: picture

        Item {
            implicitHeight: 240

            Image {
                anchors.fill: parent
                source: root.value
                fillMode: Image.PreserveAspectFit
            }
        }
    }

    Component {
        id: entry

        TextEntry {
            digitsOnly: root.control === "digits"
            text: root.value
            onEditingFinished: {
                root.chosen(text);
                text = Qt.binding(() => root.value); // shows the real value again, in case the new one was refused
            }
        }
    }
}
