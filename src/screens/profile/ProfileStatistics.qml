pragma ComponentBehavior: Bound

import QtQuick
import QtQuick.Shapes
import Okey.Engine

// The statistics of a player. The mode from which this profile was opened has the golden rim.
Item {
    id: root

    required property var profile

    Item {
        anchors.centerIn: parent
        width: parent.width
        height: 904

        Row {
            id: modes

            width: parent.width
            spacing: 20

            Repeater {
                model: root.profile.modes

                PaperRow {
                    id: mode

                    required property string title
                    required property string color
                    required property string rate
                    required property real share
                    required property string played
                    required property string won
                    required property bool isOwn

                    width: (modes.width - 40) / 3
                    height: 540
                    marked: isOwn

                    TitleText {
                        anchors.horizontalCenter: parent.horizontalCenter
                        y: 20
                        text: mode.title
                        color: GamePalette.textOnPaper
                    }

                    Shape {
                        anchors.horizontalCenter: parent.horizontalCenter
                        y: 84
                        width: 208
                        height: 208

                        ShapePath {
                            strokeWidth: 20
                            strokeColor: GamePalette.paperLine
                            fillColor: "transparent"

                            PathAngleArc { centerX: 104; centerY: 104; radiusX: 92; radiusY: 92; sweepAngle: 360 }
                        }

                        ShapePath {
                            strokeWidth: 20
                            strokeColor: mode.share > 0 ? mode.color : "transparent"
                            fillColor: "transparent"
                            capStyle: ShapePath.RoundCap

                            PathAngleArc { centerX: 104; centerY: 104; radiusX: 92; radiusY: 92; startAngle: -90; sweepAngle: 360 * mode.share }
                        }

                        PlainText {
                            anchors.centerIn: parent
                            text: mode.rate
                            color: GamePalette.textOnPaper
                            font.pixelSize: 56
                            font.weight: Font.Black
                        }
                    }

                    PlainText {
                        anchors.horizontalCenter: parent.horizontalCenter
                        y: 304
                        text: qsTrId("ui_profile_win_rate")
                        color: GamePalette.quietTextOnPaper
                        font.pixelSize: GamePalette.caption
                    }

                    Repeater {
                        model: [{ text: "ui_profile_games_played", number: mode.played }, { text: "ui_profile_games_won", number: mode.won }]

                        Item {
                            id: line

                            required property int index
                            required property var modelData

                            x: 20
                            y: 360 + index * 84
                            width: mode.width - 40
                            height: 84

                            Rectangle {
                                width: parent.width
                                height: 2
                                color: GamePalette.paperLine
                            }

                            PlainText {
                                width: parent.width - number.width - 8
                                height: parent.height
                                text: qsTrId(line.modelData.text)
                                color: GamePalette.quietTextOnPaper
                                font.pixelSize: GamePalette.caption
                                wrapMode: Text.WordWrap
                            }

                            PlainText {
                                id: number

                                anchors.right: parent.right
                                height: parent.height
                                text: line.modelData.number
                                color: GamePalette.textOnPaper
                                font.pixelSize: GamePalette.amount
                                font.weight: Font.Black
                            }
                        }
                    }
                }
            }
        }

        TitleText {
            y: 572
            text: qsTrId("ui_profile_trophies")
            color: GamePalette.textOnPaper
        }

        Row {
            y: 628
            spacing: 20

            Repeater {
                model: root.profile.trophies

                PaperRow {
                    id: trophy

                    required property string kind
                    required property string cup
                    required property string won

                    width: (modes.width - 60) / 4
                    height: 272
                    marked: root.profile.cameFromTournament

                    ArtPicture { // a cup that is still to be won is only a shade
                        anchors.horizontalCenter: parent.horizontalCenter
                        y: 16
                        width: 128
                        height: 128
                        opacity: trophy.cup ? 1 : 0.25
                        art: `events/tournament-medal-${trophy.kind}-${trophy.cup || "gold"}`
                    }

                    PlainText {
                        anchors.horizontalCenter: parent.horizontalCenter
                        y: 148
                        text: trophy.won
                        color: GamePalette.textOnPaper
                        font.pixelSize: 44
                        font.weight: Font.Black
                    }

                    PlainText {
                        anchors.horizontalCenter: parent.horizontalCenter
                        y: 208
                        text: qsTrId(`tournament_${trophy.kind}_room_type_text`)
                        color: GamePalette.quietTextOnPaper
                        font.pixelSize: GamePalette.caption
                    }
                }
            }
        }
    }
}
