pragma ComponentBehavior: Bound

import QtQuick
import Okey.Engine
import Okey.Table

ScoreboardView {
    id: root

    anchors.fill: parent

    Veil {}

    component Cell: PlainText {
        width: 340
        height: 48
        horizontalAlignment: Text.AlignHCenter
        color: GamePalette.textOnPaper
    }

    PaperSheet {
        anchors.centerIn: parent
        width: 1600
        height: 368 + 56 * rounds.count

        TitleText {
            x: 56
            y: 28
            height: 60
            text: qsTrId("ui_scoreboard_title")
            color: GamePalette.textOnPaper
            font.pixelSize: GamePalette.screenTitle
        }

        PlainText {
            anchors.right: parent.right
            anchors.rightMargin: 160
            y: 34
            height: 56
            text: root.settings.join("  ·  ")
            color: GamePalette.quietTextOnPaper
        }

        CloseButton {
            onClicked: root.closePressed()
        }

        Row {
            x: 160
            y: 104

            Repeater {
                model: root.players

                Item {
                    required property string name
                    required property string chips
                    required property string userId

                    width: 340
                    height: 112

                    PlayerPortrait {
                        x: 20
                        anchors.verticalCenter: parent.verticalCenter
                        width: 84
                        userId: parent.userId
                        frame: "gold"
                    }

                    PlainText {
                        x: 124
                        y: 14
                        width: 210
                        height: 40
                        text: parent.name
                        color: GamePalette.textOnPaper
                        font.weight: Font.Black
                        elide: Text.ElideRight
                    }

                    PlainText {
                        x: 124
                        y: 54
                        height: 36
                        text: parent.chips
                        color: GamePalette.quietTextOnPaper
                    }

                    Cell { // heads the column of penalties
                        x: 170
                        y: 94
                        width: 170
                        height: 30
                        text: qsTrId("ui_scoreboard_penalty")
                        color: GamePalette.badOnPaper
                        font.pixelSize: GamePalette.caption
                    }
                }
            }
        }

        Column {
            x: 40
            y: 228

            Repeater {
                id: rounds

                model: root.rows

                Item {
                    id: row

                    required property int number
                    required property var scores
                    required property var penalties

                    width: 1520
                    height: 56

                    Rectangle {
                        anchors.fill: parent
                        anchors.margins: 2
                        radius: 12
                        color: row.number % 2 ? "#14C08A3E" : "transparent"
                    }

                    Cell {
                        y: 4
                        width: 100
                        text: row.number
                        color: GamePalette.quietTextOnPaper
                    }

                    Repeater {
                        model: row.scores

                        Row {
                            id: cell

                            required property int index
                            required property string modelData

                            x: 120 + 340 * index
                            y: 4

                            Cell {
                                width: 170
                                text: cell.modelData
                                font.weight: Font.Black
                            }

                            Cell {
                                width: 170
                                text: row.penalties[cell.index]
                                color: GamePalette.badOnPaper
                            }
                        }
                    }
                }
            }
        }

        PaperRow {
            x: 40
            y: parent.height - 108
            width: 1520
            height: 72
            marked: true

            Cell {
                x: 10
                y: 12
                width: 110
                text: qsTrId("ui_scoreboard_total")
                fontSizeMode: Text.HorizontalFit
            }

            Repeater {
                model: root.totals

                Cell {
                    required property int index
                    required property string modelData
                    readonly property int columns: 4 / root.totals.length

                    x: 120 + 340 * columns * index
                    y: 12
                    width: 340 * columns
                    text: modelData
                    font.pixelSize: GamePalette.amount
                    font.weight: Font.Black
                }
            }
        }
    }
}
