import QtQuick
import Okey.Engine
import Okey.Login

LegalView {
    id: root

    anchors.fill: parent

    Veil {}

    PaperSheet {
        id: paper

        anchors.centerIn: parent
        width: 1080
        height: 620

        PopIn {
            content: paper
            rightButton: accept
        }

        TitleText {
            anchors.horizontalCenter: parent.horizontalCenter
            y: 64
            text: root.title
            color: GamePalette.textOnPaper
            font.pixelSize: GamePalette.screenTitle
        }

        Paragraph {
            x: 80
            y: 160
            width: parent.width - 160
            text: root.message
            color: GamePalette.quietTextOnPaper
            font.pixelSize: GamePalette.message
            font.weight: Font.Medium
        }

        Row {
            anchors.horizontalCenter: parent.horizontalCenter
            y: 320
            spacing: 24

            GameButton {
                width: 440
                height: 88
                kind: "paper"
                text: root.terms
                onClicked: root.termsPressed()
            }

            GameButton {
                width: 440
                height: 88
                kind: "paper"
                text: root.privacy
                onClicked: root.privacyPressed()
            }
        }

        GameButton {
            id: accept

            anchors.horizontalCenter: parent.horizontalCenter
            y: parent.height - 176
            width: 468
            height: 120
            text: root.accept
            onClicked: root.acceptPressed()
        }
    }
}
