import QtQuick

// How the content of a popup springs open, and its buttons after it.
SequentialAnimation {
    id: root

    property Item content
    property Item leftButton: null
    property Item rightButton: null
    readonly property real least: 0.01 // at 0 Qt takes any place for one inside, and the buttons look hovered

    component Step: NumberAnimation {
        property: "scale"
        easing.type: Easing.OutQuad
    }

    running: true

    ScriptAction {
        script: {
            root.content.scale = root.least;
            if (root.leftButton)
                root.leftButton.scale = root.least;
            if (root.rightButton)
                root.rightButton.scale = root.least;
        }
    }
    Step { target: root.content; to: 1.1; duration: 220 }
    Step { target: root.content; to: 0.95; duration: 50 }
    Step { target: root.content; to: 1; duration: 30 }
    ParallelAnimation {
        SequentialAnimation {
            Step { target: root.leftButton; to: 1.1; duration: 110 }
            Step { target: root.leftButton; to: 1; duration: 50 }
        }
        SequentialAnimation {
            PauseAnimation { duration: 50 }
            Step { target: root.rightButton; to: 1.1; duration: 110 }
            Step { target: root.rightButton; to: 1; duration: 50 }
        }
    }
}
