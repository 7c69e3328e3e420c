import QtQuick
import Okey.Engine
import Okey.Table

FriendRequestView {
    id: root

    anchors.fill: parent

    Veil {}

    PaperPopup {
        id: paper

        anchors.centerIn: parent
        height: 600
        canBeClosed: false
        symbol: Symbols.addFriend
        sealColor: "green"
        mainAnswer: qsTrId("ui_popup_accept")
        otherAnswer: qsTrId("ui_popup_decline")
        onMainAnswerClicked: root.answered(true)
        onOtherAnswerClicked: root.answered(false)

        PlayerPortrait {
            x: 90
            y: 130
            width: 180
            userId: root.userId
            level: root.level
        }

        TitleText {
            x: 320
            y: 104
            width: 560
            text: root.name
            color: GamePalette.textOnPaper
            elide: Text.ElideRight
            fontSizeMode: Text.HorizontalFit
            minimumPixelSize: GamePalette.panelTitle
            font.pixelSize: GamePalette.screenTitle
        }

        PlainText {
            x: 320
            y: 182
            width: 560
            text: "\u2068" + root.name + "\u2069" + qsTrId("friend_request_incoming") // an Arabic name turns only itself
            color: GamePalette.quietTextOnPaper
            font.pixelSize: GamePalette.row
            wrapMode: Text.WordWrap
        }

        Row {
            x: 320
            y: 270
            spacing: 10

            ArtPicture {
                anchors.bottom: parent.bottom
                width: 44
                height: 44
                art: "ui/icons/chip"
            }

            PlainText {
                anchors.bottom: parent.bottom
                height: 44
                text: root.chips
                color: GamePalette.textOnPaper
                font.pixelSize: GamePalette.amount
                font.weight: Font.Black
            }

            Item {
                width: 40
                height: 44
            }

            Column {
                anchors.bottom: parent.bottom
                spacing: 4

                PlainText {
                    text: qsTrId("ui_profile_member_since")
                    color: GamePalette.quietTextOnPaper
                    font.pixelSize: GamePalette.caption
                }

                PlainText {
                    text: root.joinDate
                    color: GamePalette.quietTextOnPaper
                    font.pixelSize: GamePalette.row
                }
            }
        }

        PopIn {
            content: paper
            leftButton: paper.leftButton
            rightButton: paper.rightButton
        }
    }
}
