pragma ComponentBehavior: Bound

import QtQuick
import Okey.Engine
import Okey.Campaigns

// The gift of the day, and the amounts that it consists of. A video makes it larger.
DailyBonusView {
    id: root

    readonly property var parts: [
        { picture: "ui/icons/experience-star", text: qsTrId("ui_bonus_level"), chips: root.sheet.level },
        { picture: "ui/icons/heart", text: qsTrId("ui_bonus_friends"), chips: root.sheet.friends }
    ]

    anchors.fill: parent

    Veil {}

    PaperSheet {
        id: paper

        anchors.centerIn: parent
        width: 1480
        height: root.sheet.vipPercent ? 940 : 860

        TitleText {
            anchors.horizontalCenter: parent.horizontalCenter
            y: 40
            text: qsTrId("ui_bonus_title")
            color: GamePalette.textOnPaper
            font.pixelSize: GamePalette.screenTitle
        }

        CloseButton {
            onClicked: root.closePressed()
        }

        ArtPicture {
            x: 40
            y: 112
            width: 560
            height: 560
            art: "ui/light/rays-gold"
        }

        ArtPicture {
            x: 100
            y: 152
            width: 440
            height: 468
            art: "events/daily-chest-open"
        }

        // Drops onto the chest.
        ArtPicture {
            id: badge

            x: 420
            y: 160
            width: 180
            height: 180
            visible: root.sheet.multiplier > 1
            art: visible ? "events/multiplier-orange-" + root.sheet.multiplier : ""
            onVisibleChanged: if (visible) drop.restart()

            SequentialAnimation {
                id: drop

                PropertyAction { target: badge; property: "scale"; value: 0.01 }
                PauseAnimation { duration: 400 }
                ParallelAnimation {
                    NumberAnimation { target: badge; property: "scale"; to: 1; duration: 500; easing.type: Easing.OutBounce }
                    NumberAnimation { target: badge; property: "y"; from: -20; to: 160; duration: 500; easing.type: Easing.OutCirc }
                    NumberAnimation { target: badge; property: "rotation"; from: 0; to: -360; duration: 500 }
                }
                ScriptAction { script: Qt.callLater(root.multiplierLanded) }
            }
        }

        Column {
            x: 640
            y: 124
            spacing: 10

            Row {
                Repeater {
                    model: [
                        { day: "today", text: qsTrId("ui_bonus_today"), chips: root.sheet.today },
                        { day: "next", text: qsTrId("ui_bonus_tomorrow"), chips: root.sheet.tomorrow }
                    ]

                    Item {
                        id: day

                        required property int index
                        required property var modelData

                        width: 388
                        height: 212

                        ArtPicture {
                            width: 156
                            height: 200
                            art: "events/daily-day-" + day.modelData.day

                            ArtPicture {
                                x: 28
                                y: 24
                                width: 100
                                height: 100
                                art: "ui/icons/" + (day.index ? "chip-heap" : "chip-pile")
                                opacity: day.index ? 0.6 : 1
                            }

                            PlainText {
                                x: 28
                                y: 142
                                width: 100
                                height: 40
                                text: day.modelData.chips
                                color: day.index ? GamePalette.quietTextOnPaper : GamePalette.textOnDark
                                fontSizeMode: Text.HorizontalFit
                                horizontalAlignment: Text.AlignHCenter
                                font.weight: Font.Black
                            }
                        }

                        PlainText {
                            x: 176
                            width: 196
                            height: 200
                            text: day.modelData.text
                            color: day.index ? GamePalette.quietTextOnPaper : GamePalette.textOnPaper
                            font.pixelSize: GamePalette.row
                            wrapMode: Text.WordWrap
                        }
                    }
                }
            }

            Repeater {
                model: root.parts

                PaperRow {
                    id: part

                    required property var modelData

                    width: 776
                    height: 84

                    ArtPicture {
                        x: 24
                        y: 10
                        width: 64
                        height: 64
                        art: part.modelData.picture
                    }

                    PlainText {
                        x: 112
                        height: parent.height
                        text: part.modelData.text
                        color: GamePalette.textOnPaper
                        font.pixelSize: GamePalette.row
                    }

                    PlainText {
                        x: parent.width - 32 - width
                        height: parent.height
                        text: part.modelData.chips
                        color: GamePalette.textOnPaper
                        font.pixelSize: GamePalette.amount
                        font.weight: Font.Black
                    }
                }
            }

            PaperRow {
                width: 776
                height: 104
                marked: true

                PlainText {
                    x: 32
                    height: parent.height
                    text: qsTrId("ui_bonus_total")
                    color: GamePalette.textOnPaper
                    font.pixelSize: GamePalette.mediumButton
                    font.weight: Font.Black
                }

                Row {
                    x: parent.width - 32 - width
                    height: parent.height
                    spacing: 12

                    ArtPicture {
                        y: 20
                        width: 64
                        height: 64
                        art: "ui/icons/chip"
                    }

                    PlainText {
                        height: parent.height
                        text: root.sheet.total
                        color: GamePalette.textOnPaper
                        font.pixelSize: 56
                        font.weight: Font.Black
                    }
                }
            }

            Item { // what the VIP grade adds to the sum
                width: 776
                height: 76
                visible: root.sheet.vipPercent

                ArtPicture {
                    x: 20
                    y: 2
                    width: 72
                    height: 72
                    art: root.sheet.vip > 0 ? "social/vip/vip-" + root.sheet.vip : ""
                }

                PlainText {
                    x: 112
                    height: parent.height
                    text: root.sheet.vipName
                    color: GamePalette.textOnPaper
                    font.pixelSize: GamePalette.row
                }

                PlainText {
                    x: parent.width - 32 - width
                    height: parent.height
                    text: root.sheet.vipPercent
                    color: GamePalette.goodOnPaper
                    font.pixelSize: GamePalette.amount
                    font.weight: Font.Black
                }
            }
        }

        GameButton {
            id: video

            x: 64
            y: parent.height - 188
            width: 560
            height: 128
            visible: root.sheet.videoReward
            kind: "gold"
            symbol: Symbols.watch
            text: qsTrId("ui_bonus_claim_video") + " " + root.sheet.videoPercent
            note: qsTrId("x_chip_pascal").replace("{0}", root.sheet.videoReward)
            onClicked: root.videoPressed()
        }

        GameButton {
            id: claim

            x: root.sheet.videoReward ? 640 : (parent.width - width) / 2
            y: parent.height - 188
            width: 776
            height: 128
            text: qsTrId("ui_bonus_claim")
            note: qsTrId("x_chip_pascal").replace("{0}", root.sheet.reward)
            onClicked: root.claimed()
        }

        PopIn {
            content: paper
            leftButton: video
            rightButton: claim
        }
    }
}
