import QtQuick
import Okey.Debug
import Okey.Engine
import Okey.Table

TilePlayground {
    id: root

    anchors.verticalCenter: parent?.verticalCenter
    width: 1920
    height: 1080
    coversScreen: true

    tileLayer: tiles
    tile: Component {
        TableTile {}
    }

    ScenePicture {
        height: root.parent?.height ?? 1080
        art: "ui/scenes/felt-green"
    }

    ArtPicture {
        x: 236
        y: 796
        width: 1448
        height: 276
        art: "table/racks/rack-classic"
    }

    Item {
        id: tiles

        anchors.fill: parent
    }

    GameButton {
        x: 24
        y: 860
        width: 190
        kind: "plum"
        text: "Stack"
        onClicked: root.stack()
    }

    GameButton {
        x: 1706
        y: 860
        width: 190
        kind: "plum"
        text: "Scatter"
        onClicked: root.scatter()
    }
}
