import QtQuick
import Okey.Engine

// The family of a room, and the number of its players.
PlainText {
    property var room: ({})

    height: 44
    text: (room.family ?? "") + "  ·  " + (room.online ?? "")
    color: room.isSpecial ? "#9C5208" : GamePalette.quietTextOnPaper
    font.weight: room.isSpecial ? Font.Black : Font.Bold
}
