pragma ComponentBehavior: Bound

import QtQuick
import Okey.Engine
import Okey.Leagues

// The champion, and all groups with the prizes for their ranks. Only one group at a time shows its other leagues.
Item {
    id: root

    required property LeagueView league

    Item {
        id: champion

        width: parent.width
        height: 184
        visible: root.league.champion

        ButtonView {
            x: 40
            y: 24
            width: 700
            height: 160
            takesInput: Screens.has("ProfileVisit")
            onClicked: root.league.playerPressed(root.league.championId)

            ArtPicture {
                width: 160
                height: 160
                art: "events/league-laurel-gold"
            }

            PlayerPortrait {
                x: 36
                y: 32
                width: 88
                userId: root.league.championId
            }

            PlainText {
                x: 184
                y: 30
                text: qsTrId("ui_league_champion")
                color: GamePalette.quietTextOnPaper
            }

            TitleText {
                x: 184
                y: 68
                width: parent.width - x
                text: root.league.champion
                color: GamePalette.textOnPaper
                elide: Text.ElideRight
                fontSizeMode: Text.HorizontalFit
                minimumPixelSize: GamePalette.caption
                font.pixelSize: GamePalette.cardTitle
            }
        }

        GameButton {
            x: parent.width - 56 - width
            y: 54
            width: 340
            kind: "plum"
            symbol: Symbols.trophy
            text: qsTrId("ui_league_champions_list")
            onClicked: root.league.championsPressed()
        }
    }

    ScrollList {
        id: groups

        readonly property int rowHeight: 128
        readonly property int innerHeight: 92

        // Computed, because the list has no item yet for a row that is out of sight.
        function showGroup(cell: int, inner: int) {
            if (inner === 0)
                return;
            const row = rowHeight + spacing;
            const others = inner * (innerHeight + spacing);
            const end = (count - inner) * row + others - spacing - height;
            moving.to = originY + Math.max(0, Math.min(cell * row + (row + others - height) / 2, end));
            moving.restart();
        }

        x: 32
        y: champion.visible ? 192 : 24
        width: parent.width - 64
        height: parent.height - y - 24
        spacing: 8
        model: root.league.groups

        NumberAnimation on contentY {
            id: moving

            running: false
            duration: 500
            easing.type: Easing.InOutQuad
        }

        delegate: PaperRow {
            id: row

            required property int cell
            required property int groupId
            required property string name
            required property string grades
            required property var ranges
            required property var prizes
            required property bool isInner
            required property bool hasOthers
            required property bool isOpen
            readonly property int indent: isInner ? 48 : 0

            transform: Translate { x: row.indent }
            width: groups.width - 24 - indent
            height: isInner ? groups.innerHeight : groups.rowHeight
            marked: groupId === 0

            ArtPicture {
                x: 8
                anchors.verticalCenter: parent.verticalCenter
                width: parent.height
                height: width
                art: `events/league-${root.league.family}-${["champion", "diamond", "gold", "silver", "bronze"][Math.min(row.groupId, 4)]}`
            }

            Column {
                x: row.height + 24
                anchors.verticalCenter: parent.verticalCenter
                width: prizes.x - x

                PlainText {
                    width: parent.width
                    text: row.name
                    color: GamePalette.textOnPaper
                    fontSizeMode: Text.HorizontalFit
                    font.pixelSize: GamePalette.row
                }

                PlainText {
                    width: parent.width
                    visible: row.groupId > 0 // the champions have no grades
                    text: row.grades
                    color: GamePalette.quietTextOnPaper
                    fontSizeMode: Text.HorizontalFit
                }
            }

            Row {
                id: prizes

                readonly property real cellWidth: Math.min(156, (row.width - 480) / Math.max(row.prizes.length, 1))

                x: row.width - 130 - width
                height: parent.height

                Repeater {
                    model: row.prizes

                    Column {
                        id: prize

                        required property int index
                        required property string modelData

                        y: (prizes.height - height) / 2
                        width: prizes.cellWidth

                        PlainText {
                            width: parent.width
                            visible: !row.isInner
                            text: row.ranges[prize.index] ?? (prize.index === row.ranges.length ? qsTrId("ui_league_prize_advantage") : qsTrId("ui_league_prize_extra"))
                            color: GamePalette.quietTextOnPaper
                            fontSizeMode: Text.HorizontalFit
                            horizontalAlignment: Text.AlignHCenter
                            font.pixelSize: GamePalette.caption
                        }

                        PlainText {
                            anchors.horizontalCenter: parent.horizontalCenter
                            text: prize.modelData
                            color: GamePalette.textOnPaper
                            font.pixelSize: GamePalette.amount
                            font.weight: Font.Black
                        }
                    }
                }
            }

            ButtonView {
                x: parent.width - 130
                width: 130
                height: parent.height
                visible: row.hasOthers
                onClicked: groups.showGroup(row.cell, root.league.toggleGroup(row.cell))

                SymbolIcon {
                    anchors.centerIn: parent
                    symbol: Symbols.expand
                    size: 64
                    rotation: row.isOpen ? 180 : 0
                    color: GamePalette.quietTextOnPaper
                }
            }
        }
    }
}
