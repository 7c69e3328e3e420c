import QtQuick
import Okey.Engine
import Okey.Store

StoreView {
    id: root

    readonly property bool areTickets: section === 1
    readonly property bool hasCards: section < 2
    readonly property int columns: areTickets ? 3 : 4
    readonly property real cardWidth: (cards.width - (columns - 1) * 20) / columns

    anchors.fill: parent
    coversScreen: true
    messageTop: 136 // below the tabs
    onVipChanged: (points, required) => vip.showAt(points, required)

    EveningScreen {
        title: qsTrId("ui_store_title")
        onBack: root.closePressed()
    }

    StoreTabs {
        x: 440
        y: 24
        mostWidth: amounts.x - x - 32
        tabs: root.tabs
        section: root.section
        enabled: !root.isBusy
        onChosen: section => root.openTab(section)
    }

    Row {
        id: amounts

        anchors.right: parent.right
        anchors.rightMargin: 48
        y: 36
        spacing: 20

        AmountPill {
            amount: root.chips
        }

        AmountPill {
            picture: "ui/icons/ticket"
            amount: root.tickets
        }
    }

    Item {
        id: place

        y: 152
        width: root.width
        height: root.height - 200

        GamePanel {
            x: 48
            width: 440
            height: parent.height
            visible: root.hasCards

            Item {
                y: (parent.height - 880) / 3
                width: parent.width

                ArtPicture {
                    anchors.horizontalCenter: parent.horizontalCenter
                    y: 6
                    width: 420
                    height: 420
                    art: "ui/light/rays-gold"
                    opacity: 0.5
                }

                ArtPicture {
                    anchors.horizontalCenter: parent.horizontalCenter
                    y: 76
                    width: 260
                    height: 260
                    visible: root.vipGrade > 0
                    art: "social/vip/vip-" + Math.max(1, root.vipGrade)
                }

                TitleText {
                    anchors.horizontalCenter: parent.horizontalCenter
                    y: 360
                    text: root.vipName
                    color: GamePalette.gold
                    font.pixelSize: GamePalette.screenTitle
                }

                VipLine {
                    id: vip

                    x: 40
                    y: 446
                    width: parent.width - 80
                    visible: root.vipGrade > 0 && root.hasVipExtras
                }

                Paragraph {
                    x: 24
                    y: 430
                    width: parent.width - 48
                    height: 60
                    visible: !root.hasVipExtras
                    text: qsTrId("ui_store_sale")
                    color: GamePalette.quietTextOnDark
                    font.pixelSize: GamePalette.caption
                }

                GameButton {
                    x: 32
                    y: 520
                    width: parent.width - 64
                    visible: Screens.has("VipCenterVisit")
                    enabled: !root.isBusy
                    kind: "plum"
                    text: qsTrId("ui_vip_title")
                    onClicked: root.vipPressed()
                }
            }

            GameButton {
                x: 32
                y: parent.height - 160
                width: parent.width - 64
                height: 128
                visible: root.hasOffers
                enabled: root.areOffersOpen && !root.isBusy
                text: qsTrId("ui_store_free_offers")
                onClicked: root.offersPressed()

                CountBadge {
                    x: parent.width - width + 8
                    y: -18
                    visible: root.offersBadge
                    kind: "points"
                    text: root.offersBadge
                }
            }
        }

        LoadingSign {
            anchors.centerIn: cards
            visible: root.hasCards && root.isWaiting
            text: qsTrId("iap_social_package_buy_button_loading")
        }

        Grid {
            id: cards

            x: 512
            width: root.width - x - 48
            height: parent.height
            visible: root.hasCards
            enabled: !root.isBusy
            columns: root.columns
            spacing: 20

            Repeater {
                id: products

                model: root.products

                StoreCard {
                    width: root.cardWidth
                    height: (place.height - cards.spacing) / 2
                    onPressed: product => root.productPressed(product)
                }
            }
        }

        Loader {
            x: 48
            width: root.width - 96
            height: parent.height
            active: root.section === 2
            sourceComponent: PackageOffer {
                pack: root.socialPackage
                countdown: root.countdown
                isBusy: root.isBusy
                onPressed: root.packagePressed()
            }
        }

        Loader {
            x: 240
            y: 60
            width: root.width - 480
            height: parent.height - 120
            active: root.section > 2
            sourceComponent: BrandCode {
                brand: root.section
                text: root.brandText
                hasLink: root.hasBrandLink
                isBusy: root.isBusy
                onSent: code => root.codeSent(code)
                onLinkPressed: root.linkPressed()
            }
        }
    }

    Loader {
        anchors.fill: parent
        active: root.promptedProduct
        sourceComponent: SecondThought {
            card: {
                for (let i = 0; i < products.count; ++i) {
                    if (products.itemAt(i).product === root.promptedProduct)
                        return products.itemAt(i);
                }
                return null;
            }
            corner: Qt.point(cards.x + (card?.x ?? 0), place.y + (card?.y ?? 0))
            onPressed: product => root.productPressed(product)
            onClosed: root.promptClosed()
        }
    }
}
