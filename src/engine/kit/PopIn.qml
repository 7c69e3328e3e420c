import QtQuick

// How the content of a popup springs open, and its buttons after it.
SequentialAnimation {
    id: root

    property Item content
    property Item leftButton: null
    property Item rightButton: null

    component Step: NumberAnimation {
        property: "scale"
        easing.type: Easing.OutQuad
    }

    running: true

    ScriptAction {
        script: {
            root.content.scale = 0;
            if (root.leftButton)
                root.leftButton.scale = 0;
            if (root.rightButton)
                root.rightButton.scale = 0;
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
