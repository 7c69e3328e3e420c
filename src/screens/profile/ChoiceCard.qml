import QtQuick
import Okey.Engine

// A portrait that can be chosen. Portraits that the player does not own are shown, but cannot be pressed.
ButtonView {
    id: root

    property alias portrait: face
    property string banner
    property bool isChosen: false
    property bool isOwned: true
    property string caption

    enabled: isOwned && !isChosen

    StretchPicture {
        anchors.fill: parent
        art: root.isChosen ? "ui/panels/list-row-own" : root.isOwned ? "ui/controls/choice" : "ui/panels/list-row"
        margin: root.isOwned && !root.isChosen ? 34 : 28
        opacity: root.isOwned ? 1 : 0.5
    }

    PlayerPortrait {
        id: face

        anchors.horizontalCenter: parent.horizontalCenter
        y: (parent.height - 96 - height) / 2
        width: 136
        opacity: root.isOwned ? 1 : 0.5
    }

    CountBadge {
        anchors.horizontalCenter: parent.horizontalCenter
        y: face.y + face.height + 6
        visible: root.banner
        kind: "points"
        text: root.banner
    }

    PlainText {
        x: 12
        y: parent.height - 84
        width: parent.width - 24
        height: 56
        text: root.caption
        color: GamePalette.textOnPaper
        opacity: root.isOwned ? 1 : 0.5
        horizontalAlignment: Text.AlignHCenter
        verticalAlignment: Text.AlignVCenter
        font.weight: root.isChosen ? Font.Black : Font.Bold
    }

    SymbolIcon {
        anchors.right: parent.right
        anchors.rightMargin: 16
        y: 16
        visible: root.isChosen || !root.isOwned
        symbol: root.isChosen ? Symbols.done : Symbols.locked
        size: 40
        color: GamePalette.textOnPaper
    }
}
