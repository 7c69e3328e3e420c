import QtQuick
import Okey.Engine

// The ribbon with the kind of a tournament's room.
ArtPicture {
    id: root

    property string type: "amateur"

    width: 760
    height: width * 5 / 19
    art: "events/tournament-banner-" + type

    TitleText {
        anchors.horizontalCenter: parent.horizontalCenter
        anchors.horizontalCenterOffset: 20
        y: parent.height * 0.26
        height: parent.height * 0.32
        text: qsTrId("tournament_" + root.type + "_room_type_text")
        font.pixelSize: root.width < 700 ? GamePalette.cardTitle : GamePalette.screenTitle
    }
}
