import QtQuick
import Okey.Engine

// The reasons for a report, and a few words about it. They stay until the report was accepted.
Item {
    id: root

    required property var profile
    readonly property bool needsEmail: profile.reportsIllegal && !what.selection.includes(profile.reportWithoutEmail)

    Connections {
        target: root.profile

        function onReportAccepted() {
            what.selection = [];
            words.text = "";
            email.text = "";
        }
    }

    TitleText {
        text: qsTrId("ui_profile_report_choose")
        color: GamePalette.textOnPaper
    }

    DropDown {
        id: what

        y: 72
        width: parent.width
        choices: root.profile.reportCategories
        several: root.profile.reportsIllegal
        selection: []
    }

    LetterEntry {
        id: words

        y: 184
        width: parent.width
        height: (email.visible ? email.y : send.y) - y - 24
        hint: qsTrId("ui_profile_report_message_hint")
    }

    TextEntry {
        id: email

        y: send.y - 112
        width: parent.width
        visible: root.needsEmail
        Component.onCompleted: text = root.profile.email
        hint: qsTrId("ui_profile_report_email_hint")
    }

    GameButton {
        id: send

        anchors.right: parent.right
        y: parent.height - height
        width: 376
        enabled: !words.isEmpty && what.selection.length > 0
        symbol: Symbols.send
        text: qsTrId("ui_profile_tab_report")
        onClicked: {
            forceActiveFocus(); // the keyboard makes way for the answer
            root.profile.reported(what.selection, words.text, email.text);
        }
    }
}
