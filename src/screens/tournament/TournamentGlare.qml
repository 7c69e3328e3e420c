import QtQuick
import Okey.Engine

// Light that runs over a medal now and then.
ArtPicture {
    readonly property real share: Math.max(0, beat.time % 5 - 3) / 2 // of its way; it rests for three seconds first

    width: 56
    height: 56
    scale: 1.5 * Math.sin(share * Math.PI)
    rotation: 240 * share
    art: "ui/light/sparkle"

    Beat { id: beat }
}
