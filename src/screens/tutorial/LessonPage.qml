pragma ComponentBehavior: Bound

import QtQuick
import Okey.Engine
import Okey.Tutorial

// The hostess explains, what matters is lit, and a hand shows the move. The dark lies among the tiles: above those at
// rest, and below those that move.
LessonGuide {
    id: root

    required property Item tileItem
    required property var places // of the table
    readonly property bool isLow: isSmall && !places.isHigh // a high table has room below its board

    width: 1920
    height: parent.height

    Spotlight {
        parent: root.tileItem
        z: 95
        visible: root.isDark
        places: root.lit
    }

    Item {
        anchors.fill: parent
        opacity: root.isSpeaking ? 1 : 0
        visible: opacity > 0

        Behavior on opacity {
            NumberAnimation { duration: 200 }
        }

        ArtPicture { // stands behind the rack, because the picture is cut off below
            id: hostess

            x: root.place
            y: root.places.rack.y - 14 - height
            width: height * 336 / 392
            height: root.isLow ? 240 : 392
            mirror: root.isAtRight
            art: "table/hostess/hostess-" + root.mood
        }

        Item { // grows from the hostess towards the middle
            x: root.isAtRight ? hostess.x + 56 - width : hostess.x + hostess.width - 56
            y: Math.max(20, hostess.y + (root.isLow ? 100 : 170) - height)
            width: bubble.width * bubble.scale
            height: bubble.height * bubble.scale

            SpeechBubble {
                id: bubble

                width: 480
                scale: 1.25 // must be readable from farther away than a popup
                transformOrigin: Item.TopLeft
                side: root.isAtRight ? "right" : "left"
                text: root.speech
                hasLinks: true
                onLinkSelected: name => root.linkSelected(name)
            }

            GameButton {
                anchors.horizontalCenter: parent.horizontalCenter
                y: parent.height + 4
                width: 360
                visible: root.answer
                text: root.answer
                onClicked: root.giveAnswer()
            }
        }
    }

    ArtPicture {
        id: hand

        readonly property point from: root.hand[0] ?? Qt.point(0, 0)
        readonly property point to: root.hand[1] ?? from
        readonly property bool isTapping: root.hand.length === 1
        readonly property int wayTime: Math.max(100, Math.hypot(to.x - from.x, to.y - from.y) * 100 / 144 || 0)

        x: from.x - 44
        y: from.y - (isTapping ? 40 : 20)
        width: 140
        height: 160
        transformOrigin: Item.TopLeft
        visible: root.hand.length > 0
        art: "table/signs/pointer-hand" + (isPressed ? "-pressed" : "")

        property bool isPressed: false

        transform: Rotation { // taps from above, so that it does not cover what stands below the button
            origin.x: 44
            origin.y: 20
            angle: hand.isTapping ? 180 : 0
        }

        SequentialAnimation {
            running: hand.isTapping
            loops: Animation.Infinite

            PropertyAction { target: hand; property: "isPressed"; value: false }
            PauseAnimation { duration: 300 }
            PropertyAction { target: hand; property: "isPressed"; value: true }
            PauseAnimation { duration: 400 }
        }

        SequentialAnimation {
            running: root.hand.length === 2
            loops: Animation.Infinite

            PropertyAction { target: hand; property: "isPressed"; value: false }
            PropertyAction { target: hand; property: "x"; value: hand.from.x - 44 }
            PropertyAction { target: hand; property: "y"; value: hand.from.y - 20 }
            NumberAnimation { target: hand; property: "opacity"; from: 0; to: 1; duration: 100 }
            PauseAnimation { duration: 100 }
            PropertyAction { target: hand; property: "isPressed"; value: true }
            PauseAnimation { duration: 100 }
            ParallelAnimation {
                NumberAnimation { target: hand; property: "x"; to: hand.to.x - 44; duration: hand.wayTime }
                NumberAnimation { target: hand; property: "y"; to: hand.to.y - 20; duration: hand.wayTime }
            }
            PropertyAction { target: hand; property: "isPressed"; value: false }
            PauseAnimation { duration: 200 }
            NumberAnimation { target: hand; property: "opacity"; to: 0; duration: 100 }
            onStopped: hand.opacity = 1
        }
    }

    RoundButton {
        x: root.places.talk.x
        y: root.places.talk.y
        width: 88
        height: 88
        visible: root.canLeave
        symbol: Symbols.close
        onClicked: root.leavePressed()
    }
}
