import QtQuick
import Okey.Engine

// A field for a brand's code, which brings chips or tickets.
PaperSheet {
    id: root

    property int brand
    property string text // with tags around the amount
    property bool hasLink: false
    property bool isBusy: false

    signal sent(string code)
    signal linkPressed

    onBrandChanged: code.text = ""

    Column {
        anchors.centerIn: parent
        width: parent.width - 160
        spacing: 44

        Text { // rich text, which is safe here: the text is the game's own
            width: parent.width
            visible: text
            text: root.text
            textFormat: Text.StyledText
            color: GamePalette.textOnPaper
            font.family: GamePalette.textFont
            font.pixelSize: 44
            font.weight: Font.Black
            font.letterSpacing: 0.02
            horizontalAlignment: Text.AlignHCenter
            wrapMode: Text.WordWrap
        }

        Row {
            anchors.horizontalCenter: parent.horizontalCenter
            spacing: 24

            TextEntry {
                id: code

                width: 620
                height: 104
                hint: qsTrId("ui_store_partner_code_hint")
                mostLetters: 64
                onAccepted: send.clicked()
            }

            GameButton {
                id: send

                enabled: !root.isBusy
                text: qsTrId("ui_button_send")
                onClicked: {
                    forceActiveFocus();
                    root.sent(code.text);
                    code.text = "";
                }
            }
        }

        GameButton {
            anchors.horizontalCenter: parent.horizontalCenter
            visible: root.hasLink
            enabled: !root.isBusy
            kind: "plum"
            text: qsTrId("ui_store_partner_link")
            onClicked: root.linkPressed()
        }
    }
}
