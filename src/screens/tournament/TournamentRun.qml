pragma ComponentBehavior: Bound

import QtQuick
import Okey.Engine
import Okey.Tournament

// A run through the stages of a room. The large button is the next step: play, cancel the search or buy another try.
Item {
    id: root

    required property TournamentLobbyView view
    readonly property var run: view.run

    Item {
        width: root.width
        height: 1080
        y: (root.height - 1080) / 2

        GamePanel {
            x: (parent.width - width) / 2
            y: 214
            width: 1480
            height: 600
        }

        TournamentBanner {
            anchors.horizontalCenter: parent.horizontalCenter
            y: 140
            type: root.run.type
        }

        Repeater {
            model: [root.run.reward, root.run.nextReward]

            Column {
                id: prize

                required property int index
                required property string modelData

                x: (parent.width - 1480) / 2 + (index ? 1022 : 58)
                y: 284
                width: 400
                opacity: index ? 0.7 : 1
                visible: modelData

                PlainText {
                    anchors.horizontalCenter: parent.horizontalCenter
                    text: qsTrId("x_stage_reward").replace("{0}", root.run.stage + prize.index)
                }

                AmountRow {
                    anchors.horizontalCenter: parent.horizontalCenter
                    spacing: 10
                    size: 60
                    text: prize.modelData
                    color: GamePalette.gold
                    fontSize: GamePalette.largeButton
                }
            }
        }

        TimeLeft {
            anchors.horizontalCenter: parent.horizontalCenter
            y: 320
            visible: root.view.time
            text: qsTrId("to_end") + ": " + root.view.time
            color: GamePalette.timeEnough
        }

        TagRow {
            anchors.horizontalCenter: parent.horizontalCenter
            y: 376
            tags: root.run.rules
        }

        TournamentLadder {
            anchors.horizontalCenter: parent.horizontalCenter
            y: 446
            type: root.run.type
            stages: root.run.stages
            cursor: root.view.cursor
        }

        Row {
            anchors.horizontalCenter: parent.horizontalCenter
            y: 712
            visible: root.run.lives > 0
            spacing: 14

            PlainText {
                height: 68
                rightPadding: 8
                text: qsTrId("ui_tournament_lives")
                color: GamePalette.quietTextOnDark
            }

            TournamentLives {
                lives: root.run.lives
                losses: root.view.losses
            }
        }

        // The button changes its face with its action. While it changes, it takes no press.
        component Face: GameButton {
            required property string action
            readonly property bool isShown: root.view.action === action

            x: (parent.width - width) / 2
            y: 856
            width: 640
            height: 160
            opacity: isShown ? 1 : 0
            visible: opacity > 0
            takesInput: opacity === 1

            Behavior on opacity {
                NumberAnimation { duration: 500 }
            }
        }

        Face {
            action: "play"
            symbol: Symbols.play
            text: qsTrId("ui_tournament_play")
            onClicked: root.view.playPressed()
        }

        Face {
            action: "cancel"
            kind: "plum"
            text: qsTrId("cancel_pascal")
            note: qsTrId("awaiting_opponent")
            onClicked: root.view.cancelPressed()
        }

        Face {
            action: "retry"
            text: qsTrId("tournament_retry_text").replace("{0}", root.run.retryPrice)
            onClicked: root.view.retryPressed()

            ArtPicture {
                x: 36
                y: 38
                width: 76
                height: 76
                art: "ui/icons/ticket"
            }
        }

        Face {
            action: "retry"
            x: parent.width / 2 - 320 - 60 - width
            y: 888
            width: 300
            height: 104
            kind: "plum"
            text: qsTrId("ui_tournament_pass_retry")
            onClicked: root.view.passPressed()
        }
    }
}
