import QtQuick
import Okey.Engine

// The player's progress to the next level, and its prize. The highest level has an ending of its own.
Item {
    id: root

    required property var profile
    readonly property var level: profile.level
    readonly property int number: profile.state.level
    readonly property int fillTime: Math.max(400, Math.min(1000, level.share * 500))

    component Star: ArtPicture {
        property int number

        width: 72
        height: 72

        PlainText {
            anchors.centerIn: parent
            text: parent.number
            font.pixelSize: GamePalette.caption
            font.weight: Font.Black
        }
    }

    component Beat: SequentialAnimation {
        id: beat

        required property Item target

        NumberAnimation { target: beat.target; property: "scale"; to: 1.6; duration: 150 }
        NumberAnimation { target: beat.target; property: "scale"; to: 1; duration: 150 }
    }

    Component.onCompleted: {
        if (!level.isHighest)
            opening.start();
    }

    // The bar grows from the first star. If it comes near the last star, that one answers; then the prize is shown.
    SequentialAnimation {
        id: opening

        Beat { target: first }
        NumberAnimation { target: way; property: "share"; to: root.level.share; duration: root.fillTime; easing.type: Easing.OutQuad }
        PauseAnimation { duration: 200 }
        ScriptAction {
            script: {
                if (root.level.share > 0.5)
                    answer.start();
            }
        }
        NumberAnimation { target: star; property: "rotation"; from: 0; to: 360; duration: 500; easing.type: Easing.InOutQuad }
        NumberAnimation { target: prize; property: "opacity"; to: 1; duration: 200 }
        NumberAnimation { target: prize; property: "scale"; to: 1.15; duration: 150 }
        NumberAnimation { target: prize; property: "scale"; to: 1; duration: 150 }
    }

    Beat {
        id: answer

        target: last
    }

    Column {
        anchors.centerIn: parent
        width: parent.width
        spacing: 32

        ArtPicture {
            id: star

            anchors.horizontalCenter: parent.horizontalCenter
            width: root.level.isHighest ? 340 : 240
            height: width
            art: "social/stars/level-star-gold"

            PlainText {
                anchors.centerIn: parent
                rotation: -star.rotation
                text: root.number
                font.pixelSize: parent.width * 0.3
                font.weight: Font.Black
            }
        }

        Paragraph {
            width: parent.width
            text: root.level.body
            color: GamePalette.textOnPaper
            font.pixelSize: GamePalette.message
        }

        Item {
            width: parent.width
            height: 72
            visible: !root.level.isHighest

            ProgressLine {
                id: way

                anchors.verticalCenter: parent.verticalCenter
                x: 90
                width: parent.width - 180
                share: 0
                note: root.level.experience
            }

            Star {
                id: first

                art: "social/stars/level-star-gold"
                number: root.number
            }

            Star {
                id: last

                anchors.right: parent.right
                art: "social/stars/level-star-silver"
                number: root.number + 1
            }
        }

        AmountPill {
            id: prize

            anchors.horizontalCenter: parent.horizontalCenter
            visible: !root.level.isHighest
            opacity: 0
            amount: root.level.prize
        }

        PaperRow {
            anchors.horizontalCenter: parent.horizontalCenter
            width: 640
            height: 152
            visible: root.level.crown && !root.level.isHighest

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
