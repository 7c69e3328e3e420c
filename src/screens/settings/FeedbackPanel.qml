import QtQuick
import Okey.Engine
import Okey.Settings

// The whole form stays above a phone's keyboard.
FeedbackView {
    id: root

    function tell() {
        root.edited(address.text, words.text);
    }

    anchors.fill: parent
    onShown: {
        address.text = root.email;
        words.text = root.message;
    }

    KeyboardRoom {
        id: room
    }

    Item {
        anchors.fill: parent
        visible: root.isReady

        Veil {}

        PaperSheet {
            id: sheet

            anchors.horizontalCenter: parent.horizontalCenter
            y: room.isNarrow ? 24 : (parent.height - height) / 2
            width: 1240
            height: room.isNarrow ? Math.max(480, Math.min(700, room.freeHeight - 48)) : 700

            ArtPicture {
                x: 40
                y: 16
                width: 88
                height: 88
                art: "ui/seals/seal-plum"

                SymbolIcon {
                    anchors.centerIn: parent
                    symbol: Symbols.mail
                    size: 40
                }
            }

            TitleText {
                x: 148
                y: 24
                height: 72
                text: qsTrId("ui_contact_title")
                color: GamePalette.textOnPaper
                font.pixelSize: GamePalette.screenTitle
            }

            TextEntry {
                id: address

                x: 48
                y: 112
                width: parent.width - 96
                isFixed: root.isEmailKnown
                hint: qsTrId("ui_contact_email_hint")
                onTextEdited: root.tell()
            }

            LetterEntry {
                id: words

                x: 48
                y: 216
                width: parent.width - 96
                height: parent.height - 376
                hint: qsTrId("ui_contact_message_hint")
                onTextEdited: root.tell()
            }

            GameButton {
                x: parent.width - 48 - width
                y: parent.height - 140
                width: 468
                enabled: address.shown && !words.isEmpty
                text: qsTrId("ui_button_send")
                onClicked: {
                    forceActiveFocus(); // the keyboard makes way for the answer
                    root.tell();
                    root.sendPressed();
                }
            }

            CloseButton {
                onClicked: root.closePressed()
            }
        }

        PopIn {
            content: sheet
            running: root.isReady
        }
    }
}
