pragma ComponentBehavior: Bound

import QtQuick
import Okey.Engine

// A room of a mode whose stake grows with every multiplier tile.
Item {
    id: root

    property string mode: "risky"
    property string name
    property string stake
    property string least // the fewest chips that admit the player
    property string most // the most; empty without a limit
    property var settings: []
    property bool inFront: false
    property bool isSought: false // a table is sought in this room
    property bool takesInput: true

    signal pressed

    width: 560
    height: 692

    SoftShadow {
        drop: 12
    }

    StretchPicture {
        anchors.fill: parent
        art: "ui/cards/card-" + root.mode
        margin: 52
    }

    StretchPicture {
        anchors.fill: parent
        anchors.margins: -10
        visible: root.inFront
        art: "ui/buttons/selected-ring-large"
        margin: 56
    }

    ArtPicture {
        anchors.horizontalCenter: parent.horizontalCenter
        y: 66
        width: 230
        height: 224
        visible: !root.isSought
        art: "ui/cards/picture-" + root.mode
    }

    TitleText {
        anchors.horizontalCenter: parent.horizontalCenter
        y: 24
        width: Math.min(implicitWidth, parent.width - 64)
        text: root.name
        elide: Text.ElideRight
    }

    Spinner {
        anchors.horizontalCenter: parent.horizontalCenter
        y: 82
        width: 200
        height: 200
        visible: root.isSought
    }

    AmountRow {
        anchors.horizontalCenter: parent.horizontalCenter
        y: 290
        spacing: 14
        size: 72
        text: root.stake
        fontSize: GamePalette.heroButton
    }

    TagRow {
        anchors.horizontalCenter: parent.horizontalCenter
        y: 376
        tags: root.settings
    }

    Rectangle {
        x: 32
        y: 436
        width: parent.width - 64
        height: 96
        radius: 24
        color: "#59150A24"

        Row {
            anchors.centerIn: parent

            Repeater {
                model: [{ title: qsTrId("ui_room_min_chips"), amount: root.least }, { title: qsTrId("ui_room_max_chips"), amount: root.most }].filter(limit => limit.amount)

                Column {
                    required property var modelData

                    width: 240

                    PlainText {
                        width: parent.width
                        text: parent.modelData.title
                        color: GamePalette.quietTextOnDark
                        horizontalAlignment: Text.AlignHCenter
                        font.pixelSize: GamePalette.caption
                    }

                    PlainText {
                        width: parent.width
                        text: parent.modelData.amount
                        horizontalAlignment: Text.AlignHCenter
                        font.pixelSize: GamePalette.row
                        font.weight: Font.Black
                    }
                }
            }
        }
    }

    GameButton {
        x: 32
        y: parent.height - 140
        width: parent.width - 64
        takesInput: root.takesInput
        kind: root.inFront && !root.isSought ? "green" : "plum"
        text: root.isSought ? qsTrId("cancel_pascal") : qsTrId("play_now_pascal")
        onClicked: root.pressed()
    }
}
