pragma ComponentBehavior: Bound

import QtQuick
import Okey.Engine

// The track of 25 steps. It shows the player's step and moves on with the player.
ArtPicture {
    id: root

    property int step: 1
    property var multipliers: [] // for each step

    readonly property int count: 25

    width: 1480
    height: 152
    art: "events/fortune-step-panel"

    PlainText {
        x: 56
        y: 10
        width: 136
        height: 128
        text: Math.min(root.step, root.count) + "/" + root.count
        color: GamePalette.gold
        horizontalAlignment: Text.AlignHCenter
        font.pixelSize: GamePalette.amount
        font.weight: Font.Black
    }

    Item {
        x: 206
        y: 8
        width: 1216
        height: 136
        clip: true

        Item {
            readonly property int target: root.step < 9 ? 1 : root.step < 17 ? root.step : root.count + 1

            x: -(target - 1) / root.count * (width - parent.width)
            width: root.count * 120 + 8
            height: parent.height

            Behavior on x {
                NumberAnimation { duration: 500; easing.type: Easing.OutBack }
            }

            Repeater {
                model: root.count

                ArtPicture {
                    id: cell

                    required property int index
                    readonly property int step: index + 1
                    readonly property bool isDone: step < root.step
                    readonly property bool isNow: step === root.step
                    readonly property int multiplier: root.multipliers[index] ?? 1

                    x: 12 + index * 120
                    y: 8
                    width: 104
                    height: 112
                    art: "events/fortune-step-" + (isDone ? "done" : isNow ? "now" : step === root.count ? "grand" : step % 5 === 0 ? "five" : "next")

                    PlainText {
                        anchors.centerIn: parent
                        visible: !cell.isDone
                        text: cell.step
                        color: cell.isNow ? GamePalette.textOnPaper : GamePalette.textOnDark
                        font.pixelSize: GamePalette.amount
                        font.weight: Font.Black
                    }

                    ArtPicture {
                        anchors.centerIn: parent
                        width: 56
                        height: 56
                        scale: cell.isDone ? 1 : 0
                        art: "events/step-check"

                        Behavior on scale {
                            NumberAnimation { duration: 400; easing.type: Easing.OutBack; easing.overshoot: 5 }
                        }
                    }

                    TimesBadge {
                        x: 52
                        y: -4
                        width: 56
                        scale: cell.multiplier > 1 && !cell.isDone ? 1 : 0
                        number: Math.max(2, cell.multiplier)

                        Behavior on scale {
                            NumberAnimation { duration: 350; easing.type: Easing.InBack; easing.overshoot: 3 }
                        }
                    }
                }
            }

            BreathingPicture {
                x: (root.step - 1) * 120
                y: 0
                width: 128
                height: 128
                visible: root.step <= root.count
                art: "events/fortune-step-ring"

                Behavior on x {
                    NumberAnimation { duration: 300; easing.type: Easing.OutBack }
                }
            }
        }
    }
}
