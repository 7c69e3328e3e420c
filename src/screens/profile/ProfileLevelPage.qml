import QtQuick
import Okey.Engine

// How far the player has come to the next level, and what it brings. The highest one has an ending of its own.
Item {
    id: root

    required property var profile
    readonly property var level: profile.level
    readonly property int number: profile.state.level

    Column {
        anchors.centerIn: parent
        width: parent.width
        spacing: 32

        ArtPicture {
            anchors.horizontalCenter: parent.horizontalCenter
            width: root.level.isHighest ? 340 : 240
            height: width
            art: "social/stars/level-star-gold"

            PlainText {
                anchors.centerIn: parent
                text: root.number
                font.pixelSize: parent.width * 0.3
                font.weight: Font.Black
            }
        }

        PlainText {
            width: parent.width
            text: root.level.body
            color: GamePalette.textOnPaper
            font.pixelSize: GamePalette.message
            horizontalAlignment: Text.AlignHCenter
            wrapMode: Text.WordWrap
        }

        Item {
            width: parent.width
            height: 72
            visible: !root.level.isHighest

            ProgressLine {
                id: way

                property real shown: 0

                anchors.verticalCenter: parent.verticalCenter
                x: 90
                width: parent.width - 180
                share: shown
                note: root.level.experience

                NumberAnimation on shown {
                    to: root.level.share
                    duration: Math.max(400, Math.min(1000, root.level.share * 500))
                    easing.type: Easing.OutQuad
                }
            }

            Repeater {
                model: 2

                ArtPicture {
                    required property int index

                    x: index * (parent.width - width)
                    width: 72
                    height: 72
                    art: index === 0 ? "social/stars/level-star-gold" : "social/stars/level-star-silver"

                    PlainText {
                        anchors.centerIn: parent
                        text: root.number + parent.index
                        font.pixelSize: GamePalette.caption
                        font.weight: Font.Black
                    }
                }
            }
        }

        AmountPill {
            anchors.horizontalCenter: parent.horizontalCenter
            visible: !root.level.isHighest
            amount: root.level.prize
        }

        StretchPicture {
            anchors.horizontalCenter: parent.horizontalCenter
            width: 640
            height: 152
            visible: root.level.crown && !root.level.isHighest
            art: "ui/panels/list-row"
            margin: 28

            ArtPicture {
                x: 24
                anchors.verticalCenter: parent.verticalCenter
                width: 120
                height: 104
                art: root.level.crown
            }

            PlainText {
                x: 168
                height: parent.height
                width: 300
                text: root.level.grade
                color: GamePalette.textOnPaper
                fontSizeMode: Text.HorizontalFit
                minimumPixelSize: GamePalette.caption
            }

            PlainText {
                anchors.right: parent.right
                anchors.rightMargin: 28
                height: parent.height
                text: root.level.bonus
                color: GamePalette.textOnPaper
                font.pixelSize: GamePalette.amount
                font.weight: Font.Black
            }
        }
    }
}
