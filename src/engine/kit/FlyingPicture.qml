import QtQuick
import Okey.Engine

// Flies once in a curve from the first point to the last, which may move meanwhile: coins to the purse, a gift to a
// player. The two points between them bend the curve.
AnimatedPicture {
    id: root

    property point from
    property point firstBend: from
    property point secondBend: to
    property point to
    property alias duration: flight.duration
    property real time: 0 // 0 to 1

    function onTheWay(a: real, b: real, c: real, d: real): real {
        const rest = 1 - time;
        return rest * rest * rest * a + 3 * rest * rest * time * b + 3 * rest * time * time * c + time * time * time * d;
    }

    x: onTheWay(from.x, firstBend.x, secondBend.x, to.x) - width / 2
    y: onTheWay(from.y, firstBend.y, secondBend.y, to.y) - height / 2

    NumberAnimation on time {
        id: flight

        from: 0
        to: 1
        duration: 900
        easing.type: Easing.InSine
    }
}
