import QtQuick
import Okey.Engine
import Okey.Friends

InvitationLinkView {
    id: root

    anchors.fill: parent

    Veil {}

    PaperPopup {
        id: paper

        anchors.centerIn: parent
        symbol: Symbols.addFriend
        sealColor: "green"
        message: root.message
        mainAnswer: qsTrId("ui_friends_invite")
        onMainAnswerClicked: root.invitePressed()
        onClosed: root.closePressed()
    }

    PopIn {
        content: paper
        rightButton: paper.rightButton
    }
}
