import QtQuick
import Okey.Engine
import Okey.Tournament

// The result of a run. A player who has won a cup stands in its laurel, between the cup and the medal.
Item {
    id: root

    required property TournamentLobbyView view
    readonly property var run: view.run

    NumberAnimation on opacity {
        running: root.view.endsAnimated
        from: 0
        to: 1
        duration: 500
    }

    Beat { id: beat }

    Veil {}

    RoundButton {
        x: 48
        y: 24
        visible: root.view.hasWayBack
        symbol: Symbols.back
        onClicked: root.view.closePressed()
    }

    Item {
        width: root.width
        height: 1080
        y: (root.height - 1080) / 2

        TurningRays {
            x: (parent.width - width) / 2
            y: -210
            width: 1200
            height: 1200
        }

        Burst {
            x: parent.width / 2
            y: 390
            arts: ["ui/icons/experience-star", "ui/light/sparkle"]
            distance: 800
        }

        TitleText {
            anchors.horizontalCenter: parent.horizontalCenter
            y: 60
            text: qsTrId("ui_tournament_finished")
            font.pixelSize: 72
        }

        Item {
            anchors.fill: parent
            visible: root.run.cup

            ArtPicture {
                x: parent.width / 2 - 550
                y: 230
                width: 300
                height: 320
                art: root.run.cup ? "events/tournament-cup-" + root.run.cup : ""
            }

            ArtPicture {
                x: parent.width / 2 + 290
                y: 230
                width: 240
                height: 309
                art: root.run.cup ? "events/tournament-medal-" + root.run.type + "-" + root.run.cup : ""
            }

            ArtPicture {
                x: (parent.width - width) / 2
                y: 150
                width: 430
                height: 430
                art: root.run.cup ? "events/league-laurel-" + root.run.cup : ""
            }

            PlayerPortrait {
                x: (parent.width - width) / 2
                y: 236
                width: 224
                userId: root.view.userId
                frame: root.run.cup
            }

            BorderImage {
                x: (parent.width - width / 2) / 2
                y: 500
                width: 2 * (name.width + 210)
                height: 192
                scale: 0.5
                transformOrigin: Item.TopLeft
                source: Art.url("ui/panels/ribbon")
                border {
                    left: 156
                    right: 156
                }
            }

            TitleText {
                id: name

                anchors.horizontalCenter: parent.horizontalCenter
                y: 504
                width: Math.min(implicitWidth, 560)
                height: 72
                text: root.view.userName
                elide: Text.ElideRight
                font.pixelSize: GamePalette.cardTitle
            }

            PlainText {
                anchors.horizontalCenter: parent.horizontalCenter
                y: 772
                text: qsTrId("x_profile_design").replace("{0}", root.run.frameDays)
                color: GamePalette.quietTextOnDark
                font.pixelSize: GamePalette.row
            }
        }

        ArtPicture {
            x: (parent.width - width) / 2
            y: 190
            width: 380
            height: 380
            visible: !root.run.cup
            art: "ui/icons/chip-heap"
        }

        PlainText {
            anchors.horizontalCenter: parent.horizontalCenter
            y: 616
            text: qsTrId("won_x_stage_reward").replace("{0}", root.run.stage)
            font.pixelSize: GamePalette.message
        }

        AmountRow {
            anchors.horizontalCenter: parent.horizontalCenter
            y: 662
            spacing: 18
            size: 96
            text: root.run.reward
            color: GamePalette.gold
            fontSize: 88
        }

        GameButton {
            anchors.horizontalCenter: parent.horizontalCenter
            y: 856
            width: 560
            height: 160
            text: qsTrId("ui_tournament_claim")
            scale: 0.95 + 0.1 * beat.swing(0.8)
            onClicked: root.view.claimPressed()
        }
    }
}
