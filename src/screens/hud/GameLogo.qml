import QtQuick
import Okey.Engine

// Four tiles that say what is played here.
Item {
    width: 560
    height: 220

    Repeater {
        model: [{ letter: "O", color: "#D2263C" }, { letter: "K", color: "#1C62C9" }, { letter: "E", color: "#2A2733" }, { letter: "Y", color: "#C67E00" }]

        ArtPicture {
            required property int index
            required property var modelData

            x: index * 140
            y: Math.abs(index - 1.5) * 16 - 8
            width: 134
            height: 185
            rotation: (index - 1.5) * 5
            art: "table/tiles/tile"

            Text {
                anchors.horizontalCenter: parent.horizontalCenter
                y: 14
                text: parent.modelData.letter
                color: parent.modelData.color
                font.family: GamePalette.textFont
                font.pixelSize: 118
                font.weight: Font.Black
            }
        }
    }
}
