pragma ComponentBehavior: Bound

import QtQuick
import Okey.Engine
import Okey.Fortune

FortuneView {
    id: root

    readonly property real aside: (height - 1080) / 2 // on higher screens the room stands in the middle
    readonly property bool isFree: !scene.isBusy

    function cupCentre(cup: int): point {
        return Qt.point([645, 960, 1275][cup], aside + [820, 836, 820][cup]);
    }
    function placeCentre(place: int): point {
        return Qt.point(collected.x + 104 + place % 2 * 162, collected.y + 140 + Math.floor(place / 2) * 150);
    }

    anchors.fill: parent
    onWon: (cup, place, prize, amount) => flights.createObject(root, {
        from: cupCentre(cup),
        to: placeCentre(place),
        prize: prize,
        amount: amount
    }).destroy(2000)
    onCollected: (place, prize, amount) => flights.createObject(root, {
        from: placeCentre(place),
        to: prize === "gold-key" ? Qt.point(1420, aside + 420) : prize === "silver-key" ? Qt.point(1730, aside + 420) : prize === "chips" || prize === "grand" ? Qt.point(760, 60) : prize === "social" ? Qt.point(1500, 60) : Qt.point(960, aside + 540),
        prize: prize,
        amount: amount
    }).destroy(2000)

    // --- Her room

    ArtPicture {
        anchors.centerIn: parent
        width: 2600
        height: Math.max(1463, root.height)
        fillMode: Image.PreserveAspectCrop
        art: "events/fortune-room"
    }

    ArtPicture {
        x: 650
        y: root.aside + 90
        width: 620
        height: 620
        art: "events/fortune-hostess-" + root.scene.mood
    }

    ArtPicture {
        y: root.aside + 616
        width: 1920
        height: 460
        art: "events/fortune-table"
    }

    SpeechBubble {
        x: 1196
        y: root.aside + 250
        visible: text
        text: root.scene.words
    }

    // --- The cups

    Repeater {
        model: root.cups

        Item {
            id: cup

            required property int index
            required property string metal
            required property string standing
            required property string prize
            required property string amount
            required property int multiplier
            required property bool canPress

            readonly property bool isLifted: standing === "lifted"
            readonly property string look: standing === "joker" || standing === "used" ? standing : metal

            x: root.cupCentre(index).x - 150
            y: root.cupCentre(index).y - 46
            width: 300
            height: 104
            visible: root.scene.isPlaying

            ArtPicture {
                anchors.centerIn: parent
                width: 420
                height: 420
                visible: cup.isLifted
                art: "events/fortune-rays"
            }

            ArtPicture {
                width: 300
                height: 104
                art: "events/fortune-saucer-" + cup.look
            }

            ArtPicture {
                x: 60
                y: -110
                width: 180
                height: 180
                visible: cup.isLifted && cup.prize
                art: cup.prize ? "events/fortune-prize-" + cup.prize : ""
            }

            ArtPicture {
                x: cup.isLifted ? 4 : 18
                y: cup.isLifted ? -280 : -112
                width: cup.isLifted ? 300 : 280
                height: cup.isLifted ? 260 : 180
                art: "events/fortune-cup-" + cup.look + (cup.isLifted ? "-lifted" : "")

                Behavior on y {
                    NumberAnimation { duration: 300; easing.type: Easing.OutBack }
                }
            }

            ArtPicture {
                x: 220
                y: -120
                width: 110
                height: 110
                visible: cup.isLifted && cup.multiplier > 1
                art: "events/multiplier-purple-" + Math.max(2, Math.min(10, cup.multiplier))
            }

            StretchPicture {
                anchors.horizontalCenter: parent.horizontalCenter
                y: 62
                width: held.implicitWidth + 48
                height: 60
                visible: cup.isLifted && cup.amount
                art: "ui/panels/pill-night"

                PlainText {
                    id: held

                    x: 24
                    height: 60
                    text: cup.amount
                    color: GamePalette.gold
                    font.weight: Font.Black
                }
            }

            ButtonView {
                x: 10
                y: -112
                width: 280
                height: 216
                enabled: cup.canPress && root.isFree
                onClicked: root.cupPressed(cup.index)
            }
        }
    }

    // --- What can be won, or has been

    GamePanel {
        id: collected

        x: 26
        y: root.scene.isPlaying ? 42 : 150
        width: 368
        height: 526
        title: qsTrId(root.scene.isPlaying || root.scene.action === "collect" ? "ui_fortune_rewards" : "ui_fortune_prizes")

        Repeater {
            model: root.rewards

            Item {
                id: reward

                required property int index
                required property string prize
                required property string amount

                x: 24 + index % 2 * 162
                y: 70 + Math.floor(index / 2) * 150
                width: 158
                height: 146

                ArtPicture {
                    anchors.horizontalCenter: parent.horizontalCenter
                    width: 104
                    height: 104
                    art: "events/fortune-prize-" + reward.prize
                }

                PlainText {
                    y: 100
                    width: parent.width
                    height: 44
                    text: reward.amount
                    color: GamePalette.gold
                    horizontalAlignment: Text.AlignHCenter
                    fontSizeMode: Text.HorizontalFit
                    minimumPixelSize: 16
                }
            }
        }
    }

    // --- The steps

    StretchPicture {
        x: 40
        y: root.height - 160
        width: 1440
        height: 144
        visible: root.scene.isPlaying
        art: "events/fortune-step-panel"
        margin: 60

        Item {
            x: 50
            y: 16
            width: 1340
            height: 112
            clip: true

            Row {
                readonly property int target: root.scene.step < 9 ? 1 : root.scene.step < 17 ? root.scene.step : 26

                x: -(target - 1) / 25 * (width - parent.width)
                spacing: 16

                Behavior on x {
                    NumberAnimation { duration: 500; easing.type: Easing.OutBack }
                }

                Repeater {
                    model: 25

                    ArtPicture {
                        id: cell

                        required property int index
                        readonly property int step: index + 1
                        readonly property bool isDone: step < root.scene.step
                        readonly property int multiplier: root.scene.multipliers[index] ?? 1

                        width: 104
                        height: 112
                        art: "events/fortune-step-" + (isDone ? "done" : step === root.scene.step ? "now" : step === 25 ? "grand" : step % 5 === 0 ? "five" : "next")

                        PlainText {
                            anchors.centerIn: parent
                            visible: !cell.isDone
                            text: cell.step
                            color: cell.step === root.scene.step ? GamePalette.textOnPaper : GamePalette.textOnDark
                            font.weight: Font.Black
                        }

                        ArtPicture {
                            anchors.centerIn: parent
                            width: 56
                            height: 56
                            visible: cell.isDone
                            art: "events/step-check"
                        }

                        ArtPicture {
                            x: 58
                            width: 48
                            height: 48
                            visible: !cell.isDone && cell.multiplier > 1
                            art: "events/multiplier-purple-" + Math.max(2, Math.min(10, cell.multiplier))
                        }
                    }
                }
            }
        }
    }

    // --- Keys

    Repeater {
        model: ["gold", "silver"]

        ArtPicture {
            id: card

            required property int index
            required property string modelData

            x: 1250 + index * 310 + (1 - root.keys) * 1100
            y: root.aside + 190
            width: 300
            height: 406
            visible: root.keys > 0
            art: "events/fortune-key-card-" + modelData

            PlainText {
                x: 150 - width / 2
                y: 324 - height / 2
                text: card.index === 0 ? root.goldKeys : root.silverKeys
                font.pixelSize: GamePalette.amount
                font.weight: Font.Black
            }
        }
    }

    Component {
        id: flights

        FlyingPicture {
            id: flight

            required property string prize
            required property string amount

            width: 150
            height: 150
            art: "events/fortune-prize-" + prize
            duration: 1700
            opacity: time < 1 ? 1 : 0

            PlainText {
                anchors.horizontalCenter: parent.horizontalCenter
                y: 140
                text: flight.amount
                color: GamePalette.gold
                font.weight: Font.Black
            }
        }
    }

    // --- What the player does

    RoundButton {
        x: 48
        y: 24
        visible: root.scene.canLeave
        symbol: Symbols.back
        onClicked: root.closePressed()
    }

    TitleText {
        x: 174
        y: 18
        height: 62
        visible: !root.scene.isPlaying
        text: qsTrId("ui_menu_fortune_teller")
        font.pixelSize: GamePalette.panelTitle
    }

    TimeLeft {
        x: 174
        y: 80
        visible: !root.scene.isPlaying && text
        text: root.scene.timeLeft
    }

    LobbyCorners {
        visible: !root.scene.isPlaying
        ways: []
        onRulesClicked: root.rulesPressed()
    }

    AmountPill {
        x: 1872 - width
        y: 32
        visible: root.scene.hasTickets
        picture: "ui/icons/ticket"
        amount: root.scene.tickets
        canBuy: root.isFree
        onBuyClicked: root.ticketsPressed()
    }

    GameButton {
        x: root.scene.isPlaying ? 1500 : 960 - width / 2
        y: root.height - (root.scene.isPlaying ? 152 : 186)
        width: root.scene.isPlaying ? 380 : 520
        height: root.scene.isPlaying ? 128 : 152
        visible: root.scene.action
        enabled: root.scene.canAct && root.isFree
        text: root.scene.actionText
        note: root.scene.actionNote
        onClicked: root.actionPressed()
    }

    GameButton {
        x: root.scene.isPlaying ? 1500 : 1260
        y: root.height - (root.scene.isPlaying ? 284 : 166)
        width: 380
        height: root.scene.second === "leave" ? 88 : 112
        visible: root.scene.second
        enabled: root.isFree
        kind: root.scene.second === "leave" ? "plum" : "gold"
        text: root.scene.secondText
        onClicked: root.secondPressed()
    }

    Item {
        anchors.fill: parent
        visible: root.fog > 0
        opacity: root.fog

        Repeater {
            model: 15

            ArtPicture {
                required property int index

                x: index % 5 * 480 - 300 + (1 - root.fog) * (index % 2 ? 400 : -400)
                y: Math.floor(index / 5) * root.height / 3 - 60
                width: 960
                height: 540
                art: "events/fortune-fog"
            }
        }
    }
}
