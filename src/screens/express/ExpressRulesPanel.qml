import QtQuick
import Okey.Engine

PanelView {
    id: root

    anchors.fill: parent

    Veil {}

    PagedSheet {
        pages: rules("rules_express", 1)
        onClosed: root.closePressed()

        Component { // a player who gets off now wins the stake times this
            RulePicture {
                isEvening: true
                spacing: 24

                ArtPicture {
                    anchors.horizontalCenter: parent.horizontalCenter
                    width: 480
                    height: 194
                    art: "events/express-multiplier-plate-green"

                    PlainText {
                        anchors.horizontalCenter: parent.horizontalCenter
                        y: 50
                        height: 100
                        text: "x2"
                        font.pixelSize: 76
                        font.weight: Font.Black
                    }
                }

                ArtPicture {
                    anchors.horizontalCenter: parent.horizontalCenter
                    width: 576
                    height: 330
                    art: "events/express-engine-picture"
                }
            }
        }
    }
}
