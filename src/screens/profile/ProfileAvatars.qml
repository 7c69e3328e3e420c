pragma ComponentBehavior: Bound

import QtQuick
import Okey.Engine

// Pictures for a friend without a photo. Only the player who chooses one sees it.
ChoiceCards {
    id: root

    required property var profile

    model: profile.avatars

    delegate: ChoiceCard {
        required property int id
        required property string address
        required isChosen

        width: root.cardWidth
        height: root.cardHeight
        portrait.portrait: Portraits.nameOf(root.profile.state.userId)
        portrait.photo: address
        caption: qsTrId(isChosen ? "profile_preferences_avatars_selected" : "profile_preferences_avatars_select")
        onClicked: root.profile.avatarChosen(id)
    }
}
