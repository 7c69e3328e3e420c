import QtQuick
import Okey.Engine
import Okey.Campaigns

// The hostess says a last word when a specially chosen player wants to leave the offer.
Item {
    id: root

    property var sheet // see OfferView

    signal accepted

    SoftShadow {
        size: "large"
    }

    StretchPicture {
        anchors.fill: parent
        art: "store/offer-frame-ruby"
        margin: 45
    }

    ArtPicture {
        x: 20
        y: 20
        width: 600
        height: 600
        art: "ui/light/rays-gold"
        opacity: 0.5
    }

    ArtPicture {
        x: 24
        y: parent.height - 14 - height
        width: 624
        height: 728
        art: root.visible ? "table/hostess/hostess-explaining" : "" // loaded only when it is needed
    }

    Column {
        x: 680
        y: 56 + (350 - height) / 2
        width: 580
        spacing: 20

        AmountRow {
            anchors.horizontalCenter: parent.horizontalCenter
            spacing: 16
            size: 96
            art: root.sheet.currency
            text: root.sheet.amount
            color: GamePalette.gold
            fontSize: 76
        }

        Paragraph {
            width: parent.width
            text: root.sheet.farewell
            font.pixelSize: GamePalette.cardTitle
            lineHeight: 1.15
        }
    }

    GameButton {
        x: 700
        y: 424
        width: 560
        height: 160
        text: qsTrId("buy_button_title")
        onClicked: root.accepted()
    }
}
