import QtQuick
import Okey.Engine

// The light behind something won. It turns slowly for as long as it is seen.
ArtPicture {
    id: root

    property real period: 60 // of a whole turn, in seconds
    property bool isTurning: true

    art: "ui/light/rays-gold"
    rotation: 360 * beat.time / period

    Beat {
        id: beat

        visible: root.isTurning
    }
}
