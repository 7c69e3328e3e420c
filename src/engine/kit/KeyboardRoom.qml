import QtQuick

// The part of a panel that a phone's keyboard leaves free. A text field and its button belong within `freeHeight`:
//
//     KeyboardRoom { id: room }
//     PaperSheet { y: room.isNarrow ? 24 : 190; height: Math.min(700, room.freeHeight - y) }
Item {
    id: root

    property rect keyboard: Qt.inputMethod.visible ? Qt.inputMethod.keyboardRectangle : Qt.rect(0, 0, 0, 0)
    readonly property bool isNarrow: keyboard.height > 0
    // Android tells the keyboard's place in pixels of the screen.
    readonly property real pixels: Qt.platform.os === "android" ? Screen.devicePixelRatio : 1
    readonly property real freeHeight: isNarrow ? Math.min(height, mapFromItem(null, 0, keyboard.y / pixels).y) : height

    anchors.fill: parent
}
