pragma ComponentBehavior: Bound

import QtQuick
import Okey.Engine
import Okey.Express

ExpressView {
    id: root

    readonly property real aside: (height - 1080) / 2 // on high screens the train stands in the middle
    property real hanging: scene.hasHud ? 128 : 0 // the signs at the top rise when the balances slide away

    Behavior on hanging {
        NumberAnimation { duration: 300; easing.type: Easing.OutQuad }
    }

    function colorOf(multiplier: string): color {
        const value = parseFloat(multiplier.replace(",", "."));
        return value < 1.5 ? GamePalette.timeOver : value < 2.5 ? GamePalette.gold : GamePalette.timeEnough;
    }

    anchors.fill: parent
    onStaked: isMine => chips.createObject(air, { isMine: isMine }).destroy(1800)

    ExpressTrain {
        y: root.aside
        view: root
    }

    Component {
        id: chips

        Item {
            id: flight

            required property bool isMine

            Repeater {
                model: 5

                FlyingPicture {
                    required property int index

                    width: 56
                    height: 56
                    art: "store/coin-turn"
                    steps: 8
                    step: index
                    from: flight.isMine ? Qt.point(500, root.height - 100) : Qt.point(300, root.hanging + 160)
                    firstBend: Qt.point(from.x + 300, from.y - 300)
                    to: Qt.point(1720, root.aside + 420)
                    duration: 1000 + index * 150
                    opacity: time < 1 ? 1 : 0
                }
            }
        }
    }

    // --- The signs at the top

    ArtPicture {
        x: 650
        y: root.hanging - 16
        width: 620
        height: 250
        visible: root.scene.phase === "journey" || root.scene.phase === "arrived"
        art: "events/express-multiplier-plate-" + root.scene.plate

        TitleText {
            x: 310 - width / 2
            y: 130 - height / 2
            text: root.scene.multiplier
            color: root.scene.plate === "gold" ? GamePalette.gold : GamePalette.textOnDark
            font.pixelSize: 88
        }
    }

    GamePanel {
        x: 48
        y: root.hanging + 40
        width: 480
        height: 112 + own.height + Math.min(others.contentHeight, 4 * 74)
        visible: root.scene.hasBoard
        title: qsTrId("ui_express_passengers")

        Column {
            id: own

            x: 20
            y: 78

            Repeater {
                model: root.own
                delegate: Passenger { isOwn: true }
            }
        }

        ScrollList {
            id: others

            x: 20
            y: own.y + own.height + 8
            width: 440
            height: Math.min(contentHeight, 4 * 74)
            dark: true
            model: root.passengers
            delegate: Passenger {}
        }
    }

    component Passenger: Item {
        id: passenger

        required property string userId
        required property string name
        required property string amount
        required property string multiplier
        required property string standing
        property bool isOwn: false
        readonly property color figureColor: ({ won: GamePalette.timeEnough, lost: GamePalette.timeOver, playing: GamePalette.gold })[standing] ?? GamePalette.quietTextOnDark

        width: 440
        height: 74
        onMultiplierChanged: {
            if (multiplier)
                showing.restart();
        }
        onStandingChanged: {
            if (standing === "playing")
                staking.restart();
        }

        StretchPicture {
            width: parent.width
            height: 68
            art: "ui/panels/pill-night"
        }

        PlayerPortrait {
            x: 8
            y: 6
            width: 54
            userId: passenger.userId
        }

        PlainText {
            x: 74
            width: figures.x - x - 12
            height: 68
            text: passenger.name
            elide: Text.ElideRight
            font.pixelSize: GamePalette.caption
        }

        Row {
            id: figures

            x: 424 - width
            height: 68
            spacing: 12
            transformOrigin: Item.Right

            Item {
                width: won.implicitWidth * won.scale
                height: 68
                visible: width > 0

                PlainText { // in the rows of others it goes again
                    id: won

                    height: 68
                    scale: passenger.isOwn && passenger.multiplier ? 1 : 0
                    transformOrigin: Item.Left
                    text: passenger.multiplier
                    color: GamePalette.timeEnough
                    font.pixelSize: GamePalette.caption
                    font.weight: Font.Black

                    SequentialAnimation {
                        id: showing

                        NumberAnimation { target: won; property: "scale"; from: 0; to: 1; duration: 500; easing.type: Easing.OutBack }
                        PauseAnimation { duration: 900 }
                        NumberAnimation { target: won; property: "scale"; to: passenger.isOwn ? 1 : 0; duration: 300 }
                    }
                }
            }

            PlainText {
                height: 68
                text: passenger.amount
                visible: passenger.amount !== "0"
                color: passenger.figureColor
                font.pixelSize: GamePalette.caption
                font.weight: Font.Black

                Behavior on color {
                    ColorAnimation { duration: 500 }
                }
            }
        }

        NumberAnimation { id: staking; target: figures; property: "scale"; from: 1.4; to: 1; duration: 300; easing.type: Easing.OutBack }
    }

    StretchPicture {
        x: 1872 - width
        y: root.hanging + 8
        width: heading.implicitWidth + 40
        height: 44
        visible: root.history.length > 0
        art: "ui/panels/pill-night"

        PlainText {
            id: heading

            anchors.centerIn: parent
            text: qsTrId("ui_express_history")
            font.pixelSize: GamePalette.caption
        }
    }

    Row {
        x: 1872 - width
        y: root.hanging + 60
        spacing: 14

        Repeater {
            model: root.history

            StretchPicture {
                id: journey

                required property int index
                required property string modelData

                width: 116
                height: 60
                art: "ui/panels/pill-night"

                PlainText {
                    anchors.centerIn: parent
                    text: journey.modelData
                    color: root.colorOf(journey.modelData)
                    font.weight: Font.Black
                }

                Component.onCompleted: {
                    if (index === 0)
                        growing.restart();
                }

                NumberAnimation { // only the latest result grows in
                    id: growing

                    target: journey
                    property: "scale"
                    from: 0
                    to: 1
                    duration: 400
                    easing.type: Easing.OutBack
                }
            }
        }
    }

    RoundButton {
        x: 1784
        y: root.hanging + 136
        width: 88
        height: 88
        visible: root.scene.hasBack
        symbol: Symbols.help
        onClicked: root.rulesPressed()
    }

    RoundButton {
        x: 48
        y: 24
        visible: root.scene.hasBack
        symbol: Symbols.back
        onClicked: root.closePressed()
    }

    StretchPicture {
        x: root.scene.hasBack ? 174 : 48
        y: 34
        width: info.implicitWidth + 56
        height: 72
        visible: root.scene.hasHud && root.scene.info
        art: "ui/panels/pill-night"

        PlainText {
            id: info

            x: 28
            height: 72
            text: root.scene.info
        }
    }

    // --- What the player does

    Repeater {
        model: root.scene.hasStakes ? root.scene.stakes : []

        GameButton {
            required property int index
            required property var modelData

            x: [60, 360, 1280, 1580][index]
            y: root.height - 166
            width: 280
            height: 120
            kind: "gold"
            enabled: modelData.isOpen
            text: modelData.text
            onClicked: root.stakePressed(index)
        }
    }

    GameButton {
        anchors.horizontalCenter: parent.horizontalCenter
        y: root.height - 186
        width: 600
        height: 152
        visible: root.scene.hasJump
        frozen: !root.canJump
        text: root.scene.worth
        onClicked: {
            if (root.canJump)
                root.jumpPressed();
        }
    }

    GameButton {
        anchors.horizontalCenter: parent.horizontalCenter
        y: root.height - 166
        width: 560
        height: 128
        visible: !root.scene.hasJump
        kind: "plum"
        symbol: Symbols.trophy
        text: qsTrId("ui_menu_league_express")
        note: root.seasonLeft
        onClicked: root.leaguePressed()
    }

    Item { // for flying chips: below the words of the hostess
        id: air
    }

    // --- The first visit, and the fog

    Item {
        y: root.aside
        visible: root.welcome

        ArtPicture {
            x: 560
            y: 390
            width: 336
            height: 392
            art: "table/hostess/hostess-smiling"
        }

        SpeechBubble {
            x: 840
            y: 380
            scale: 1.25
            transformOrigin: Item.TopLeft
            text: root.welcome
        }
    }

    Item {
        anchors.fill: parent
        visible: root.fog > 0
        opacity: root.fog

        Veil {
            color: "#8F7FA6"
        }

        Repeater {
            model: 8

            ArtPicture {
                required property int index

                x: index % 4 * 560 - 240 + (1 - root.fog) * (index % 2 ? 300 : -300)
                y: Math.floor(index / 4) * root.height / 2 - 100
                width: 900
                height: 900
                art: "events/express-smoke-" + (index % 3 + 1)
            }
        }
    }
}
