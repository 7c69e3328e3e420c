import QtQuick
import Okey.Engine

// The paper on which popups are written.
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
