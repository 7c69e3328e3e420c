import QtQuick
import Okey.Engine

InfoBarView {
    id: root

    anchors.fill: parent
    takesPresses: false

    InfoBar {
        anchors.horizontalCenter: parent.horizontalCenter
        y: root.isShown ? 28 : -height - 40
        kind: "news"
        symbol: Symbols.information
        text: root.text

        Behavior on y {
            NumberAnimation {
                duration: root.isShown ? 240 : 180
                easing.type: Easing.OutCubic
            }
        }
    }
}
