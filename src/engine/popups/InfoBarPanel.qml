import QtQuick
import Okey.Engine

InfoBarView {
    id: root

    readonly property var looks: [
        { kind: "news", symbol: Symbols.information },
        { kind: "good", symbol: Symbols.done },
        { kind: "reward", symbol: Symbols.trophy },
        { kind: "trouble", symbol: Symbols.warning }
    ]

    anchors.fill: parent
    takesPresses: false

    InfoBar {
        anchors.horizontalCenter: parent.horizontalCenter
        y: root.isShown ? 28 : -height - 40
        kind: root.looks[root.kind].kind
        symbol: root.looks[root.kind].symbol
        text: root.text

        Behavior on y {
            NumberAnimation {
                duration: 300
                easing.type: Easing.OutQuad
            }
        }
    }
}
