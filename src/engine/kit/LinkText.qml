import QtQuick
import Okey.Engine

// The game's own text with links; a press reports the link's name: <a href="terms">…</a>. Never for what players write.
PlainText {
    id: root

    signal linkSelected(string name)

    textFormat: Text.StyledText
    linkColor: color
    wrapMode: Text.WordWrap

    MouseArea {
        anchors.fill: parent
        onPressed: mouse => mouse.accepted = root.linkAt(mouse.x, mouse.y) !== ""
        onClicked: mouse => root.linkSelected(root.linkAt(mouse.x, mouse.y))
    }
}
