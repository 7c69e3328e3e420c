pragma ComponentBehavior: Bound

import QtQuick
import Okey.Engine
import Okey.Risky
import Okey.Table

RiskyLobbyView {
    id: root

    anchors.fill: parent
    wheel: roomsWheel

    TablePictures { // loads the table's pictures while the player chooses
        mode: root.mode === "vorid51" ? TableArt.Vorid51 : TableArt.Risky
    }

    EveningScreen {
        scene: "evening-town"
        title: root.title
        timeLeft: root.timeLeft
        onBack: root.closePressed()

        ArtPicture { // glowing colours for the mode
            z: -1
            anchors.centerIn: parent
            width: 1900
            height: 1300
            visible: root.mode === "risky"
            art: "ui/light/glow-red"
            opacity: 0.45
        }
    }

    IdleWatch {
        threshold: 480000
        onIdle: {
            if (root.sought < 0)
                root.idled();
        }
    }

    Paragraph {
        anchors.centerIn: parent
        width: 900
        visible: root.roomCount === 0
        text: qsTrId("join_table_error")
        font.pixelSize: GamePalette.message
    }

    WheelView {
        id: roomsWheel

        readonly property int count: Math.max(3, root.roomCount)

        y: 156 + (root.height - 1080) / 2
        width: root.width
        height: 712
        radius: 1680 / count / Math.sin(2 * Math.PI / count) // so that the neighbours stand 560 aside
        leastScale: 0.85
        canTurn: root.sought < 0

        Repeater {
            model: root.rooms

            RiskyRoomCard {
                required property int index
                required name
                required stake
                required least
                required most
                required settings

                mode: root.mode || "risky"
                enabled: root.sought < 0 || isSought
                takesInput: !root.isAsking
                inFront: roomsWheel.current === index
                isSought: root.sought === index
                onPressed: root.roomPressed(index)
            }
        }
    }

    WheelControls {
        wheel: roomsWheel
        count: root.roomCount
        canTurn: root.sought < 0
    }

    LobbyCorners {
        ways: root.hasLesson ? ["lesson"] : []
        onRulesClicked: root.rulesPressed()
        onChosen: root.lessonPressed()
    }
}
