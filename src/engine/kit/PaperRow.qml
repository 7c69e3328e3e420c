import QtQuick
import Okey.Engine

// A row or card of paper on a panel. The player's own, or what counts most, is marked with gold.
StretchPicture {
    property bool marked: false

    art: marked ? "ui/panels/list-row-own" : "ui/panels/list-row"
    margin: 28
}
