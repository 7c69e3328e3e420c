import QtQuick
import Okey.Engine

// The great moment after the last cup: the grand prize.
Item {
    id: root

    required property string amount

    Burst {
        anchors.centerIn: parent
        arts: ["ui/icons/chip", "ui/light/sparkle"]
        count: 36
        distance: 900
    }

    Item {
        anchors.centerIn: parent
        anchors.verticalCenterOffset: 130
        width: 700
        height: 700

        NumberAnimation on scale {
            running: root.visible
            from: 0
            to: 1
            duration: 500
            easing.type: Easing.OutBack
        }

        TurningRays {
            anchors.fill: parent
            period: 20
        }

        ArtPicture {
            x: 170
            y: 130
            width: 360
            height: 360
            art: "events/fortune-prize-grand"
        }

        StretchPicture {
            anchors.horizontalCenter: parent.horizontalCenter
            y: 480
            width: words.implicitWidth + 96
            height: 104
            art: "ui/panels/plate-night"
            margin: 28

            TitleText {
                id: words

                x: 48
                height: 104
                text: root.amount
                color: GamePalette.gold
                font.pixelSize: GamePalette.heroButton
            }
        }
    }
}
