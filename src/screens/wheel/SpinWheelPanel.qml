pragma ComponentBehavior: Bound

import QtQuick
import Okey.Engine
import Okey.Wheel

SpinWheelView {
    id: root

    readonly property real aside: (height - 1080) / 2 // on high screens everything stands in the middle
    readonly property bool isWarm: ["earth", "air"].includes(scene.look)

    anchors.fill: parent
    coversScreen: true
    tickets: counter
    onCollecting: rain.createObject(root, { x: 960, y: aside + 500 }).destroy(2400)

    Component {
        id: rain

        Burst {
            count: 26
            duration: 2200
            Component.onCompleted: play()
        }
    }

    Beat { id: beat }

    Veil { // else the menu is seen through the wheel until its picture has been read
        visible: scenery.status === Image.Loading
        opacity: root.presence
        color: GamePalette.night
    }

    ScenePicture {
        id: scenery

        height: Math.max(1462, root.height)
        asynchronous: true
        art: root.scene.art("background")
    }

    Drift {
        width: parent.width
        height: parent.height
        time: beat.time
        arts: [root.scene.art("particle")]
        count: 8
        opacity: 0.5
        leastSpeed: Qt.point(-10, -20)
        mostSpeed: Qt.point(14, -50)
    }

    Item {
        y: root.aside
        width: parent.width
        height: 1080

        SpinWheelDisc {
            x: 510
            y: 50
            view: root
            beat: beat
            scale: 0.6 + 0.4 * root.presence
            opacity: Math.min(1, root.presence)
        }

        // --- Left: the sum, the league and the time

        Item {
            x: -60 + 60 * root.presence
            width: 560
            height: parent.height
            opacity: root.presence

            StretchPicture {
                x: 40
                y: 46
                width: 476
                height: 98
                art: "ui/panels/ribbon"
                margin: 44
            }

            TitleText {
                x: 110
                y: 50
                width: 336
                height: 74
                text: qsTrId("ui_wheel_title")
                fontSizeMode: Text.HorizontalFit
                minimumPixelSize: GamePalette.caption
                horizontalAlignment: Text.AlignHCenter
                font.pixelSize: 44
            }

            ArtPicture {
                x: 100
                y: 172
                width: 360
                height: 100
                visible: root.scene.timeLeft
                art: root.scene.isOver ? "events/wheel-time-plate-ended" : root.scene.art("time-plate")

                PlainText {
                    x: 100
                    width: 236
                    height: 92
                    text: root.scene.timeLeft
                    fontSizeMode: Text.HorizontalFit
                    minimumPixelSize: GamePalette.caption
                    font.pixelSize: GamePalette.row
                    font.weight: Font.Black
                }
            }

            GamePanel {
                x: 48
                y: 306
                width: 460
                height: 232
                title: qsTrId("ui_wheel_total")

                ArtPicture {
                    x: 30
                    y: 92
                    width: 84
                    height: 84
                    art: "ui/icons/chip"
                }

                PlainText {
                    x: 130
                    y: 92
                    width: 306
                    height: 84
                    text: root.total
                    color: GamePalette.gold
                    fontSizeMode: Text.HorizontalFit
                    minimumPixelSize: GamePalette.caption
                    font.pixelSize: GamePalette.heroButton
                    font.weight: Font.Black
                }

                PlainText {
                    x: 28
                    y: 180
                    width: 404
                    height: 40
                    text: root.scene.hint
                    color: GamePalette.quietTextOnDark
                    elide: Text.ElideRight
                    font.pixelSize: GamePalette.caption
                }
            }

            SpinWheelStanding {
                x: 48
                y: 568
                width: 460
                height: 310
                visible: root.scene.hasLeague
                view: root
                beat: beat
            }
        }

        // --- Right: the track and the buttons

        Row {
            x: 1740 - width
            y: 44
            spacing: 12
            visible: root.scene.hasTickets

            TicketCounter {
                id: counter

                width: 190
            }

            RoundButton {
                width: 72
                height: 72
                kind: "green"
                symbol: Symbols.add
                enabled: root.scene.canBuyTickets
                onClicked: root.ticketsPressed()
            }
        }

        RoundButton {
            x: 1776
            y: 32
            visible: root.scene.canClose
            symbol: Symbols.close
            onClicked: root.closePressed()
        }

        Item {
            x: 1440 + 60 * (1 - root.presence)
            y: 154
            width: 404
            height: 670
            opacity: root.presence

            Repeater {
                id: track

                readonly property real step: Math.min(134, 670 / Math.max(1, count))

                model: root.steps

                SpinWheelStep {
                    y: index * track.step
                    width: 404
                    height: track.step - 22
                    view: root
                }
            }
        }

        GameButton {
            x: 1432
            y: 848
            width: 420
            height: 160
            visible: root.scene.action
            enabled: root.scene.canAct
            kind: root.scene.action === "collect" ? "gold" : "green"
            text: root.scene.actionText
            note: root.scene.price
            opacity: root.presence
            scale: enabled && !isDown ? 1 + 0.03 * beat.swing(1.4) : 1
            onClicked: ({ spin: root.spinPressed, collect: root.collectPressed, unlock: root.unlockPressed })[root.scene.action]()
        }

        StretchPicture {
            x: 1432
            y: 892
            width: 420
            height: 72
            visible: !root.scene.action && root.scene.isOver
            art: "ui/panels/pill-night"

            PlainText {
                width: 420
                height: 72
                text: root.scene.actionText
                horizontalAlignment: Text.AlignHCenter
                font.pixelSize: GamePalette.mediumButton
            }
        }

        // --- Flying numbers

        Item { // the multiplier and the multiplied prize
            id: product

            property int number: 1 // keeps the last multiplier while it fades out
            property string amount

            x: 960
            y: 470
            opacity: root.multiplier > 0 ? 1 : 0
            visible: opacity > 0

            Behavior on opacity {
                NumberAnimation { duration: 200 }
            }

            Connections {
                target: root

                function onCountChanged() {
                    if (root.multiplier < 1)
                        return;
                    product.number = root.multiplier;
                    product.amount = root.multiplied;
                }
                function onPrizeGrowing() {
                    growth.restart();
                }
            }

            Rectangle {
                id: prize

                x: -width / 2
                y: 130
                width: amount.contentWidth + 80
                height: 110
                radius: 40
                color: Qt.alpha(GamePalette.night, 0.85)

                PlainText {
                    id: amount

                    anchors.centerIn: parent
                    width: 420
                    height: 110
                    text: product.amount
                    color: GamePalette.gold
                    fontSizeMode: Text.HorizontalFit
                    minimumPixelSize: GamePalette.caption
                    horizontalAlignment: Text.AlignHCenter
                    font.pixelSize: 72
                    font.weight: Font.Black
                }

                SequentialAnimation {
                    id: growth

                    NumberAnimation { target: prize; property: "scale"; to: 2; duration: 1000 }
                    NumberAnimation { target: prize; property: "scale"; to: 1; duration: 100; easing.type: Easing.OutBack }
                }
            }

            TimesBadge {
                id: counting

                x: -140
                y: -170
                width: 280
                isPurple: root.isWarm
                number: product.number
                onNumberChanged: leap.restart()

                NumberAnimation {
                    id: leap

                    target: counting
                    property: "scale"
                    from: 1.4
                    to: 1
                    duration: 300
                    easing.type: Easing.OutBack
                }
            }
        }

        TimesBadge {
            id: bonus

            width: 200
            visible: root.bonus > 0
            isPurple: root.isWarm
            number: root.bonus
            onVisibleChanged: {
                if (visible)
                    flight.restart();
            }

            SequentialAnimation {
                id: flight

                PropertyAction { target: bonus; property: "x"; value: 860 }
                PropertyAction { target: bonus; property: "y"; value: 400 }
                NumberAnimation { target: bonus; property: "scale"; from: 0; to: 1; duration: 500; easing.type: Easing.OutBack }
                PauseAnimation { duration: 1000 }
                ParallelAnimation {
                    NumberAnimation { target: bonus; property: "x"; to: 1690; duration: 1250; easing.type: Easing.InBack }
                    NumberAnimation { target: bonus; property: "y"; to: 100; duration: 1250; easing.type: Easing.InBack }
                }
                NumberAnimation { target: bonus; property: "scale"; to: 0; duration: 1000; easing.type: Easing.InBack }
            }
        }
    }

    // --- On the way to the next wheel

    Item {
        anchors.fill: parent
        visible: root.cover > 0

        Veil {
            color: GamePalette.night
            opacity: root.cover
        }

        ArtPicture {
            anchors.centerIn: parent
            width: 1300
            height: 1300
            asynchronous: true
            art: root.cover > 0 ? "ui/light/rays-gold" : ""
            opacity: root.cover
            rotation: root.cover * 90
        }

        ArtPicture {
            anchors.centerIn: parent
            width: 220
            height: 220
            art: root.scene.art("hub")
            scale: 0.5 + root.cover
            opacity: root.cover
            rotation: root.cover * 180
        }
    }
}
