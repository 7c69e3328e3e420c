import QtQuick
import Okey.Engine

PanelView {
    anchors.fill: parent

    LoadingSign {
        anchors.centerIn: parent
        text: qsTrId("ui_loading_wait")
    }
}
