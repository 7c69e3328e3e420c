import QtQuick
import Okey.Engine
import Okey.Table

LevelUpView {
    id: root

    anchors.fill: parent

    component Star: ArtPicture {
        property int level

        art: "social/stars/level-star-gold"

        PlainText {
            anchors.centerIn: parent
            text: parent.level
            font.pixelSize: parent.width * 0.34
            font.weight: Font.Black
        }
    }

    Veil {
        color: GamePalette.deepVeil
    }

    TurningRays {
        anchors.centerIn: parent
        anchors.verticalCenterOffset: -176 // behind the number of the new level
        width: 1300
        height: 1300
    }

    Item {
        id: content

        anchors.centerIn: parent
        width: 1000
        height: 772

        Burst {
            x: 500
            y: 210
        }

        Star {
            x: 40
            y: 125
            width: 170
            height: 170
            level: root.startLevel
            opacity: 0.7
        }

        SymbolIcon {
            x: 232
            y: 170
            symbol: Symbols.next
            size: 80
        }

        Star {
            x: 330
            y: 40
            width: 340
            height: 340
            level: root.endLevel
        }

        TitleText {
            anchors.horizontalCenter: parent.horizontalCenter
            y: 396
            text: root.message
            font.pixelSize: GamePalette.screenTitle
        }

        AmountRow {
            anchors.horizontalCenter: parent.horizontalCenter
            y: 478
            spacing: 14
            size: 72
            text: "+" + root.reward
            color: GamePalette.gold
            fontSize: GamePalette.heroButton
        }

        Row {
            anchors.horizontalCenter: parent.horizontalCenter
            y: 552
            visible: root.vipGrade > 0
            spacing: 14

            ArtPicture {
                width: 64
                height: 64
                art: root.vipGrade > 0 ? "social/vip/vip-" + root.vipGrade : ""
            }

            PlainText {
                height: 64
                text: root.vipGradeText
            }

            PlainText {
                height: 64
                text: root.vipBonus
                color: GamePalette.gold
                font.weight: Font.Black
            }
        }

        GameButton {
            id: collectButton

            anchors.horizontalCenter: parent.horizontalCenter
            y: 640
            width: 420
            height: 120
            text: qsTrId("collect_time_bonus")
            takesInput: !opening.running
            onClicked: root.collectPressed()
        }

        PopIn {
            id: opening

            content: content
            rightButton: collectButton
        }
    }
}
