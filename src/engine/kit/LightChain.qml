import QtQuick

// Lights in a row: every second one shines, then the others.
Row {
    id: root

    property int count: 8
    property color color: "#FFC85A"
    property bool isEvenLit: true

    spacing: 24

    Repeater {
        model: root.count

        Rectangle {
            required property int index

            width: 16
            height: 16
            radius: 8
            color: root.color
            opacity: root.isEvenLit === (index % 2 === 0) ? 1 : 0.15
        }
    }

    Timer {
        running: root.visible
        interval: 1000
        repeat: true
        onTriggered: root.isEvenLit = !root.isEvenLit
    }
}
