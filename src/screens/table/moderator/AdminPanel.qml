pragma ComponentBehavior: Bound

import QtQuick
import Okey.Engine
import Okey.Table

AdminView {
    id: root

    anchors.fill: parent

    Item {
        anchors.centerIn: parent
        width: 1560
        height: 880

        StretchPicture {
            anchors.fill: parent
            art: "ui/panels/popup-evening"
            margin: 56
        }

        PlayerPortrait {
            x: 56
            y: 48
            width: 120
            userId: root.userId
        }

        TitleText {
            x: 210
            y: 48
            width: 334
            height: 60
            text: root.name
            elide: Text.ElideRight
        }

        PlainText {
            x: 210
            y: 108
            height: 60
            text: root.userId
            color: GamePalette.quietTextOnDark
        }

        GameButton {
            x: 560
            y: 66
            height: 88
            kind: "paper"
            text: qsTrId("ui_admin_copy")
            onClicked: root.copyUserId()
        }

        CloseButton {
            onClicked: root.closePressed()
        }

        StretchPicture {
            x: 36
            y: 210
            width: 1488
            height: 290
            art: "ui/panels/list-row-evening"
            margin: 24

            Repeater {
                model: root.tiles

                TileFace {
                    required property int index
                    required property string modelData

                    x: 24 + 90 * (index % 16)
                    y: 18 + 130 * Math.floor(index / 16)
                    visible: modelData
                    face: modelData || "back"
                }
            }

            CountBadge {
                x: parent.width - 60
                y: -16
                visible: root.counter
                kind: "points"
                text: root.counter
            }
        }

        Flow {
            x: 56
            y: 540
            width: 1450
            spacing: 24

            Repeater {
                model: root.sanctions

                GameButton {
                    required property int index
                    required property string title

                    width: 460
                    kind: "red"
                    text: title
                    onClicked: root.punish(index)
                }
            }
        }
    }
}
