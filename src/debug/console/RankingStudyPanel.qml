import QtQuick
import Okey.Engine

// A study for the wheel's ranking: a rosette that breathes and shines, and a chest that shows its content.
PanelView {
    id: root

    property bool isOpen: false // the chest

    anchors.fill: parent
    coversScreen: true

    Rectangle {
        anchors.centerIn: parent
        width: 3000
        height: 3000
        color: GamePalette.night
    }

    Item {
        x: 460
        anchors.verticalCenter: parent.verticalCenter
        width: 360
        height: 360

        Burst {
            anchors.centerIn: parent
            width: 10
            height: 10
            arts: ["ui/light/sparkle"]
            count: 8
            distance: 320
        }

        ArtPicture {
            anchors.fill: parent
            art: "ui/seals/seal-plum"
        }

        SymbolIcon {
            anchors.centerIn: parent
            symbol: Symbols.trophy
            size: 140
        }

        Item {
            anchors.fill: parent
            anchors.margins: 40
            clip: true

            Rectangle {
                x: -120
                y: -80
                width: 60
                height: 480
                rotation: 24
                color: "#80FFFFFF"

                SequentialAnimation on x {
                    loops: 10

                    NumberAnimation {
                        from: -160
                        to: 480
                        duration: 800
                        easing.type: Easing.InOutQuad
                    }

                    PauseAnimation {
                        duration: 2200
                    }
                }
            }
        }

        SequentialAnimation on scale {
            loops: Animation.Infinite

            PauseAnimation {
                duration: 1000
            }

            NumberAnimation {
                to: 1.0175
                duration: 1000
            }

            NumberAnimation {
                to: 1
                duration: 1000
            }
        }
    }

    ButtonView {
        id: chest

        x: 1180
        anchors.verticalCenter: parent.verticalCenter
        width: 220
        height: 220
        onClicked: {
            root.isOpen = !root.isOpen;
            (root.isOpen ? opening : closing).restart();
        }

        ArtPicture {
            id: lid

            anchors.fill: parent
            art: "events/chest-common-closed"
        }
    }

    StretchPicture {
        id: tip

        x: chest.x + chest.width / 2 - width / 2
        y: chest.y - 140
        width: 100
        height: 100
        opacity: 0
        art: "ui/panels/panel-paper"
        margin: 40

        PlainText {
            id: words

            anchors.centerIn: parent
            visible: false
            text: "A chest for the first three"
            color: GamePalette.textOnPaper
        }
    }

    ParallelAnimation {
        id: opening

        SequentialAnimation {
            NumberAnimation {
                target: chest
                property: "scale"
                to: 0.9
                duration: 100
            }

            PropertyAction {
                target: lid
                property: "art"
                value: "events/chest-common-open"
            }

            NumberAnimation {
                target: chest
                property: "scale"
                to: 1
                duration: 100
            }
        }

        SequentialAnimation {
            PauseAnimation {
                duration: 100
            }

            NumberAnimation {
                target: tip
                property: "opacity"
                to: 1
                duration: 100
            }
        }

        SequentialAnimation {
            PauseAnimation {
                duration: 150
            }

            NumberAnimation {
                target: tip
                property: "width"
                to: 450
                duration: 200
            }

            PropertyAction {
                target: words
                property: "visible"
                value: true
            }
        }
    }

    ParallelAnimation {
        id: closing

        PropertyAction {
            target: words
            property: "visible"
            value: false
        }

        NumberAnimation {
            target: tip
            property: "width"
            to: 100
            duration: 200
        }

        SequentialAnimation {
            PauseAnimation {
                duration: 150
            }

            ParallelAnimation {
                NumberAnimation {
                    target: tip
                    property: "opacity"
                    to: 0
                    duration: 100
                }

                NumberAnimation {
                    target: chest
                    property: "scale"
                    to: 0.9
                    duration: 100
                }
            }

            PropertyAction {
                target: lid
                property: "art"
                value: "events/chest-common-closed"
            }

            PauseAnimation {
                duration: 100
            }

            NumberAnimation {
                target: chest
                property: "scale"
                to: 1
                duration: 100
            }
        }
    }

    CloseButton {
        x: parent.width - 112
        y: 24
        onClicked: root.closePressed()
    }
}
