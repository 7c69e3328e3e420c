pragma ComponentBehavior: Bound

import QtQuick
import Okey.Engine
import Okey.Login

AgeVerificationView {
    id: root

    readonly property int rows: Math.ceil(Math.min(ranges.length || 1, 9) / 3) // of answers
    readonly property int columns: Math.ceil(ranges.length / rows)
    property int chosen: -1

    anchors.fill: parent
    onIsTooYoungChanged: chosen = -1

    Veil {}

    PaperSheet {
        id: paper

        anchors.centerIn: parent
        width: 1080
        height: root.isTooYoung ? 720 : 568 + root.rows * 152

        PopIn {
            content: paper
        }

        TitleText {
            anchors.horizontalCenter: parent.horizontalCenter
            y: 56
            text: qsTrId(root.isTooYoung ? "age_gate_fail_title" : "age_gate_title")
            color: GamePalette.textOnPaper
            font.pixelSize: GamePalette.screenTitle
        }

        Grid {
            anchors.horizontalCenter: parent.horizontalCenter
            y: 168
            visible: !root.isTooYoung
            columns: root.columns
            spacing: 24

            Repeater {
                model: root.ranges

                GameButton {
                    required property int index
                    required property string modelData

                    width: Math.min(288, 984 / root.columns - 24)
                    height: 128
                    kind: "paper"
                    text: modelData
                    selected: root.chosen === index
                    onClicked: root.chosen = index
                }
            }
        }

        Column {
            anchors.horizontalCenter: parent.horizontalCenter
            y: 160
            visible: root.isTooYoung
            spacing: 12

            PlainText {
                anchors.horizontalCenter: parent.horizontalCenter
                text: root.rest
                color: GamePalette.textOnPaper
                font.pixelSize: GamePalette.message
            }

            PlainText {
                anchors.horizontalCenter: parent.horizontalCenter
                text: root.playerId
                color: GamePalette.quietTextOnPaper
            }
        }

        Grid {
            anchors.horizontalCenter: parent.horizontalCenter
            y: root.isTooYoung ? 284 : parent.height - 332
            columns: 2
            spacing: 20

            Repeater {
                model: [
                    { link: "terms", text: qsTrId("ui_legal_terms") },
                    { link: "privacy", text: qsTrId("ui_legal_privacy") }
                ].concat(root.isTooYoung ? [
                    { link: "support", text: qsTrId("ui_age_support") },
                    { link: "delete", text: qsTrId("ui_age_delete_account") }
                ] : [])

                GameButton {
                    required property var modelData

                    width: 440
                    height: 88
                    kind: "paper"
                    text: modelData.text
                    onClicked: root.linkPressed(modelData.link)
                }
            }
        }

        GameButton {
            anchors.horizontalCenter: parent.horizontalCenter
            y: parent.height - 184
            width: 468
            height: 120
            enabled: root.isTooYoung ? root.canUpdate : root.chosen >= 0
            text: qsTrId(root.isTooYoung ? "ui_age_update" : "ui_age_continue")
            onClicked: root.isTooYoung ? root.updateAge() : root.rangeChosen(root.chosen)
        }
    }
}
