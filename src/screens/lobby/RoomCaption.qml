import QtQuick
import Okey.Engine

// Of which family a room is, and how many play there.
PlainText {
    property var room: ({})

    height: 44
    text: (room.family ?? "") + "  ·  " + (room.online ?? "")
    color: room.isSpecial ? "#9C5208" : GamePalette.quietTextOnPaper
    font.weight: room.isSpecial ? Font.Black : Font.Bold
}
