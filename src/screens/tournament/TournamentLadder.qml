pragma ComponentBehavior: Bound

import QtQuick
import Okey.Engine

// The stages of a run side by side: passed, current and still to come. Medals stand over the last three. Stages that
// the cursor has passed are green.
Item {
    id: root

    property string type: "amateur" // of the room: "amateur" …
    property int stages: 12
    property real cursor: 1 // the player's stage, from 1; between two stages while it moves

    readonly property int current: Math.floor(cursor + 0.001)
    readonly property real step: Math.min(110, 1340 / stages)

    width: stages * step
    height: 206

    PlainText {
        x: 24
        y: 84
        visible: root.current > 2 || root.stages > 5
        text: qsTrId("ui_tournament_stages")
        color: GamePalette.quietTextOnDark
        opacity: root.cursor < 3 ? 0 : 1 // the cursor would stand on it

        Behavior on opacity {
            NumberAnimation { duration: 250 }
        }
    }

    Repeater {
        model: root.stages > 2 ? ["bronze", "silver", "gold"] : []

        ArtPicture {
            required property int index
            required property string modelData

            x: (root.stages - 3 + index + 0.5) * root.step - width / 2
            width: 100
            height: 129
            art: "events/tournament-medal-" + root.type + "-" + modelData
        }
    }

    BreathingPicture {
        x: (root.cursor - 0.5) * root.step - width / 2
        y: 78
        width: 220
        height: 176
        art: "events/tournament-cursor-glow"
    }

    Repeater {
        model: root.stages

        ArtPicture {
            id: stage

            required property int index
            readonly property string place: index === 0 ? "first" : index === root.stages - 1 ? "last" : "middle"
            readonly property string time: index + 1 < root.current ? "done" : index + 1 === root.current ? "now" : "next"

            x: index * root.step
            y: 130
            width: root.step
            height: 76
            art: "events/tournament-step-" + place + "-" + time

            PlainText {
                id: number

                anchors.centerIn: parent
                anchors.verticalCenterOffset: -3
                text: stage.index + 1
                color: stage.time === "now" ? GamePalette.buttonText.gold : GamePalette.textOnDark
                font.pixelSize: GamePalette.mediumButton
                font.weight: Font.Black
            }

            NumberAnimation {
                id: turning

                target: number
                property: "scale"
                from: 0
                to: 1
                duration: 250
            }

            onTimeChanged: {
                if (time === "done")
                    turning.restart();
            }
        }
    }

    ArtPicture {
        x: (root.cursor - 0.5) * root.step - width / 2
        y: 108
        width: 140
        height: 140
        art: "events/tournament-cursor"
    }
}
