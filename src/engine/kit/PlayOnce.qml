import QtQuick

// Shows what is in it while its animation plays, and a little longer; then it hides again.
//
//     PlayOnce { clip: growth; ArtPicture { id: glow; NumberAnimation on scale { id: growth; running: false … } } }
Item {
    id: root

    property Animation clip
    property int restTime: 500

    signal finished

    function play() {
        rest.stop();
        visible = true;
        clip.restart();
    }

    function stop() {
        visible = false;
        rest.stop();
        clip.stop();
    }

    visible: false

    Connections {
        target: root.clip

        function onFinished() {
            rest.restart();
        }
    }

    Timer {
        id: rest

        interval: root.restTime
        onTriggered: {
            root.visible = false;
            root.finished();
        }
    }
}
