import QtQuick
import Okey.Engine
import Okey.Table
import Okey.Tournament

TournamentLobbyView {
    id: root

    readonly property list<string> titles: ["ui_menu_tournament_rising", "ui_menu_tournament_solo", "ui_menu_tournament_team"]
    readonly property bool isSearching: action === "cancel"
    readonly property bool isLooking: content === "rewards"

    // One of three pages, of which one is shown. Each is made anew when it comes.
    component Content: Loader {
        required property string name

        anchors.fill: parent
        active: opacity > 0
        opacity: root.content === name && !root.isOver ? 1 : 0
        enabled: root.content === name && !root.isBusy

        Behavior on opacity {
            enabled: root.hadContent

            NumberAnimation { duration: 500 }
        }
    }

    anchors.fill: parent

    TablePictures { // loads the table's pictures while the player waits
        mode: TableArt.Tournament
    }

    EveningScreen {
        scene: "evening-town"
        title: root.isOver ? "" : root.isLooking ? qsTrId("ui_tournament_rewards") : qsTrId(root.titles[root.kind])
        hasWayBack: !root.isOver
        enabled: !root.isSearching
        onBack: root.closePressed()
    }

    Content {
        name: "rooms"
        sourceComponent: TournamentRooms {
            view: root
        }
    }

    Content {
        name: "run"
        sourceComponent: TournamentRun {
            view: root
        }
    }

    Content {
        name: "rewards"
        sourceComponent: TournamentRewards {
            view: root
        }
    }

    LobbyCorners {
        ways: ["lesson", "rewards"]
        visible: !root.isLooking && root.action !== "claim"
        enabled: !root.isSearching
        onRulesClicked: root.rulesPressed()
        onChosen: way => way === "lesson" ? root.lessonPressed() : root.rewardsPressed()
    }

    Loader {
        anchors.fill: parent
        active: root.isOver
        sourceComponent: TournamentEnd {
            view: root
        }
    }
}
