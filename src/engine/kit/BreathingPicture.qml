import QtQuick
import Okey.Engine

// A glow that comes and goes for as long as it is seen.
ArtPicture {
    opacity: 0.6 + 0.4 * beat.swing(2.4)

    Beat { id: beat }
}
