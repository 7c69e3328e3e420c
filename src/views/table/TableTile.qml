import QtQuick
import Okey.Engine
import Okey.Table

// On the board a tile is a squat picture of its own, as large as the other one is when it lies there.
TileView {
    id: root

    transformOrigin: Item.TopLeft
    width: 84
    height: 116

    TileFace {
        face: root.face
        squat: root.isSquat
        selected: root.isHeld
        invalid: root.isInvalid
        joinable: root.isJoinable && !root.isHeld
    }

    Rectangle {
        x: 26
        y: -4
        width: 32
        height: 10
        visible: root.isNew && !root.isSquat
        radius: 5
        color: GamePalette.timeEnough
        border.width: 2
        border.color: GamePalette.night
    }
}
