import QtQuick
import Okey.Engine

// A text of our own with links in it; they are told by their name: <a href="terms">…</a>. Never for what players write.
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
