pragma ComponentBehavior: Bound

import QtQuick
import Okey.Engine
import Okey.Leagues

// The ranking of the player's group, scrolled to the player.
Item {
    id: root

    required property LeagueView league

    function showOwn() {
        if (league.ownPlace < 0)
            return;
        players.positionViewAtIndex(league.ownPlace, ListView.Beginning);
        players.contentY -= players.height * 0.3;
        players.positionViewAtIndex(league.ownPlace, ListView.Contain); // near the end it has not come up so far
    }

    Component.onCompleted: Qt.callLater(showOwn)

    Connections {
        target: root.league

        function onChanged() {
            Qt.callLater(root.showOwn);
        }
    }

    LeagueStanding {
        x: 56
        y: 40
        width: parent.width - 2 * x
        visible: players.count > 0
        league: root.league
    }

    ArtPicture {
        anchors.horizontalCenter: parent.horizontalCenter
        y: parent.height / 2 - 172
        width: 660
        height: 240
        visible: players.count === 0
        art: "events/league-podium"
    }

    ScrollList {
        id: players

        x: 32
        y: 192
        width: parent.width - 64
        height: parent.height - y - 24
        spacing: 8
        hint: qsTrId("ui_league_empty")
        model: root.league.players

        delegate: Item {
            id: row

            required property int rank
            required property string userId
            required property string name
            required property string score
            required property string chest
            required property string bonus
            required property bool isOwn
            required property bool hasExtraReward
            required property string line

            width: ListView.view.width - 24
            height: line ? 44 : 100

            PlainText {
                anchors.centerIn: parent
                text: row.line
                color: GamePalette.quietTextOnPaper
                font.pixelSize: 26
            }

            LeaguePlayer {
                anchors.fill: parent
                visible: !row.line
                rank: row.rank
                userId: row.userId
                name: row.name
                score: row.score
                chest: row.chest
                bonus: row.bonus
                isOwn: row.isOwn
                frame: row.hasExtraReward ? "gold" : "bronze"
                onClicked: root.league.playerPressed(row.userId)
            }
        }
    }
}
