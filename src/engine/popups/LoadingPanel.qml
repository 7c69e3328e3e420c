import QtQuick
import Okey.Engine

PanelView {
    id: root

    anchors.fill: parent

    Veil { // above a message, whose words the sign covers in part
        visible: root.z > 100
    }

    LoadingSign {
        anchors.centerIn: parent
        text: qsTrId("ui_loading_wait")
    }
}
