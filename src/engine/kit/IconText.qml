import QtQuick
import Okey.Engine

// A text of the game with pictures of chips and tickets in it, as `Formats::ChipTextFormat` writes them. Never for what
// players write.
PlainText {
    textFormat: Text.StyledText
    baseUrl: Art.url("ui/icons/chip")
    wrapMode: Text.WordWrap
}
