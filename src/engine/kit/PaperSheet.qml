import QtQuick
import Okey.Engine

// What popups are written on.
Item {
    SoftShadow {
        size: "large"
    }

    StretchPicture {
        anchors.fill: parent
        art: "ui/panels/popup-paper"
        margin: 56
    }
}
