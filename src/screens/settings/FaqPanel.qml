import QtQuick
import Okey.Engine

// The rules first, then what players often ask.
PanelView {
    id: root

    readonly property int questions: 15
    readonly property int onOnePage: 4

    function questionPages(): var {
        return Array.from({ length: Math.ceil(questions / onOnePage) }, (_, page) => ({
                    title: qsTrId("ui_faq_title"),
                    questions: Array.from({ length: Math.min(onOnePage, questions - page * onOnePage) }, (_, line) => {
                        const key = "faq_" + String(page * onOnePage + line + 1).padStart(2, "0");
                        return {
                            title: qsTrId(key + "_question"),
                            text: qsTrId(key + "_answer")
                        };
                    })
                }));
    }

    anchors.fill: parent

    Veil {}

    PagedSheet {
        pages: rules("rules_basic", 7).concat(root.questionPages())
        onClosed: root.closePressed()
    }
}
