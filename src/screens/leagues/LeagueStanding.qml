import QtQuick
import Okey.Engine
import Okey.Leagues

// The player's rank, the prize for it, and the next league.
Item {
    id: root

    required property LeagueView league

    height: 130

    PlainText {
        width: way.width
        text: qsTrId("league_rankings_info_text").replace("{0}", root.league.reward)
        color: GamePalette.textOnPaper
        fontSizeMode: Text.HorizontalFit
        font.pixelSize: GamePalette.row
    }

    RankBar {
        id: way

        y: 50
        width: next.visible ? Math.min(860, root.width - 460) : root.width
        rank: root.league.rank
        rewardsEnd: root.league.rewardsEnd
        last: root.league.lastRank
    }

    Row {
        id: next

        x: parent.width - width
        visible: root.league.nextGroup
        spacing: 12

        SymbolIcon {
            anchors.verticalCenter: parent.verticalCenter
            symbol: Symbols.next
            color: GamePalette.quietTextOnPaper
        }

        ArtPicture {
            width: 120
            height: 120
            art: next.visible ? root.league.nextEmblem : ""
        }

        PlainText {
            height: 120
            text: root.league.nextGroup
            color: GamePalette.textOnPaper
        }
    }
}
