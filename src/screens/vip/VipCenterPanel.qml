pragma ComponentBehavior: Bound

import QtQuick
import Okey.Engine
import Okey.Vip

// The grades side by side on the red carpet, and the advantages of the grade in the middle.
VipCenterView {
    id: root

    property real shownProgress: progress

    anchors.fill: parent
    coversScreen: true
    onChanged: row.currentIndex = own

    Behavior on shownProgress {
        NumberAnimation {
            duration: 1000
            easing.type: Easing.OutQuad
        }
    }

    EveningScreen {
        title: qsTrId("ui_vip_title")
        onBack: root.closePressed()
    }

    Item {
        width: root.width
        height: 1080
        y: (root.height - 1080) / 2
        visible: row.count > 0

        ArtPicture {
            anchors.horizontalCenter: parent.horizontalCenter
            y: 404
            width: 1920
            height: 480
            art: "events/vip-carpet"
        }

        Repeater {
            model: [-1000, -480, 480, 1000] // posts, and ropes between them at both sides

            ArtPicture {
                required property int index
                required property int modelData

                x: parent.width / 2 + modelData - 40
                y: 400
                width: 80
                height: 269
                art: "events/vip-post"

                ArtPicture {
                    x: 26
                    y: 30
                    width: 548
                    height: 120
                    visible: parent.index % 2 === 0
                    art: "events/vip-rope"
                }
            }
        }

        ArtPicture {
            anchors.horizontalCenter: parent.horizontalCenter
            y: -330
            width: 700
            height: 900
            art: "events/vip-light"
            opacity: 0.6
        }

        ListView {
            id: row

            y: 130
            width: parent.width
            height: 380
            orientation: ListView.Horizontal
            model: root.grades
            highlightRangeMode: ListView.StrictlyEnforceRange
            preferredHighlightBegin: (width - 400) / 2
            preferredHighlightEnd: (width + 400) / 2
            highlightMoveDuration: 300
            snapMode: ListView.SnapToItem
            onWidthChanged: currentIndex = root.own // only now the list can scroll to the own grade

            delegate: ButtonView {
                id: grade

                required property int index
                required property int number
                required property string crown
                required property string title
                required property string status
                required property string statusInFront
                required property var advantages
                required property bool hasSupport
                required property bool isOwn
                required property bool isLocked
                readonly property bool isInFront: ListView.isCurrentItem

                width: 400
                height: 380
                opacity: isInFront ? 1 : 0.5
                onClicked: row.currentIndex = index

                ArtPicture {
                    anchors.horizontalCenter: parent.horizontalCenter
                    y: (grade.isInFront ? 346 : 300) - height
                    width: grade.isInFront ? 280 : 200
                    height: width * 26 / 30
                    art: "events/vip-crown-" + grade.crown
                }

                SymbolIcon {
                    anchors.horizontalCenter: parent.horizontalCenter
                    y: 186
                    visible: grade.isLocked
                    symbol: Symbols.locked
                    size: 64
                }

                TitleText {
                    anchors.horizontalCenter: parent.horizontalCenter
                    y: grade.isInFront ? 0 : 54
                    text: grade.title
                    font.pixelSize: grade.isInFront ? GamePalette.cardTitle : GamePalette.playerName
                }

                PlainText {
                    anchors.horizontalCenter: parent.horizontalCenter
                    y: grade.isInFront ? 50 : 92
                    text: grade.isInFront ? grade.statusInFront : grade.status
                    color: grade.isOwn ? GamePalette.gold : GamePalette.textOnDark
                }
            }
        }

        PaperSheet {
            x: 120
            y: 586
            width: parent.width - 240
            height: 446

            StretchPicture {
                id: way

                x: 40
                y: 40
                width: parent.width - 80
                height: 28
                art: "ui/controls/progress-bar-paper"
                margin: 14

                StretchPicture {
                    width: Math.max(28, parent.width * root.shownProgress)
                    height: 28
                    art: "ui/controls/progress-gold"
                    margin: 14
                }

                Repeater {
                    model: row.count

                    ArtPicture {
                        required property int index
                        readonly property real place: (index + 0.5) / row.count

                        x: way.width * place - width / 2
                        y: -14
                        width: 56
                        height: 56
                        art: root.shownProgress < place ? "events/vip-mark-ahead" : "events/vip-mark-passed"
                    }
                }
            }

            TitleText {
                anchors.horizontalCenter: parent.horizontalCenter
                y: 100
                text: qsTrId("vip_center_x_grade_advantages").replace("{0}", row.currentIndex + 1)
                color: GamePalette.textOnPaper
                font.pixelSize: GamePalette.cardTitle
            }

            CountBadge {
                x: parent.width - width - 40
                y: 104
                visible: row.currentIndex === root.own
                kind: "points"
                text: qsTrId("vip_center_grade_active")
            }

            VipAdvantages {
                x: 40
                y: 172
                width: way.width
                values: row.currentItem?.advantages ?? []
                hasSupport: row.currentItem?.hasSupport ?? false
            }
        }
    }

    RoundButton {
        x: root.width - 48 - width
        y: 24
        visible: row.count > 0
        symbol: Symbols.help
        onClicked: root.questionsPressed()
    }
}
