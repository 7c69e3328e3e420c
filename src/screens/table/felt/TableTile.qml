import QtQuick
import Okey.Engine
import Okey.Table

// On the board a tile is a squat picture of its own. It replaces the tall one on arrival, when both are equally large.
TileView {
    id: root

    property string face // the face in sight; changes halfway through a turn
    property bool wasTurned: false

    transformOrigin: Item.TopLeft
    width: 84
    height: 116

    onParentChanged: turn.complete() // the tile has gone back to the pool
    onLooksChanged: {
        if (parent && looks.isTurned !== wasTurned && face && face !== "back")
            turn.restart();
        else if (!turn.running)
            face = looks.face;
        wasTurned = looks.isTurned;
    }

    TileFace {
        id: picture

        face: root.face || "back"
        squat: root.looks.isSquat
        scale: squat ? 2 : 1
        transformOrigin: Item.TopLeft
        selected: root.looks.isHeld
        invalid: root.looks.isInvalid
        joinable: root.looks.isJoinable && !root.looks.isHeld
        opacity: root.looks.isUnnamed ? 0.75 : 1
        transform: Scale {
            id: squeeze

            origin.x: 42
        }

        // Up, over and down again.
        SequentialAnimation {
            id: turn

            NumberAnimation { target: picture; property: "y"; to: -144; duration: 200 }
            NumberAnimation { target: squeeze; property: "xScale"; to: 0; duration: 150 }
            ScriptAction { script: root.face = root.looks.face }
            NumberAnimation { target: squeeze; property: "xScale"; to: 1; duration: 150 }
            NumberAnimation { target: picture; property: "y"; to: 0; duration: 200 }
        }
    }

    Loader {
        anchors.centerIn: parent
        active: root.looks.isUnnamed
        sourceComponent: Spinner {
            width: 64
            height: 64
        }
    }

    ArtPicture { // marks the tile that picks up its whole set
        x: 34
        y: 56
        width: 60
        height: 72
        visible: root.looks.isHandle
        art: visible ? "table/signs/pointer-hand" : ""
    }

    Rectangle {
        x: 26
        y: -4
        width: 32
        height: 10
        visible: root.looks.isNew && !root.looks.isSquat
        radius: 5
        color: GamePalette.timeEnough
        border.width: 2
        border.color: GamePalette.night
    }
}
