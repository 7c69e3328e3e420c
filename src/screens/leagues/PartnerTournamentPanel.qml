import QtQuick
import Okey.Engine
import Okey.Leagues

// The title stands on an arc above the paper.
PartnerTournamentView {
    id: root

    anchors.fill: parent

    Veil {}

    PaperSheet {
        id: paper

        anchors.centerIn: parent
        width: 1100
        height: 760

        Repeater {
            model: root.title ? [Qt.rgba(0, 0, 0, 0.35), GamePalette.textOnPaper] : []

            WarpedText {
                required property int index
                required property color modelData

                anchors.horizontalCenter: parent.horizontalCenter
                y: 60 - 4 * index
                text: root.title
                color: modelData
                curve: [0, 2, 0]
                curveScale: text.length / 3
                font.pixelSize: GamePalette.heroButton
            }
        }

        Paragraph {
            x: 90
            y: root.title ? 170 : 70
            width: parent.width - 180
            height: (links.visible ? links.y : action.y) - y - 24
            text: root.message
            color: GamePalette.quietTextOnPaper
            fontSizeMode: Text.Fit
            minimumPixelSize: GamePalette.caption
            font.pixelSize: GamePalette.message
            font.weight: Font.Medium
            lineHeight: 1.18
        }

        Column {
            id: links

            anchors.horizontalCenter: parent.horizontalCenter
            y: 400
            visible: root.link
            spacing: 12

            PlainText {
                anchors.horizontalCenter: parent.horizontalCenter
                text: root.linkTitle
                color: GamePalette.textOnPaper
            }

            GameButton {
                anchors.horizontalCenter: parent.horizontalCenter
                kind: "plum"
                text: root.link
                onClicked: root.linkPressed()
            }
        }

        GameButton {
            id: action

            anchors.horizontalCenter: parent.horizontalCenter
            y: parent.height - 180
            width: Math.max(420, implicitWidth)
            height: 120
            visible: root.action
            text: root.action
            onClicked: root.actionPressed()
        }

        CloseButton {
            onClicked: root.closePressed()
        }

        PopIn {
            content: paper
            rightButton: action
        }
    }
}
