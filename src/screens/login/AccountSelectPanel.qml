pragma ComponentBehavior: Bound

import QtQuick
import Okey.Engine
import Okey.Login

AccountSelectView {
    id: root

    anchors.fill: parent

    Veil {}

    PaperSheet {
        id: paper

        anchors.centerIn: parent
        width: 1080
        height: 720

        PopIn {
            content: paper
        }

        Paragraph {
            x: 90
            y: 56
            width: parent.width - 180
            height: 100
            text: qsTrId("ui_account_choose_text")
            color: GamePalette.textOnPaper
            font.pixelSize: GamePalette.message
        }

        Row {
            anchors.horizontalCenter: parent.horizontalCenter
            y: 184
            spacing: 32

            Repeater {
                model: root.accounts

                ButtonView {
                    id: account

                    required property int index
                    required property string name
                    required property string chips
                    required property int level

                    width: 440
                    height: 456
                    scale: isDown ? 0.98 : 1
                    onClicked: root.accountPressed(index)

                    SoftShadow {}

                    StretchPicture {
                        anchors.fill: parent
                        art: "ui/cards/card-" + (account.index === 0 ? "classic" : "vip")
                        margin: 52
                    }

                    PlayerPortrait {
                        anchors.horizontalCenter: parent.horizontalCenter
                        y: 44
                        width: 176
                        portrait: "default"
                        level: account.level
                    }

                    TitleText {
                        x: 24
                        y: 264
                        width: parent.width - 48
                        text: account.name
                        elide: Text.ElideRight
                        horizontalAlignment: Text.AlignHCenter
                        font.pixelSize: GamePalette.cardTitle
                    }

                    AmountPill {
                        anchors.horizontalCenter: parent.horizontalCenter
                        y: 340
                        amount: account.chips
                    }
                }
            }
        }
    }
}
