import QtQuick
import Okey.Engine
import Okey.Wheel

SpinWheelTutorialView {
    id: root

    function wheelArt(part: string): string {
        return look ? "events/wheel-" + look + "-" + part : "";
    }

    anchors.fill: parent

    Introduction {
        title: qsTrId("ui_wheel_title")
        timeLeft: root.timeLeft
        action: qsTrId("spin_wheel_spin_button_spin_text")
        onAccepted: root.wheelPressed()
        onClosed: root.closePressed()

        ArtPicture {
            id: disc

            x: 100
            y: 90
            width: 512
            height: 512
            art: root.wheelArt("disc-10")

            NumberAnimation on rotation {
                from: 0
                to: 720
                duration: 1600
                easing.type: Easing.OutCubic
            }
        }

        ArtPicture {
            x: 36
            y: 26
            width: 640
            height: 640
            art: root.wheelArt("ring")
        }

        ArtPicture {
            x: 278
            y: 268
            width: 156
            height: 156
            art: root.wheelArt("hub")
        }
    }
}
