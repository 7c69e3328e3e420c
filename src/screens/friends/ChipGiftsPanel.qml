pragma ComponentBehavior: Bound

import QtQuick
import Okey.Engine
import Okey.Friends

ChipGiftsView {
    id: root

    anchors.fill: parent

    Veil {}

    PaperSheet {
        id: sheet

        anchors.centerIn: parent
        width: 1480
        height: Math.min(root.height - 128, 1120)

        GamePanel {
            id: summary

            readonly property int giftTop: root.vipGrade > 0 ? 80 : (height - 420) / 2

            x: 32
            y: 32
            width: 520
            height: parent.height - 76

            ArtPicture {
                anchors.horizontalCenter: parent.horizontalCenter
                y: summary.giftTop - 76
                width: 420
                height: 420
                art: "ui/light/rays-gold"
                opacity: 0.5
            }

            ArtPicture {
                anchors.horizontalCenter: parent.horizontalCenter
                y: summary.giftTop
                width: 260
                height: 260
                art: "ui/icons/gift"
            }

            // What the player's VIP grade adds to each gift.
            Column {
                x: 32
                y: 384
                width: parent.width - 64
                visible: root.vipGrade > 0
                spacing: 16

                AmountRow {
                    anchors.horizontalCenter: parent.horizontalCenter
                    spacing: 16
                    size: 96
                    art: root.vipGrade > 0 ? "social/vip/vip-" + root.vipGrade : ""
                    text: root.vipBonus
                    color: GamePalette.gold
                    fontSize: 72
                }

                TitleText {
                    anchors.horizontalCenter: parent.horizontalCenter
                    text: root.vipName
                }

                Paragraph {
                    width: parent.width
                    text: root.vipText
                    color: GamePalette.quietTextOnDark
                    font.pixelSize: 26
                    lineHeight: 1.1
                }
            }

            GameButton {
                anchors.bottom: parent.bottom
                anchors.bottomMargin: 32
                x: 32
                width: parent.width - 64
                height: 128
                enabled: root.hasGifts && list.count > 0
                text: qsTrId("ui_friends_collect_and_send")
                onClicked: root.allPressed()
            }
        }

        TitleText {
            x: 592
            y: 36
            height: 72
            text: qsTrId("ui_friends_title")
            color: GamePalette.textOnPaper
            font.pixelSize: GamePalette.screenTitle
        }

        CloseButton {
            onClicked: root.closePressed()
        }

        ScrollList {
            id: list

            x: 592
            y: 124
            width: parent.width - x - 40
            height: parent.height - y - 44
            spacing: 12
            hint: qsTrId("ui_friends_empty")
            model: root.friends

            delegate: PaperRow {
                id: row

                required property string userId
                required property string name
                required property string gift
                required property bool mayGive
                required property bool isGiven
                readonly property bool isWaiting: gift === "collect"

                width: list.rowWidth
                height: 112

                PlayerPortrait {
                    x: 24
                    anchors.verticalCenter: parent.verticalCenter
                    width: 80
                    userId: row.userId
                }

                PlainText {
                    x: 128
                    width: parent.width - 128 - 400
                    height: parent.height
                    text: row.name
                    color: GamePalette.textOnPaper
                    elide: Text.ElideRight
                    fontSizeMode: Text.HorizontalFit
                    minimumPixelSize: 26
                    font.pixelSize: 32
                }

                GameButton {
                    property string pressedFor // the rows may change places during a press

                    anchors.right: parent.right
                    anchors.rightMargin: 16
                    anchors.verticalCenter: parent.verticalCenter
                    width: 360
                    height: 88
                    visible: row.gift
                    enabled: row.mayGive
                    kind: row.isWaiting ? "gold" : "paper"
                    symbol: row.isGiven ? Symbols.done : Symbols.gift
                    text: qsTrId(row.isWaiting ? "chip_collect" : "chip_send").replace("{0}", Amounts.digits(root.giftChips))
                    onIsDownChanged: {
                        if (isDown)
                            pressedFor = row.userId;
                    }
                    onClicked: {
                        if (pressedFor !== row.userId)
                            return;
                        if (row.isWaiting)
                            root.collectPressed(row.userId);
                        else
                            root.sendPressed(row.userId);
                    }
                }
            }
        }
    }

    PopIn {
        content: sheet
    }
}
