pragma ComponentBehavior: Bound

import QtQuick
import Okey.Engine
import Okey.Leagues

LeagueChampsView {
    id: root

    readonly property var places: [Qt.point(550, 70), Qt.point(220, 150), Qt.point(880, 196)] // on the podium

    anchors.fill: parent
    onChanged: Qt.callLater(() => {
        if (ownPlace >= 0)
            others.positionViewAtIndex(ownPlace, ListView.Beginning);
    })

    Veil {}

    PaperSheet {
        id: paper

        anchors.centerIn: parent
        width: 1240
        height: 960

        TitleText {
            anchors.horizontalCenter: parent.horizontalCenter
            y: 24
            text: qsTrId("ui_league_champions_list")
            color: GamePalette.textOnPaper
            font.pixelSize: GamePalette.screenTitle
        }

        ArtPicture {
            id: podium

            anchors.horizontalCenter: parent.horizontalCenter
            y: 232
            width: 880
            height: 320
            art: "events/league-podium"

            Repeater {
                model: root.first

                ButtonView {
                    id: player

                    required property int index
                    required property string userId
                    required property string name
                    required property string score

                    x: root.places[index].x * podium.width / 1100 - width / 2
                    y: root.places[index].y * podium.width / 1100 - height - 6
                    width: 250
                    height: 178
                    takesInput: Screens.has("ProfileVisit")
                    onClicked: root.playerPressed(userId)

                    PlayerPortrait {
                        anchors.horizontalCenter: parent.horizontalCenter
                        y: 8
                        width: 92
                        userId: player.userId
                    }

                    PlainText {
                        y: 106
                        width: parent.width
                        text: player.name
                        color: GamePalette.textOnPaper
                        elide: Text.ElideRight
                        horizontalAlignment: Text.AlignHCenter
                        font.pixelSize: GamePalette.playerName
                    }

                    PlainText {
                        anchors.horizontalCenter: parent.horizontalCenter
                        y: 138
                        text: player.score
                        color: GamePalette.quietTextOnPaper
                    }
                }
            }
        }

        ScrollList {
            id: others

            x: 32
            y: 568
            width: parent.width - 64
            height: parent.height - y - 32
            spacing: 8
            model: root.others

            delegate: LeaguePlayer {
                required rank
                required userId
                required name
                required score
                required chest
                required bonus
                required isOwn

                width: others.width - 24
                onClicked: root.playerPressed(userId)
            }
        }

        CloseButton {
            onClicked: root.closePressed()
        }

        PopIn {
            content: paper
        }
    }
}
