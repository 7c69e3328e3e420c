import QtQuick
import Okey.Engine

// Points towards the next VIP grade. Into another grade it runs in two steps: to the end of the old one, then from the
// start of the new one, or back.
ProgressLine {
    id: root

    property real points: 0
    property real required: 0 // for the next grade
    property real shownPoints: 0
    property real shownRequired: 0

    function showAt(newPoints: real, newRequired: real) {
        change.stop();
        shownPoints = newPoints;
        shownRequired = newRequired;
    }

    function moveTo(newPoints: real, newRequired: real) {
        change.stop();
        const isSameGrade = newRequired === shownRequired;
        const isRise = newRequired > shownRequired;
        first.to = isSameGrade ? newPoints : isRise ? shownRequired : 0;
        first.duration = isSameGrade ? 1000 : 500;
        second.from = isSameGrade ? newPoints : isRise ? 0 : newRequired;
        second.to = newPoints;
        second.duration = isSameGrade ? 0 : 500;
        points = newPoints;
        required = newRequired;
        change.start();
    }

    color: "blue"
    share: shownRequired > 0 ? Math.min(1, shownPoints / shownRequired) : 1
    note: Number(Math.ceil(shownPoints)).toLocaleString(Qt.locale(), "f", 0) + "/" + Number(shownRequired).toLocaleString(Qt.locale(), "f", 0)

    SequentialAnimation {
        id: change

        PauseAnimation { duration: 350 }
        NumberAnimation { id: first; target: root; property: "shownPoints" }
        ScriptAction { script: root.shownRequired = root.required }
        NumberAnimation { id: second; target: root; property: "shownPoints" }
    }
}
