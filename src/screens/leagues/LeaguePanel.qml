import QtQuick
import Okey.Engine
import Okey.Leagues

// On the left the player's standing, on the right the paper of the chosen tab.
LeagueView {
    id: root

    anchors.fill: parent
    coversScreen: true

    Beat { id: beat }

    EveningScreen {
        scene: "evening-town"
        title: root.title
        onBack: root.closePressed()
    }

    GamePanel {
        x: 48
        y: 148
        width: 400
        height: root.height - 196

        ArtPicture {
            anchors.horizontalCenter: parent.horizontalCenter
            y: 60
            width: 420
            height: 420
            art: "ui/light/rays-gold"
            opacity: 0.6
        }

        ArtPicture {
            anchors.horizontalCenter: parent.horizontalCenter
            y: 100
            width: 340
            height: 340
            art: root.emblem
            scale: 1 + 0.04 * beat.swing(3.2)
        }

        TitleText {
            x: 16
            y: 484
            width: parent.width - 2 * x
            text: root.group
            fontSizeMode: Text.HorizontalFit
            horizontalAlignment: Text.AlignHCenter
            font.pixelSize: GamePalette.cardTitle
        }

        PlainText {
            anchors.horizontalCenter: parent.horizontalCenter
            y: 540
            text: root.season
            color: GamePalette.quietTextOnDark
        }

        StretchPicture {
            anchors.horizontalCenter: parent.horizontalCenter
            y: parent.height - 112
            width: parent.width - 48
            height: 72
            opacity: root.isOver ? 0.6 : 1
            art: "ui/panels/pill-night"
            margin: 36

            PlainText {
                anchors.centerIn: parent
                text: root.time
                color: root.isOver ? GamePalette.quietTextOnDark : GamePalette.timeEnough
                font.pixelSize: GamePalette.row
            }
        }
    }

    GameTabs {
        id: tabs

        x: 720
        y: 24
        width: root.width - x - 48
        dark: true
        titles: [qsTrId("ui_league_tab_rankings"), qsTrId("ui_league_tab_leagues"), qsTrId("ui_league_tab_rules")]
        onChosen: root.closeGroups()
    }

    PaperSheet {
        x: 480
        y: 148
        width: root.width - x - 48
        height: root.height - y - 48

        LeagueRankings {
            anchors.fill: parent
            visible: tabs.current === 0
            league: root
        }

        LeagueGroups {
            anchors.fill: parent
            visible: tabs.current === 1
            league: root
        }

        Loader { // fitting these long texts takes longer than everything else, so they are loaded when needed
            anchors.fill: parent
            active: tabs.current === 2
            sourceComponent: LeagueRules {
                league: root
            }
        }
    }
}
