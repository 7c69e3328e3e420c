import QtQuick
import Okey.Engine
import Okey.Table

// The large pictures of the menu, the table and the full screens are read once, beside the main thread while the player
// logs in, and stay in memory: so these screens open at once.
Item {
    id: root

    readonly property var modes: ["classic", "vip", "tournament", "risky", "social", "vorid51"]

    height: parent?.height ?? 1080
    visible: false

    TablePictures {}

    Repeater {
        model: ["evening-town", "evening-wall"]

        ScenePicture {
            required property string modelData

            asynchronous: true
            art: "ui/scenes/" + modelData
        }
    }

    ArtPicture {
        width: 288
        height: 330
        asynchronous: true
        art: "ui/cards/card-star"
    }

    Repeater {
        model: root.modes

        Item {
            id: card

            required property string modelData

            BorderImage { // never asynchronous: on a dense screen Qt then cuts it in the wrong places
                source: Art.url("ui/cards/card-" + card.modelData)
            }

            ArtPicture {
                width: 272
                height: 264
                asynchronous: true
                art: "ui/cards/picture-" + card.modelData
            }
        }
    }
}
