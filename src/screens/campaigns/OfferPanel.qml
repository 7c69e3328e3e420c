pragma ComponentBehavior: Bound

import QtQuick
import Okey.Engine
import Okey.Campaigns

// An offer of the store for a short time: one product with its picture, or several cards.
OfferView {
    id: root

    readonly property bool isPaid: root.extras
    readonly property bool isSingle: root.sheet.product
    readonly property bool isFarewell: root.saysFarewell && !root.isPaid

    anchors.fill: parent
    onIsFarewellChanged: popIn.restart()

    Veil {}

    PaperSheet {
        id: paper

        anchors.centerIn: parent
        width: root.isSingle ? 1320 : Math.max(1000, Math.min(cards.contentWidth + 160, 1560))
        height: 640
        visible: !root.isFarewell

        ArtPicture {
            x: 20
            width: 640
            height: 640
            visible: root.isSingle
            art: "ui/light/glow-gold"
        }

        ArtPicture {
            x: 10
            y: 40
            width: 680
            height: 560
            visible: root.isSingle
            art: root.isPaid ? "store/gift-open" : root.sheet.art
        }

        ArtPicture {
            x: 490
            y: 44
            width: 200
            height: 200
            visible: root.isSingle && root.sheet.badge && !root.isPaid
            art: visible ? root.sheet.badge : ""

            PlainText {
                anchors.centerIn: parent
                text: root.sheet.discount
                font.pixelSize: 64
                font.weight: Font.Black
            }

            CountBadge {
                anchors.horizontalCenter: parent.horizontalCenter
                y: 172
                visible: text
                kind: "offer"
                text: root.sheet.duration
            }
        }

        Column {
            x: 700
            y: 48 + (330 - height) / 2
            width: 560
            visible: root.isSingle
            spacing: 12

            PlainText {
                width: parent.width
                visible: text && !root.isPaid
                text: root.sheet.name
                color: GamePalette.quietTextOnPaper
                elide: Text.ElideRight
                horizontalAlignment: Text.AlignHCenter
                font.pixelSize: GamePalette.message
            }

            TitleText {
                width: parent.width
                text: root.sheet.title
                color: GamePalette.textOnPaper
                fontSizeMode: Text.HorizontalFit
                horizontalAlignment: Text.AlignHCenter
                font.pixelSize: GamePalette.screenTitle
            }

            Paragraph {
                width: parent.width
                visible: text
                text: root.isPaid ? qsTrId("ui_offer_extra_chips") + ": " + root.extras : root.sheet.info
                color: GamePalette.quietTextOnPaper
                font.pixelSize: root.isPaid ? GamePalette.message : GamePalette.playerName
            }

            PlainText {
                width: parent.width
                visible: root.isPaid
                text: qsTrId("ui_offer_total")
                color: GamePalette.quietTextOnPaper
                horizontalAlignment: Text.AlignHCenter
                font.pixelSize: GamePalette.message
            }

            PlainText {
                anchors.horizontalCenter: parent.horizontalCenter
                visible: text && !root.isPaid
                text: root.sheet.usual
                color: GamePalette.quietTextOnPaper
                font.pixelSize: GamePalette.message
                font.strikeout: true
            }

            Row {
                anchors.horizontalCenter: parent.horizontalCenter
                spacing: 16

                ArtPicture {
                    width: 88
                    height: 88
                    art: root.sheet.currency
                }

                PlainText {
                    height: 88
                    text: root.isPaid ? root.total : root.sheet.amount
                    color: GamePalette.textOnPaper
                    font.pixelSize: text.length > 11 || gift.visible ? 56 : 76
                    font.weight: Font.Black
                }

                AmountRow {
                    id: gift
                    leftPadding: 16
                    visible: root.sheet.tickets
                    spacing: 16
                    size: 88
                    art: "ui/icons/ticket"
                    text: root.sheet.tickets
                    color: GamePalette.textOnPaper
                    fontSize: 56
                }
            }
        }

        PlainText {
            x: 700
            y: 390
            width: 560
            visible: root.isSingle && !root.isPaid
            text: root.sheet.oldPrice
            color: GamePalette.quietTextOnPaper
            horizontalAlignment: Text.AlignHCenter
            font.pixelSize: GamePalette.message
            font.strikeout: true
        }

        GameButton {
            x: 700
            y: 440
            width: 560
            height: 160
            visible: root.isSingle
            enabled: !root.isPaying
            text: root.isPaid ? qsTrId("collect") : root.sheet.price
            onClicked: root.isPaid ? root.collectPressed() : root.buyPressed(root.sheet.product)
        }

        ArtPicture {
            x: -64
            y: -72
            width: 232
            height: 232
            visible: !root.isSingle
            art: visible ? root.sheet.art : ""
        }

        TitleText {
            x: 176
            y: 48
            width: parent.width - 2 * x
            visible: !root.isSingle
            text: root.sheet.title
            color: GamePalette.textOnPaper
            fontSizeMode: Text.HorizontalFit
            horizontalAlignment: Text.AlignHCenter
            font.pixelSize: GamePalette.screenTitle
        }

        ScrollList {
            id: cards

            x: Math.max(24, (parent.width - contentWidth) / 2 - leftMargin)
            y: 136
            width: parent.width - 2 * x
            height: 480
            visible: !root.isSingle
            leftMargin: 24
            rightMargin: 24
            orientation: ListView.Horizontal
            spacing: 20
            model: root.cards
            delegate: StoreCard {
                required product
                required art
                required usual
                required amount
                required better
                required points
                required price
                required usualPrice
                required isFavourite

                transform: Translate { y: 24 }
                width: 344
                height: 424
                enabled: !root.isPaying
                onPressed: product => root.buyPressed(product)
            }
        }
    }

    OfferFarewell {
        anchors.fill: paper
        scale: paper.scale
        visible: root.isFarewell
        sheet: root.sheet
        enabled: !root.isPaying
        onAccepted: root.buyPressed(root.sheet.product)
    }

    Item {
        anchors.fill: paper
        scale: paper.scale

        Rectangle {
            anchors.horizontalCenter: parent.horizontalCenter
            y: -40
            width: time.width + 64
            height: 80
            visible: root.timeLeft
            radius: 36
            color: GamePalette.night
            border {
                width: 4
                color: GamePalette.gold
            }

            TimeLeft {
                id: time

                anchors.centerIn: parent
                isLarge: true
                text: root.timeLeft
            }
        }

        CloseButton {
            enabled: !root.isPaying
            onClicked: root.closePressed()
        }
    }

    PopIn {
        id: popIn

        content: paper
    }
}
