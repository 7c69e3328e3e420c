import QtQuick
import Okey.Engine
import Okey.Campaigns

IntroductionView {
    id: root

    anchors.fill: parent

    Introduction {
        frame: root.sheet.frame
        title: root.sheet.title
        speech: root.sheet.speech
        text: root.sheet.text
        timeLeft: root.sheet.timeLeft
        action: root.sheet.action
        symbol: Symbols[root.sheet.symbol] ?? ""
        onAccepted: root.accepted()
        onClosed: root.closePressed()

        ArtPicture {
            anchors.fill: parent
            anchors.margins: root.sheet.badge ? 48 : 0
            art: root.sheet.art
            fillMode: Image.PreserveAspectFit
            verticalAlignment: Image.AlignBottom
        }

        ArtPicture {
            readonly property bool isGold: root.sheet.frame === "ruby"

            x: 420
            y: 40
            width: 216
            height: 216
            visible: root.sheet.badge
            art: "store/discount-burst-" + (isGold ? "gold" : "ruby")

            PlainText {
                anchors.centerIn: parent
                text: root.sheet.badge
                color: parent.isGold ? GamePalette.buttonText.gold : GamePalette.textOnDark
                font.pixelSize: 88
                font.weight: Font.Black
            }
        }
    }
}
