pragma ComponentBehavior: Bound

import QtQuick
import Okey.Engine

// The frames for the player's own portrait.
ChoiceCards {
    id: root

    required property var profile

    model: profile.frames

    delegate: ChoiceCard {
        required property int id
        required property string picture
        required banner
        required isChosen
        required isOwned

        width: root.cardWidth
        height: root.cardHeight
        portrait.userId: root.profile.state.userId
        portrait.frame: picture
        caption: !isOwned ? "" : qsTrId(isChosen ? "profile_preferences_frames_selected" : "profile_preferences_frames_select")
        onClicked: root.profile.frameChosen(id)
    }
}
