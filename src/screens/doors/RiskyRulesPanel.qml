import QtQuick
import Okey.Doors
import Okey.Engine

RiskyRulesView {
    id: root

    anchors.fill: parent

    Veil {}

    PagedSheet {
        function pagesOf(texts: string, commission: string): var {
            const all = rules(texts, 2);
            all[1].text += "\n\n" + commission;
            return all;
        }

        pages: pagesOf(root.rules, root.commission)
        onClosed: root.closePressed()
    }
}
