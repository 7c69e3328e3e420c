import QtQuick
import Okey.Engine

// The prizes of a game, or the rewards so far: five places, and one for the grand prize.
GamePanel {
    id: root

    property alias rewards: places.model
    property string note
    property bool isGranted: false

    function centreOf(place: int): point {
        return Qt.point(x + 20 + place % 2 * 168 + 80, y + 66 + Math.floor(place / 2) * 148 + 56);
    }

    width: 368
    height: note ? hint.y + hint.height + 24 : 524

    Repeater {
        id: places

        StretchPicture {
            id: reward

            required property int index
            required property string prize
            required property string amount

            x: 20 + index % 2 * 168
            y: 66 + Math.floor(index / 2) * 148
            width: 160
            height: 140
            art: "ui/panels/plate-night"
            margin: 28

            BreathingPicture {
                anchors.horizontalCenter: parent.horizontalCenter
                y: -10
                width: 160
                height: 160
                visible: root.isGranted && reward.prize
                art: "ui/light/glow-gold"
            }

            ArtPicture {
                anchors.horizontalCenter: parent.horizontalCenter
                y: 8
                width: 88
                height: 88
                visible: reward.prize
                art: reward.prize ? "events/fortune-prize-" + reward.prize : ""
            }

            PlainText {
                x: 8
                y: 98
                width: parent.width - 16
                height: 38
                text: reward.amount
                color: GamePalette.gold
                horizontalAlignment: Text.AlignHCenter
                fontSizeMode: Text.HorizontalFit
                minimumPixelSize: GamePalette.caption
                font.weight: Font.Black
            }
        }
    }

    PlainText {
        id: hint

        x: 24
        y: 512
        width: root.width - 48
        text: root.note
        color: GamePalette.quietTextOnDark
        wrapMode: Text.WordWrap
        font.pixelSize: GamePalette.caption
    }
}
