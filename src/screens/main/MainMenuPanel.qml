pragma ComponentBehavior: Bound

import QtQuick
import Okey.Engine
import Okey.Screens.Main

MainMenuView {
    id: root

    anchors.fill: parent

    ArtPicture {
        anchors.centerIn: parent
        width: 2400
        height: Math.max(1080, root.height)
        fillMode: Image.PreserveAspectCrop
        art: "ui/scenes/evening-town"
    }

    // The player, and what he owns.
    PlayerPortrait {
        x: 48
        y: 20
        width: 104
        portrait: root.user.portrait
    }

    TitleText {
        x: 172
        y: 22
        height: 44
        text: root.user.name
    }

    ProgressLine {
        x: 190
        y: 80
        width: 308
        height: 28
        share: root.user.progress

        ArtPicture {
            x: -30
            y: -14
            width: 56
            height: 56
            art: "social/stars/level-star-gold"

            PlainText {
                anchors.centerIn: parent
                text: root.user.level
                font.pixelSize: GamePalette.caption
                font.weight: Font.Black
            }
        }
    }

    Row {
        anchors.right: parent.right
        anchors.rightMargin: 48
        y: 16
        spacing: 20

        AmountPill {
            anchors.verticalCenter: parent.verticalCenter
            amount: root.user.chips
            canBuy: true
        }

        AmountPill {
            anchors.verticalCenter: parent.verticalCenter
            picture: "ui/icons/ticket"
            amount: root.user.tickets
            canBuy: true
        }

        RoundButton {
            kind: "gold"
            symbol: Symbols.shop
        }

        RoundButton {
            symbol: Symbols.mail
        }

        RoundButton {
            symbol: Symbols.settings
        }
    }

    Row {
        anchors.horizontalCenter: parent.horizontalCenter
        y: 190 + (root.height - 1080) / 2
        spacing: 20

        Repeater {
            model: root.modes

            ModeCard {
                required property int type
                required property string look
                required title
                required players

                mode: look
                onClicked: root.open(type)
            }
        }
    }

    GameButton {
        anchors.horizontalCenter: parent.horizontalCenter
        anchors.bottom: parent.bottom
        anchors.bottomMargin: 60
        width: 696
        height: 160
        text: qsTrId("ui_menu_play_now")
        symbol: Symbols.play
        onClicked: root.playNow()
    }
}
