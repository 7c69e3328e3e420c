import QtQuick
import Okey.Engine

// Points towards the next VIP grade. Into another grade the line runs in two steps: to the end of the old grade, then
// from the start of the new one, or back.
ProgressLine {
    id: root

    property real shownPoints: 0
    property real shownRequired: 0 // for the next grade

    function showAt(points: real, required: real) {
        change.stop();
        shownPoints = points;
        shownRequired = required;
    }

    // A point between two states, for a caller that moves the line in step with something else.
    function showBetween(points: real, required: real, newPoints: real, newRequired: real, way: real) {
        const now = Math.trunc(points + Math.max(0, Math.min(way, 1)) * (newPoints - points));
        showAt(now, now > required ? newRequired : required);
    }

    function moveTo(points: real, required: real) {
        change.stop();
        const isSameGrade = required === shownRequired;
        const isRise = required > shownRequired;
        first.to = isSameGrade ? points : isRise ? shownRequired : 0;
        first.duration = isSameGrade ? 1000 : 500;
        newGrade.value = required;
        second.from = isSameGrade ? points : isRise ? 0 : required;
        second.to = points;
        second.duration = isSameGrade ? 0 : 500;
        change.start();
    }

    color: "blue"
    share: shownRequired > 0 ? Math.min(1, shownPoints / shownRequired) : 1
    note: qsTrId("ui_menu_vip_points").replace("{0}", Amounts.chips(Math.ceil(shownPoints))).replace("{1}", Amounts.chips(shownRequired))

    SequentialAnimation {
        id: change

        PauseAnimation { duration: 350 }
        NumberAnimation { id: first; target: root; property: "shownPoints" }
        PropertyAction { id: newGrade; target: root; property: "shownRequired" }
        NumberAnimation { id: second; target: root; property: "shownPoints" }
    }
}
