pragma ComponentBehavior: Bound

import QtQuick
import Okey.Engine

// The seasons that the player of this profile has played, by league.
Item {
    id: root

    required property var profile

    GameTabs {
        width: parent.width
        current: root.profile.league
        titles: ["ui_menu_classic", "ui_menu_risky", "51_card_title", "ui_menu_wheel", "ui_menu_express"].map(title => qsTrId(title))
        onChosen: league => root.profile.leagueChosen(league)
    }

    ChoiceCards {
        id: seasons

        y: 120
        height: parent.height - y
        model: root.profile.seasons

        delegate: PaperRow {
            id: card

            required property string season
            required property bool isActive
            required property string name
            required property string emblem
            required property string rank
            required property bool hasReward

            width: seasons.cardWidth
            height: seasons.cardHeight
            marked: isActive

            PlainText {
                anchors.horizontalCenter: parent.horizontalCenter
                y: 16
                text: card.season
                color: card.isActive ? GamePalette.textOnPaper : GamePalette.quietTextOnPaper
                font.weight: card.isActive ? Font.Black : Font.Bold
            }

            ArtPicture {
                anchors.horizontalCenter: parent.horizontalCenter
                y: 64
                width: Math.min(170, parent.height - 220)
                height: width
                art: card.emblem
            }

            PlainText {
                x: 12
                y: parent.height - 148
                width: parent.width - 24
                height: 56
                text: card.name
                color: GamePalette.textOnPaper
                horizontalAlignment: Text.AlignHCenter
                verticalAlignment: Text.AlignVCenter
                fontSizeMode: Text.HorizontalFit
                minimumPixelSize: GamePalette.caption
            }

            Rectangle {
                anchors.horizontalCenter: parent.horizontalCenter
                y: parent.height - 80
                width: Math.max(height, rank.implicitWidth + 24)
                height: 44
                radius: height / 2
                color: card.hasReward ? GamePalette.goodOnPaper : "#F5A935" // green: the reward was paid

                PlainText {
                    id: rank

                    anchors.centerIn: parent
                    text: card.rank
                    color: card.hasReward ? "#FFFFFF" : GamePalette.textOnPaper
                    font.pixelSize: GamePalette.caption
                    font.weight: Font.Black
                }
            }
        }
    }

    LoadingSign {
        anchors.centerIn: parent
        visible: !root.profile.areSeasonsThere
        text: qsTrId("ui_profile_loading")
    }

    EmptyHint {
        anchors.centerIn: parent
        visible: root.profile.areSeasonsThere && seasons.count === 0
        text: qsTrId("ui_profile_no_seasons")
    }
}
