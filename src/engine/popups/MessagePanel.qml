import QtQuick
import Okey.Engine

MessageView {
    id: root

    anchors.fill: parent

    Veil {}

    PaperPopup {
        id: paper

        anchors.centerIn: parent
        title: root.title
        message: root.message
        mainAnswer: root.mainAnswer
        otherAnswer: root.otherAnswer
        otherKind: root.otherKind
        symbol: Symbols[root.symbol]
        sealColor: root.sealColor
        onMainAnswerClicked: root.answer(1)
        onOtherAnswerClicked: root.answer(2)
        onClosed: root.answer(0)

        canBeClosed: root.canBeClosed

        PopIn {
            content: paper
            leftButton: paper.leftButton
            rightButton: paper.rightButton
        }
    }
}
