import QtQuick
import Okey.Engine
import Okey.Tutorial

// The end of a lesson: the hostess cheers, and one or two buttons lead on.
LessonEndView {
    id: root

    anchors.fill: parent
    coversScreen: true
    fades: true

    EveningScreen {
        scene: "evening-town"
        hasWayBack: false
    }

    Item {
        y: (root.height - 1080) / 2
        width: root.width
        height: 1080

        Burst {
            x: parent.width / 2
            y: 360
            arts: ["ui/icons/experience-star", "ui/light/sparkle"]
            distance: 800
            emits: false
            Component.onCompleted: play()
        }

        ArtPicture {
            anchors.horizontalCenter: parent.horizontalCenter
            y: 90
            width: 420
            height: 490
            art: "table/hostess/hostess-cheering"
        }

        PaperSheet {
            anchors.horizontalCenter: parent.horizontalCenter
            y: 560
            width: 1000
            height: 210

            Paragraph {
                anchors.fill: parent
                anchors.margins: 40
                text: root.text
                color: GamePalette.textOnPaper
                font.pixelSize: GamePalette.message
            }
        }

        Row {
            anchors.horizontalCenter: parent.horizontalCenter
            y: 830
            spacing: 40

            GameButton {
                width: 440
                height: 128
                visible: root.mayPlayOn
                kind: "plum"
                text: qsTrId("ui_tutorial_menu")
                onClicked: root.menuPressed()
            }

            GameButton {
                width: 440
                height: 128
                text: root.mayPlayOn ? qsTrId("ui_tutorial_play") : qsTrId("continue")
                onClicked: root.playPressed()
            }
        }
    }
}
