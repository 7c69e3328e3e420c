import QtQuick
import Okey.Engine
import Okey.Settings

// The hostess asks for stars. Below them stands what their number means.
StoreRatingView {
    id: root

    property alias rating: stars.rating

    anchors.fill: parent

    Veil {}

    PaperSheet {
        id: sheet

        anchors.centerIn: parent
        width: 1240
        height: 680

        ArtPicture {
            x: -56
            y: sheet.height - height - 8
            width: 480
            height: 560
            art: root.asksForOpinion ? "table/hostess/hostess-explaining" : "table/hostess/hostess-smiling"
        }

        SpeechBubble {
            x: 432
            y: 48
            width: 744
            text: qsTrId(root.asksForOpinion ? "store_rating_feedback_title" : "ui_rating_title")
        }

        StarRating {
            id: stars

            x: 432 + (744 - width) / 2
            y: 248
            visible: !root.asksForOpinion
        }

        PlainText {
            x: 432
            y: 384
            width: 744
            visible: !root.asksForOpinion
            text: stars.rating ? qsTrId("store_rating_" + stars.rating) : ""
            color: GamePalette.textOnPaper
            font.pixelSize: GamePalette.message
            horizontalAlignment: Text.AlignHCenter
        }

        GameButton {
            x: 432
            y: sheet.height - 176
            width: 320
            kind: "plum"
            text: qsTrId(root.asksForOpinion ? "store_rating_close_button" : "ui_button_later")
            onClicked: root.asksForOpinion ? root.closePressed() : root.postponed()
        }

        GameButton {
            x: 776
            y: sheet.height - 176
            width: 400
            enabled: root.asksForOpinion || stars.rating > 0
            text: qsTrId(root.asksForOpinion ? "store_rating_feedback_button" : "ui_rating_rate")
            onClicked: root.asksForOpinion ? root.opinionPressed() : root.rated(stars.rating)
        }
    }

    PopIn {
        content: sheet
    }
}
