import QtQuick
import Okey.Engine
import Okey.Wheel

// One step of the track: done, next or locked.
WheelPlate {
    id: root

    required property int index
    required property string price
    required property string standing
    required property int multiplier
    required property SpinWheelView view

    art: view.scene.art("step-" + standing)

    Connections {
        target: root.view

        function onStepCompleted(step: int) {
            if (step === root.index)
                completion.restart();
        }
        function onStepUnlocked(step: int) {
            if (step === root.index)
                unlocking.restart();
        }
        function onStepGrown(step: int) {
            if (step === root.index)
                growth.restart();
        }
    }

    PlainText {
        x: 32
        width: 50
        height: root.height - 6
        text: root.index + 1 + "."
        color: root.standing === "locked" ? GamePalette.quietTextOnDark : GamePalette.textOnDark
        font.pixelSize: GamePalette.mediumButton
        font.weight: Font.Black
    }

    PlainText {
        x: 92
        width: 200
        height: root.height - 6
        text: root.price
        color: root.standing === "locked" && !root.multiplier ? GamePalette.quietTextOnDark : GamePalette.textOnDark
        fontSizeMode: Text.HorizontalFit
        minimumPixelSize: GamePalette.caption
        font.pixelSize: GamePalette.smallButton
    }

    ArtPicture {
        id: check

        x: 318
        y: (root.height - 56) / 2
        width: 64
        height: 51
        visible: root.standing === "done"
        art: "events/step-check"

        NumberAnimation {
            id: completion

            target: check
            property: "scale"
            from: 0
            to: 1
            duration: 250
            easing.type: Easing.OutBack
        }
    }

    Item {
        id: lock

        x: root.multiplier ? 262 : 322
        y: (root.height - 74) / 2
        width: 54
        height: 68
        visible: root.standing === "locked"

        ArtPicture {
            id: shackle

            width: 54
            height: 68
            art: "events/lock-shackle"
        }

        ArtPicture {
            anchors.fill: parent
            art: "events/lock-body"
        }

        SequentialAnimation {
            id: unlocking

            PauseAnimation { duration: 600 }
            ParallelAnimation {
                SequentialAnimation {
                    NumberAnimation { target: lock; property: "scale"; to: 1.75; duration: 250 }
                    PauseAnimation { duration: 50 }
                    NumberAnimation { target: lock; property: "scale"; to: 2.25; duration: 250 }
                }
                SequentialAnimation {
                    loops: 2

                    NumberAnimation { target: lock; property: "rotation"; to: 10; duration: 100 }
                    NumberAnimation { target: lock; property: "rotation"; to: -10; duration: 100 }
                }
                SequentialAnimation {
                    PauseAnimation { duration: 400 }
                    NumberAnimation { target: shackle; property: "y"; to: -14; duration: 150 }
                }
            }
            PropertyAction { target: lock; properties: "scale"; value: 1 }
            PropertyAction { target: lock; properties: "rotation"; value: 0 }
            PropertyAction { target: shackle; property: "y"; value: 0 }
        }
    }

    TimesBadge {
        id: badge

        x: 322
        y: (root.height - height) / 2 - 4
        width: Math.min(120, root.height + 14)
        visible: root.multiplier > 1 && root.standing !== "done"
        isPurple: ["earth", "air"].includes(root.view.scene.look)
        number: root.multiplier

        SequentialAnimation {
            id: growth

            NumberAnimation { target: badge; property: "scale"; to: 1.2; duration: 200; easing.type: Easing.OutBack }
            NumberAnimation { target: badge; property: "scale"; to: 1; duration: 200; easing.type: Easing.InBack }
        }
    }
}
