import QtQuick

// How the content of a popup springs open, and its buttons after it.
SequentialAnimation {
    id: root

    property Item content
    property Item leftButton: null
    property Item rightButton: null
    readonly property real least: 0.01 // at 0 Qt takes every point for one inside, and the buttons look hovered

    component Step: NumberAnimation {
        property: "scale"
        easing.type: Easing.OutQuad
    }

    component Appear: PropertyAction { // until then they are invisible: shrunk, even the smallest button would be a dot
        property: "opacity"
        value: 1
    }

    running: true

    ScriptAction {
        script: {
            root.content.scale = root.least;
            for (const button of [root.leftButton, root.rightButton]) {
                if (!button)
                    continue;
                button.scale = root.least;
                button.opacity = 0;
            }
        }
    }
    Step { target: root.content; to: 1.1; duration: 220 }
    Step { target: root.content; to: 0.95; duration: 50 }
    Step { target: root.content; to: 1; duration: 30 }
    ParallelAnimation {
        SequentialAnimation {
            Appear { target: root.leftButton }
            Step { target: root.leftButton; to: 1.1; duration: 110 }
            Step { target: root.leftButton; to: 1; duration: 50 }
        }
        SequentialAnimation {
            PauseAnimation { duration: 50 }
            Appear { target: root.rightButton }
            Step { target: root.rightButton; to: 1.1; duration: 110 }
            Step { target: root.rightButton; to: 1; duration: 50 }
        }
    }
}
