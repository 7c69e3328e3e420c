import QtQuick
import Okey.Engine
import Okey.Table

// The buttons for the player's hand: sort it, lay sets down and take them back.
Item {
    id: root

    required property TableView table

    RoundButton {
        x: 24
        y: 948
        width: 88
        height: 88
        visible: !root.table.state.isWatching && !root.table.isLesson
        enabled: root.table.state.round > 0 && !root.table.state.isFrozen
        picture: "ui/icons/sort-runs"
        label: qsTrId("ui_table_sort_runs")
        onClicked: root.table.sortRuns()
    }

    RoundButton {
        x: 128
        y: 948
        width: 88
        height: 88
        visible: !root.table.state.isWatching && !root.table.isLesson
        enabled: root.table.state.round > 0 && !root.table.state.isFrozen
        picture: "ui/icons/sort-pairs"
        label: qsTrId("ui_table_sort_pairs")
        onClicked: root.table.sortPairs()
    }

    Item {
        visible: root.table.state.isOwnTurn

        RoundButton { // returns the tile that was taken from the left
            x: root.table.places.takenTile.x
            y: root.table.places.takenTile.y - root.y
            width: 88
            height: 88
            visible: root.table.state.takenTile
            label: qsTrId("ui_table_put_back")
            onClicked: root.table.giveBack()

            TileFace {
                anchors.centerIn: parent
                squat: true
                face: root.table.state.takenTile || "fake"
            }
        }

        RoundButton {
            x: 1696
            y: 808
            width: 88
            height: 88
            enabled: !root.table.state.isFrozen
            frozen: !root.table.state.canOpenRuns
            kind: "green"
            picture: "ui/icons/open-runs"
            label: qsTrId("ui_table_open_runs")
            badge: root.table.state.rackScore
            badgeKind: root.table.state.isPenalty ? "notice" : "points"
            onClicked: root.table.openRuns()
        }

        RoundButton {
            x: 1808
            y: 808
            width: 88
            height: 88
            visible: root.table.state.hasPairs
            enabled: !root.table.state.isFrozen
            picture: "ui/icons/open-pairs"
            label: qsTrId("ui_table_open_pairs")
            onClicked: root.table.openPairs()
        }

        RoundButton {
            x: 1696
            y: 948
            width: 88
            height: 88
            enabled: !root.table.state.isFrozen
            frozen: !root.table.state.canRecall
            picture: "ui/icons/take-back"
            label: qsTrId("ui_table_recall")
            onClicked: root.table.recall()
        }

        RoundButton {
            x: 1808
            y: 948
            width: 88
            height: 88
            visible: root.table.state.isHelpGame
            frozen: !root.table.state.canJoin
            picture: "ui/icons/join-tile"
            label: qsTrId("ui_table_add")
            onClicked: root.table.joinAll()
        }
    }
}
