import QtQuick
import Okey.Engine
import Okey.Fortune

FortuneView {
    id: root

    readonly property real aside: (height - 1080) / 2 // on high screens the room stands in the middle
    readonly property bool isFree: !scene.isBusy
    readonly property var keyPlaces: ({ "gold-key": Qt.point(1400, aside + 546), "silver-key": Qt.point(1710, aside + 546) })

    function cupCentre(cup: int): point {
        return Qt.point([645, 960, 1275][cup], aside + [820, 836, 820][cup]);
    }

    anchors.fill: parent
    tickets: counter
    onWon: (cup, place, prize, amount) => flights.createObject(root, {
        from: cupCentre(cup),
        to: collected.centreOf(place),
        prize: prize,
        amount: amount
    }).destroy(2000)
    onCollected: (place, prize, amount, goal) => flights.createObject(root, {
        from: collected.centreOf(place),
        to: keyPlaces[prize] ?? goal,
        prize: prize,
        amount: amount
    }).destroy(2000)

    // --- The fortune teller's room

    ScenePicture {
        height: Math.max(1463, root.height)
        asynchronous: true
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
        asynchronous: true
        art: "events/fortune-table"
    }

    SpeechBubble {
        id: bubble

        readonly property string words: root.scene.words

        x: 1196
        y: root.aside + 250
        scale: 0
        visible: scale > 0
        transformOrigin: Item.BottomLeft
        onWordsChanged: {
            spring.stop();
            if (words) {
                text = words;
                scale = 0;
            }
            spring.to = words ? 1 : 0;
            spring.easing.type = words ? Easing.OutBack : Easing.InBack;
            spring.start();
        }

        NumberAnimation {
            id: spring

            target: bubble
            property: "scale"
            duration: 500
        }
    }

    // --- The cups

    Repeater {
        id: cups

        model: root.cups

        FortuneCup {
            x: root.cupCentre(index).x - 150
            y: root.cupCentre(index).y - 46
            visible: root.scene.isPlaying
            isThere: root.areCupsThere
            enabled: root.isFree
            onPressed: root.cupPressed(index)
        }
    }

    IdleWatch {
        visible: root.scene.isPlaying && root.isFree
        onIdle: {
            for (let cup = 0; cup < cups.count; ++cup)
                cups.itemAt(cup).shake();
        }
    }

    FortuneSteps {
        x: 10
        y: root.height - 160
        visible: root.scene.isPlaying
        step: root.scene.step
        multipliers: root.scene.multipliers
    }

    FortuneRewards {
        id: collected

        x: root.scene.isSettled ? 26 : -900
        y: root.scene.isPlaying && !root.scene.canLeave ? 26 : 150
        title: root.scene.rewardsTitle
        rewards: root.rewards
        note: root.scene.rewardsNote
        isGranted: root.scene.isGranted

        Behavior on x {
            NumberAnimation { duration: 500; easing.type: Easing.OutBack; easing.overshoot: 0.8 }
        }
        Behavior on y {
            NumberAnimation { duration: 300; easing.type: Easing.InOutQuad }
        }
    }

    // --- Keys, and the tournaments that they open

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
            asynchronous: true
            art: "events/fortune-key-card-" + modelData

            PlainText {
                id: owned

                x: 150 - width / 2
                y: 324 - height / 2
                text: card.index === 0 ? root.goldKeys : root.silverKeys
                font.pixelSize: GamePalette.amount
                font.weight: Font.Black
                onTextChanged: more.restart()

                NumberAnimation {
                    id: more

                    target: owned
                    property: "scale"
                    from: 1.8
                    to: 1
                    duration: 400
                    easing.type: Easing.OutBack
                }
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
            scale: 1 - 0.4 * time
            art: "events/fortune-prize-" + prize
            duration: 1700
            opacity: time < 1 ? 1 : 0

            PlainText {
                anchors.horizontalCenter: parent.horizontalCenter
                y: 140
                text: flight.amount
                color: GamePalette.gold
                font.pixelSize: GamePalette.amount
                font.weight: Font.Black
            }
        }
    }

    // --- What the player does

    StretchPicture {
        x: 160
        y: 14
        width: Math.max(name.width, rest.width) + 64
        height: 116
        opacity: !root.scene.isPlaying && root.scene.isSettled ? 1 : 0
        visible: opacity > 0
        art: "ui/panels/plate-night"
        margin: 28

        Behavior on opacity { // when the rewards have made room
            SequentialAnimation {
                PauseAnimation { duration: 200 }
                NumberAnimation { duration: 200 }
            }
        }

        TitleText {
            id: name

            x: 28
            y: 6
            height: 56
            text: qsTrId("ui_menu_fortune_teller")
            font.pixelSize: GamePalette.panelTitle
        }

        TimeLeft {
            id: rest

            x: 28
            y: 64
            visible: text
            text: root.scene.timeLeft
        }
    }

    RoundButton {
        x: 48
        y: 24
        visible: root.scene.canLeave
        symbol: Symbols.back
        onClicked: root.closePressed()
    }

    LobbyCorners {
        visible: !root.scene.isPlaying && root.scene.isSettled
        ways: []
        onRulesClicked: root.rulesPressed()
    }

    Row {
        x: 1880 - width
        y: 32
        spacing: 16
        visible: root.scene.hasTickets

        TicketCounter {
            id: counter
        }

        RoundButton {
            width: 72
            height: 72
            kind: "green"
            symbol: Symbols.add
            enabled: root.isFree
            onClicked: root.ticketsPressed()
        }
    }

    GameButton {
        x: root.scene.isPlaying ? 1510 : 960 - width / 2
        y: root.height - (root.scene.isPlaying ? 152 : 186)
        width: root.scene.isPlaying ? 380 : 520
        height: root.scene.isPlaying ? 128 : 152
        visible: root.scene.action
        scale: root.scene.isSettled || root.scene.isMeeting ? 1 : 0
        enabled: root.scene.canAct && root.isFree
        picture: root.scene.fee
        symbol: root.scene.isLocked ? Symbols.locked : ""
        text: root.scene.actionText
        note: root.scene.actionNote
        onClicked: root.actionPressed()

        Behavior on scale {
            SequentialAnimation {
                PauseAnimation { duration: 300 }
                NumberAnimation { duration: 350; easing.type: Easing.OutBack }
            }
        }
    }

    GameButton {
        x: root.scene.isPlaying ? 1510 : 1260
        y: root.height - (root.scene.isPlaying ? 284 : 166)
        width: 380
        height: root.scene.second === "leave" ? 104 : 112
        visible: root.scene.second
        enabled: root.isFree
        kind: root.scene.second === "leave" ? "plum" : "gold"
        picture: root.scene.secondFee
        text: root.scene.secondText
        onClicked: root.secondPressed()
    }

    // --- The grand prize

    Repeater { // a `Loader` cannot make an inline component here
        model: root.scene.grandPrize ? 1 : 0

        FortuneTriumph {
            anchors.fill: parent
            amount: root.scene.grandPrize
        }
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
                asynchronous: true
                art: "events/fortune-fog"
            }
        }
    }
}
