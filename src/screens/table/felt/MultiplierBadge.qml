import QtQuick
import Okey.Engine

// The multiplier of the stake. When it rises, the badge comes out over the table, counts up and returns to its place.
// If the stake has risen again meanwhile, that repeats. If it is interrupted, the badge stands at rest with the new
// value.
Item {
    id: root

    property int value: 0
    property int step: 1
    property int shown: 0
    property int goal: 0 // the value to which it counts now
    property real beat: 1 // scale of the number

    signal counted(int value)
    signal risen
    signal rested // also after an interruption

    width: 64
    height: 64
    visible: shown > 0

    onValueChanged: {
        if (rise.running && value > goal)
            return;
        rise.stop();
        begin();
    }

    function begin() {
        if (rise.running)
            return;
        if (shown > 0 && value > shown) {
            goal = value;
            steps.loops = Math.max(1, Math.floor((value - shown) / step));
            rise.start();
        } else {
            shown = value;
            rested();
        }
    }

    Rectangle {
        id: veil

        x: -2000
        y: -2000
        width: 6000
        height: 4000
        opacity: 0
        color: GamePalette.night
    }

    ButtonView { // blocks presses while the stake rises
        anchors.fill: veil
        visible: rise.running
        clicks: false
    }

    component Sign: ArtPicture {
        height: width
        art: "table/signs/multiplier"

        PlainText {
            anchors.centerIn: parent
            text: "x" + root.shown
            font.pixelSize: (root.shown > 9 ? GamePalette.caption : GamePalette.playerName) * parent.width / 64
            font.weight: Font.Black
            scale: root.beat
        }
    }

    Item {
        id: sign

        width: 64
        height: 64

        Sign {
            width: 64
            visible: !rise.running
        }

        Sign { // drawn large, to be sharp at full size
            anchors.centerIn: parent
            width: 320
            visible: rise.running
            scale: 0.2
        }
    }

    SequentialAnimation {
        id: rise

        onStopped: {
            root.shown = Math.min(root.goal, root.value);
            sign.x = sign.y = 0;
            sign.scale = root.beat = 1;
            veil.opacity = 0;
            Qt.callLater(root.begin);
        }

        ParallelAnimation {
            NumberAnimation { target: veil; property: "opacity"; to: 0.5; duration: 250 }
            NumberAnimation { target: sign; property: "x"; to: 760; duration: 250; easing.type: Easing.OutCubic }
            NumberAnimation { target: sign; property: "y"; to: -420; duration: 250; easing.type: Easing.OutCubic }
            NumberAnimation { target: sign; property: "scale"; to: 5; duration: 250; easing.type: Easing.OutBack }
        }
        SequentialAnimation {
            id: steps

            NumberAnimation { target: root; property: "beat"; to: 0; duration: 90 }
            ScriptAction {
                script: {
                    root.shown = Math.min(root.shown + root.step, root.goal);
                    root.counted(root.shown);
                }
            }
            NumberAnimation { target: root; property: "beat"; to: 1.3; duration: 130; easing.type: Easing.OutBack }
            PauseAnimation { duration: 120 }
            NumberAnimation { target: root; property: "beat"; to: 1; duration: 90 }
        }
        ParallelAnimation {
            NumberAnimation { target: veil; property: "opacity"; to: 0; duration: 250 }
            NumberAnimation { target: sign; property: "x"; to: 0; duration: 250; easing.type: Easing.InOutCubic }
            NumberAnimation { target: sign; property: "y"; to: 0; duration: 250; easing.type: Easing.InOutCubic }
            NumberAnimation { target: sign; property: "scale"; to: 1; duration: 250 }
        }
        ScriptAction {
            script: root.risen()
        }
    }
}
