pragma ComponentBehavior: Bound

import QtQuick
import Okey.Engine
import Okey.Campaigns

// What the store sells for a short time: one product with its picture, or several cards.
OfferView {
    id: root

    readonly property bool isPaid: root.extras
    readonly property bool isSingle: root.sheet.product

    anchors.fill: parent

    Veil {}

    PaperSheet {
        id: paper

        anchors.centerIn: parent
        width: root.isSingle ? 1320 : 1560
        height: root.isSingle ? 640 : 760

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
            visible: root.sheet.discount && !root.isPaid
            art: "store/discount-burst-ruby"

            PlainText {
                anchors.centerIn: parent
                text: root.sheet.discount
                font.pixelSize: 64
                font.weight: Font.Black
            }
        }

        Column {
            x: 700
            y: 56
            width: 560
            visible: root.isSingle

            TitleText {
                width: parent.width
                text: root.sheet.title
                color: GamePalette.textOnPaper
                fontSizeMode: Text.HorizontalFit
                horizontalAlignment: Text.AlignHCenter
                font.pixelSize: GamePalette.screenTitle
            }

            PlainText {
                width: parent.width
                topPadding: 12
                visible: text && !root.isPaid
                text: root.saysFarewell ? root.sheet.farewell : root.sheet.info
                color: GamePalette.quietTextOnPaper
                horizontalAlignment: Text.AlignHCenter
                font.pixelSize: GamePalette.playerName
                wrapMode: Text.WordWrap
            }

            PlainText {
                width: parent.width
                topPadding: 24
                visible: root.isPaid
                text: qsTrId("ui_offer_extra_chips") + ": " + root.extras
                color: GamePalette.quietTextOnPaper
                horizontalAlignment: Text.AlignHCenter
                font.pixelSize: GamePalette.message
            }

            PlainText {
                width: parent.width
                topPadding: 12
                visible: root.isPaid
                text: qsTrId("ui_offer_total")
                color: GamePalette.quietTextOnPaper
                horizontalAlignment: Text.AlignHCenter
                font.pixelSize: GamePalette.message
            }

            Row {
                anchors.horizontalCenter: parent.horizontalCenter
                topPadding: 20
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
                    font.pixelSize: text.length > 11 ? 56 : 76
                    font.weight: Font.Black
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

        TitleText {
            anchors.horizontalCenter: parent.horizontalCenter
            y: 56
            visible: !root.isSingle
            text: root.sheet.title
            color: GamePalette.textOnPaper
            font.pixelSize: GamePalette.screenTitle
        }

        ScrollList {
            x: Math.max(48, (parent.width - contentWidth) / 2)
            y: 160
            width: parent.width - 2 * x
            height: 540
            visible: !root.isSingle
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
                required isFavourite

                width: 344
                height: 400
                y: 48
                enabled: !root.isPaying
                onPressed: product => root.buyPressed(product)
            }
        }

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
        content: paper
    }
}
