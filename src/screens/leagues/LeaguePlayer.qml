import QtQuick
import Okey.Engine

// A player in a league's ranking. A press on the chest shows what is in it, a press elsewhere opens the profile.
ButtonView {
    id: root

    property int rank
    property string userId
    property string name
    property string score
    property string chest
    property string bonus
    property bool isOwn
    property string frame: "gold"
    property bool isChestOpen: false

    implicitHeight: 100
    enabled: visible
    takesInput: Screens.has("ProfileVisit")
    onUserIdChanged: isChestOpen = false // the row shows another player now
    onIsChestOpenChanged: {
        opening.stop();
        closing.stop();
        (isChestOpen ? opening : closing).start();
    }

    PaperRow {
        anchors.fill: parent
        marked: root.isOwn
    }

    ArtPicture {
        x: 8
        y: 0
        width: 98
        height: 98
        visible: root.rank > 0 && root.rank <= 3
        art: visible ? "ui/light/sparkle" : ""
    }

    ArtPicture {
        x: 20
        y: 7
        width: 74
        height: 86
        visible: root.rank > 0 && root.rank <= 3
        art: visible ? "events/league-rank-" + root.rank : ""
    }

    PlainText {
        x: 20
        width: 74
        height: parent.height
        visible: root.rank > 3
        text: root.rank
        color: GamePalette.textOnPaper
        font.pixelSize: GamePalette.mediumButton
        font.weight: Font.Black
        horizontalAlignment: Text.AlignHCenter
    }

    PlayerPortrait {
        x: 116
        y: 12
        width: 76
        userId: root.userId
        frame: root.frame
    }

    PlainText {
        x: 222
        width: points.x - x - 16
        height: parent.height
        text: root.name
        color: GamePalette.textOnPaper
        elide: Text.ElideRight
        font.pixelSize: GamePalette.row
    }

    PlainText {
        id: points

        anchors.right: parent.right
        anchors.rightMargin: 152
        height: parent.height
        text: root.score
        color: GamePalette.textOnPaper
        font.pixelSize: GamePalette.amount
        font.weight: Font.Black
    }

    ButtonView {
        x: parent.width - 132
        width: 120
        height: parent.height
        visible: root.chest
        onClicked: root.isChestOpen = !root.isChestOpen

        ArtPicture {
            id: chest

            property bool isOpen: false

            anchors.horizontalCenter: parent.horizontalCenter
            anchors.bottom: parent.bottom
            anchors.bottomMargin: 6
            width: 106
            height: 89
            fillMode: Image.PreserveAspectFit
            art: root.chest ? "events/chest-" + root.chest + (isOpen ? "-open" : "-closed") : ""
        }
    }

    // The chest ducks and comes up opened or closed; the bubble grows after that, or has gone before.
    SequentialAnimation {
        id: opening

        NumberAnimation { target: chest; property: "scale"; to: 0.9; duration: 100 }
        PropertyAction { target: chest; property: "isOpen"; value: true }
        ParallelAnimation {
            NumberAnimation { target: chest; property: "scale"; to: 1; duration: 100 }
            NumberAnimation { target: bubble; property: "opacity"; to: 1; duration: 100 }
            SequentialAnimation {
                PauseAnimation { duration: 50 }
                NumberAnimation { target: bubble; property: "share"; to: 1; duration: 200 }
            }
        }
        PropertyAction { target: content; property: "visible"; value: true }
    }

    SequentialAnimation {
        id: closing

        PropertyAction { target: content; property: "visible"; value: false }
        ParallelAnimation {
            NumberAnimation { target: bubble; property: "share"; to: 0; duration: 200 }
            SequentialAnimation {
                PauseAnimation { duration: 150 }
                ParallelAnimation {
                    NumberAnimation { target: bubble; property: "opacity"; to: 0; duration: 100 }
                    NumberAnimation { target: chest; property: "scale"; to: 0.9; duration: 100 }
                }
            }
        }
        PropertyAction { target: chest; property: "isOpen"; value: false }
        PauseAnimation { duration: 100 }
        NumberAnimation { target: chest; property: "scale"; to: 1; duration: 100 }
    }

    Rectangle {
        id: bubble

        property real share: 0

        x: parent.width - 140 - width
        y: 14
        width: 72 + (content.implicitWidth - 24) * share
        height: 72
        visible: opacity > 0
        opacity: 0
        radius: 24
        color: GamePalette.night

        PlainText {
            id: content

            anchors.centerIn: parent
            visible: false
            text: qsTrId("league_rankings_chest_baloon_text").replace("{0}", root.bonus)
        }
    }
}
