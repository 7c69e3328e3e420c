import QtQuick
import Okey.Engine
import Okey.Campaigns

EventIntroductionView {
    id: root

    anchors.fill: parent

    Introduction {
        title: root.title
        speech: root.speech
        timeLeft: root.timeLeft
        action: root.action
        onAccepted: root.accepted()
        onClosed: root.closePressed()

        ArtPicture {
            anchors.fill: parent
            art: root.art
            fillMode: Image.PreserveAspectFit
            verticalAlignment: Image.AlignBottom
        }
    }
}
