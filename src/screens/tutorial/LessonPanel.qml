import QtQuick
import Okey.Engine
import Okey.Table
import Okey.Tutorial

// The usual table, with the hostess above it.
TablePanel {
    id: root

    coversScreen: true
    takesPresses: true
    fades: true

    LessonPage {
        tileItem: root.tileItem
        places: root.places
    }
}
