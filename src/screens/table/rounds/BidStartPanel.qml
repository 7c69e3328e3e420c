pragma ComponentBehavior: Bound

import QtQuick
import Okey.Engine
import Okey.Table

// The game that is about to start, and the bids for the first turn: the most tickets win it. The players stay in sight.
GameStartView {
    id: root

    readonly property bool hasBids: bids.length > 0
    readonly property int saved: commission ? 0 : 44 // height of the missing line with the commission
    readonly property color headColor: stage > 0 ? GamePalette.textOnDark : GamePalette.textOnPaper

    anchors.fill: parent
    takesPresses: false

    PaperSheet {
        id: content

        anchors.horizontalCenter: parent.horizontalCenter
        y: (parent.height - 1080) / 2 + 150
        width: 1000
        height: (root.hasBids ? 632 : 400) - root.saved

        StretchPicture {
            x: 24
            y: 18
            width: parent.width - 48
            height: 140
            visible: root.stage > 0
            art: "ui/cards/card-tournament"
            margin: 78 // so that the whole glow is drawn
        }

        TitleText {
            anchors.horizontalCenter: parent.horizontalCenter
            y: 32
            text: root.stage > 0 ? qsTrId("x_stage_reward").replace("{0}", root.stage) : qsTrId("ui_start_title")
            color: root.headColor
        }

        AmountRow {
            anchors.horizontalCenter: parent.horizontalCenter
            y: root.stage > 0 ? 72 : 80
            visible: root.stake
            spacing: 16
            size: 72
            text: root.stake
            color: root.headColor
            fontSize: GamePalette.heroButton
        }

        Row {
            anchors.horizontalCenter: parent.horizontalCenter
            y: 166
            spacing: 12

            Repeater {
                model: root.settings

                PaperRow {
                    required property string modelData

                    width: 216
                    height: 60
                    margin: 24

                    PlainText {
                        anchors.centerIn: parent
                        text: parent.modelData
                        color: GamePalette.textOnPaper
                    }
                }
            }
        }

        PlainText {
            anchors.horizontalCenter: parent.horizontalCenter
            y: 234
            height: 32
            text: root.commission
            color: GamePalette.quietTextOnPaper
            font.pixelSize: GamePalette.caption
        }

        StretchPicture {
            x: 40
            y: 284 - root.saved
            width: parent.width - 80
            height: 230
            visible: root.hasBids
            art: "ui/controls/field"
            margin: 32

            PlainText {
                anchors.horizontalCenter: parent.horizontalCenter
                y: 14
                height: 40
                text: qsTrId("ui_start_bid_title")
                color: GamePalette.textOnPaper
                font.pixelSize: GamePalette.row
            }

            Row {
                anchors.horizontalCenter: parent.horizontalCenter
                y: 70
                spacing: 20

                Repeater {
                    model: root.bids

                    GameButton {
                        id: bid

                        required property int index
                        required property int modelData
                        readonly property bool isChosen: index === root.chosenBid
                        readonly property bool isNarrow: width < 160

                        width: Math.min(204, 860 / root.bids.length - 20)
                        height: 128
                        enabled: index < root.payableBids
                        takesInput: root.chosenBid < 0
                        kind: isChosen ? "gold" : "paper"
                        selected: isChosen
                        pressed: isDown || root.chosenBid >= 0 && !isChosen
                        opacity: pressed ? 0.6 : 1
                        onClicked: root.bidChosen(index)

                        Grid {
                            anchors.centerIn: parent
                            anchors.verticalCenterOffset: bid.pressed ? 2 : -4
                            columns: bid.isNarrow ? 1 : 2
                            columnSpacing: bid.modelData ? 12 : 0
                            horizontalItemAlignment: Grid.AlignHCenter

                            ArtPicture {
                                width: bid.isNarrow ? 60 : 72
                                height: width
                                visible: bid.modelData
                                opacity: bid.enabled ? 1 : 0.5
                                art: "ui/icons/ticket"
                            }

                            PlainText {
                                width: bid.isNarrow ? bid.width - 16 : implicitWidth
                                height: bid.isNarrow && bid.modelData ? 44 : 72
                                text: bid.modelData || qsTrId("no_bid_pascal")
                                horizontalAlignment: Text.AlignHCenter
                                wrapMode: Text.WordWrap
                                color: bid.textColor
                                font.pixelSize: bid.modelData ? GamePalette.largeButton : GamePalette.smallButton
                                font.weight: Font.Black
                            }
                        }
                    }
                }
            }
        }

        StartStatus {
            anchors.horizontalCenter: parent.horizontalCenter
            y: parent.height - 98
            seconds: root.seconds
            status: root.status
        }

        PopIn {
            content: content
        }
    }
}
