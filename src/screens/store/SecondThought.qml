import QtQuick
import Okey.Engine

// After a cancelled purchase the product's card is shown once more: the hostess stands on the other half of the screen.
Item {
    id: root

    property Item card // the product's card below this item
    property point corner
    readonly property bool isOnRight: corner.x + (card?.width ?? 0) / 2 >= width / 2

    signal pressed(string product)
    signal closed

    Veil {
        id: veil
    }

    ButtonView { // closes it: everything beside the card
        anchors.fill: veil
        onClicked: root.closed()
    }

    ArtPicture {
        id: hostess

        x: root.isOnRight ? 60 : root.width - width - 60
        y: root.height - height
        width: 480
        height: 560
        art: "table/hostess/hostess-explaining"
        mirror: !root.isOnRight // so that the hostess points at the card
    }

    SpeechBubble {
        x: root.isOnRight ? hostess.x + 60 : hostess.x + hostess.width - width - 60
        y: hostess.y - height + 40
        width: 520
        side: root.isOnRight ? "left" : "right"
        text: qsTrId("ui_store_cancelled_text")
    }

    StoreCard {
        x: root.corner.x
        y: root.corner.y
        width: root.card?.width ?? 0
        height: root.card?.height ?? 0
        product: root.card?.product ?? ""
        art: root.card?.art ?? ""
        usual: root.card?.usual ?? ""
        amount: root.card?.amount ?? ""
        better: root.card?.better ?? ""
        points: root.card?.points ?? ""
        price: root.card?.price ?? ""
        isFavourite: root.card?.isFavourite ?? false
        onPressed: product => root.pressed(product)
    }

    ArtPicture {
        id: hand

        property real reach: 0

        x: root.corner.x + (root.card?.width ?? 0) * 0.74 // covers the card beside its price
        y: root.corner.y + (root.card?.height ?? 0) - 78 + reach
        width: 104
        height: 119
        art: "table/signs/pointer-hand"

        SequentialAnimation on reach {
            running: root.visible
            loops: Animation.Infinite

            NumberAnimation { to: 16; duration: 400; easing.type: Easing.InOutSine }
            NumberAnimation { to: 0; duration: 400; easing.type: Easing.InOutSine }
        }
    }
}
