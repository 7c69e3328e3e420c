import QtQuick
import Okey.Engine
import Okey.Tournament

TournamentRulesView {
    id: root

    anchors.fill: parent

    Veil {}

    PagedSheet {
        pages: rules("rules_tournament", 3).concat(root.rooms.length ? [{ title: qsTrId("ui_tournament_stages"), text: root.rooms.join("\n\n") }] : [])
        onClosed: root.closePressed()
    }
}
