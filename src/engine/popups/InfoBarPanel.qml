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

    readonly property var grounds: ({
        Risky: "#F25A1420",
        Vorid51: "#F25A1420",
        Tournament: "#F2123A5C",
        Social: "#F20F4A3C"
    })

    anchors.fill: parent
    takesPresses: false

    InfoBar {
        property real middle: root.place.x

        x: middle - width / 2
        y: root.isShown ? root.place.y : -height - 40
        kind: root.looks[root.kind].kind
        symbol: root.looks[root.kind].symbol
        text: root.text
        ground: root.grounds[root.game] ?? "#F22A1640"

        Behavior on middle {
            enabled: root.isShown

            NumberAnimation {
                duration: 300
                easing.type: Easing.OutQuad
            }
        }

        Behavior on y {
            NumberAnimation {
                duration: 300
                easing.type: Easing.OutQuad
            }
        }
    }
}
