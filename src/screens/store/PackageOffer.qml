pragma ComponentBehavior: Bound

import QtQuick
import Okey.Engine

// The Social Pack: what it brings, and its price or the time until it ends.
GamePanel {
    id: root

    required property var pack
    required property var countdown
    property bool isBusy: false

    signal pressed

    ArtPicture {
        x: 120
        anchors.verticalCenter: parent.verticalCenter
        width: 740
        height: 629
        art: "store/social-package"
    }

    Column {
        id: offer

        x: 930
        anchors.verticalCenter: parent.verticalCenter
        width: root.width - x - 80
        spacing: 36

        TitleText {
            width: parent.width
            text: root.pack.title
            color: root.pack.isActive ? GamePalette.gold : GamePalette.textOnDark
            font.pixelSize: GamePalette.screenTitle
            fontSizeMode: Text.HorizontalFit
            minimumPixelSize: 32
        }

        Repeater {
            model: [
                { picture: "ui/icons/tea", text: qsTrId("ui_store_package_opens"), detail: "" },
                { picture: "ui/icons/experience-star", text: root.pack.boost, detail: "" },
                { picture: root.pack.giftPicture, text: root.pack.gift, detail: root.pack.giftDescription }
            ]

            Row {
                id: line

                required property var modelData

                spacing: 24

                ArtPicture {
                    width: 84
                    height: 84
                    art: line.modelData.picture
                }

                Column {
                    anchors.verticalCenter: parent.verticalCenter
                    spacing: 8
                    width: offer.width - 108

                    PlainText {
                        width: parent.width
                        text: line.modelData.text
                        font.pixelSize: GamePalette.amount
                        font.weight: Font.Black
                        wrapMode: Text.WordWrap
                    }

                    PlainText {
                        width: parent.width
                        visible: text
                        text: line.modelData.detail
                        color: GamePalette.quietTextOnDark
                        wrapMode: Text.WordWrap
                    }
                }
            }
        }

        GameButton {
            width: 560
            height: 128
            visible: !root.pack.isActive
            enabled: root.pack.canBuy && !root.isBusy
            text: root.pack.price
            onClicked: root.pressed()
        }

        Column {
            visible: root.pack.isActive
            spacing: 16

            PlainText {
                text: root.pack.countdownTitle
                font.pixelSize: GamePalette.row
            }

            Row {
                spacing: 20

                Repeater {
                    model: [qsTrId("days"), qsTrId("hours"), qsTrId("minutes"), qsTrId("second_abbrv")]

                    StretchPicture {
                        id: part

                        required property int index
                        required property string modelData

                        width: 132
                        height: 132
                        art: "ui/panels/list-row-evening"
                        margin: 28

                        PlainText {
                            anchors.horizontalCenter: parent.horizontalCenter
                            y: 14
                            text: root.countdown[part.index]
                            color: GamePalette.gold
                            font.pixelSize: GamePalette.heroButton
                            font.weight: Font.Black
                        }

                        PlainText {
                            anchors.horizontalCenter: parent.horizontalCenter
                            y: 88
                            text: part.modelData
                            color: GamePalette.quietTextOnDark
                            font.pixelSize: GamePalette.caption
                        }
                    }
                }
            }
        }
    }
}
