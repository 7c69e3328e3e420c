import QtQuick
import Okey.Engine
import Okey.Fortune

// A cup on its saucer, and what is under it. The item's middle is the middle of the saucer.
Item {
    id: root

    required property int index
    required property string metal
    required property string standing
    required property string prize
    required property string amount
    required property int multiplier
    required property bool isChosen
    required property bool canPress
    property bool isThere: true

    readonly property bool isLifted: standing === "lifted"
    readonly property string look: standing === "joker" || standing === "used" ? standing : metal

    signal pressed

    function shake() {
        if (canPress)
            shaking.restart();
    }

    width: 300
    height: 104
    scale: isThere ? 1 : 0.4
    opacity: isThere ? 1 : 0

    Behavior on scale {
        NumberAnimation { duration: 320; easing.type: root.isThere ? Easing.OutBack : Easing.InBack }
    }
    Behavior on opacity {
        NumberAnimation { duration: 250 }
    }

    Beat {
        id: beat

        visible: root.isLifted && root.isChosen
    }

    TurningRays {
        anchors.centerIn: parent
        width: 480
        height: 480
        visible: root.isLifted && root.isChosen
        asynchronous: true
        art: "events/fortune-rays"
        period: 24
    }

    ArtPicture {
        width: 300
        height: 104
        art: "events/fortune-saucer-" + root.look
    }

    ArtPicture {
        width: 300
        height: 104
        visible: root.isLifted
        art: "events/fortune-grounds-" + (({ wheel: "wheel", social: "heart", joker: "joker", "gold-key": "key", "silver-key": "key" })[root.prize] ?? "chips")
    }

    Repeater {
        model: ["a", "b"]

        ArtPicture {
            required property string modelData
            readonly property real share: beat.swing(1.4)

            x: 90
            y: -170
            width: 120
            height: 200
            visible: root.isLifted && root.isChosen
            art: "events/fortune-steam-" + modelData
            opacity: 0.7 * (modelData === "a" ? 1 - share : share)
        }
    }

    ArtPicture {
        x: 60
        y: -110
        width: 180
        height: 180
        visible: root.isLifted && root.prize
        opacity: root.isChosen || root.prize === "joker" ? 1 : 0.75
        art: root.prize ? "events/fortune-prize-" + root.prize : ""
    }

    ArtPicture {
        x: root.isLifted ? 4 : 18
        y: root.isLifted ? -280 : -112
        width: root.isLifted ? 300 : 280
        height: root.isLifted ? 260 : 180
        art: "events/fortune-cup-" + root.look + (root.isLifted ? "-lifted" : "")
        transform: Rotation {
            id: tilt

            origin.x: 132
            origin.y: 158
        }

        Behavior on y {
            NumberAnimation { duration: 300; easing.type: Easing.OutBack }
        }
    }

    SequentialAnimation {
        id: shaking

        PauseAnimation { duration: root.index * 100 }
        SequentialAnimation {
            loops: 2

            NumberAnimation { target: tilt; property: "angle"; to: 6; duration: 70 }
            NumberAnimation { target: tilt; property: "angle"; to: -6; duration: 140 }
            NumberAnimation { target: tilt; property: "angle"; to: 0; duration: 70 }
        }
    }

    TimesBadge {
        x: 206
        y: -130
        width: 128
        scale: root.isLifted && root.multiplier > 1 ? 1 : 0
        number: Math.max(2, root.multiplier)

        Behavior on scale {
            NumberAnimation { duration: 350; easing.type: Easing.OutBack }
        }
    }

    StretchPicture {
        id: plate

        anchors.horizontalCenter: parent.horizontalCenter
        y: 62
        width: held.implicitWidth + 56
        height: 60
        visible: root.isLifted && root.amount
        art: "ui/panels/pill-night"

        PlainText {
            id: held

            x: 28
            height: 60
            text: root.amount
            color: GamePalette.gold
            font.pixelSize: GamePalette.amount
            font.weight: Font.Black
            onTextChanged: grow.restart()
        }

        NumberAnimation {
            id: grow

            target: plate
            property: "scale"
            from: 1.4
            to: 1
            duration: 300
            easing.type: Easing.OutBack
        }
    }

    ButtonView {
        x: 10
        y: -112
        width: 280
        height: 216
        enabled: root.canPress
        onClicked: root.pressed()
    }
}
