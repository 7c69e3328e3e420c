pragma ComponentBehavior: Bound

import QtQuick
import Okey.Engine
import Okey.Settings

// Everything on one sheet: switches and language, the quick game, and the ways to help and to the menu.
SettingsView {
    id: root

    anchors.fill: parent
    coversScreen: true

    component Line: Rectangle {
        width: parent.width
        height: 2
        color: GamePalette.paperLine
    }

    component RowText: PlainText {
        x: 68
        height: parent.height
        color: GamePalette.textOnPaper
        fontSizeMode: Text.HorizontalFit
        minimumPixelSize: GamePalette.caption
        font.pixelSize: 32
    }

    EveningScreen {
        title: qsTrId("ui_settings_title")
        onBack: root.donePressed()
    }

    PaperSheet {
        anchors.horizontalCenter: parent.horizontalCenter
        y: 144 + (root.height - 1080) / 3
        width: 1824
        height: 888

        Column {
            x: 48
            y: 40
            width: 528

            Repeater {
                model: [
                    { text: "ui_settings_sound", symbol: Symbols.sound },
                    { text: "ui_settings_music", symbol: Symbols.music },
                    { text: "ui_settings_vibration", symbol: Symbols.vibration },
                    { text: "ui_settings_chat", symbol: Symbols.chat },
                    { text: "ui_settings_friend_requests", symbol: Symbols.addFriend },
                    { text: "ui_settings_invites", symbol: Symbols.mail }
                ]

                Item {
                    id: row

                    required property int index
                    required property var modelData

                    width: parent.width
                    height: 100

                    Line {
                        visible: row.index > 0
                    }

                    SymbolIcon {
                        height: parent.height
                        symbol: row.modelData.symbol
                        color: GamePalette.quietTextOnPaper
                    }

                    RowText {
                        width: parent.width - x - 136
                        text: qsTrId(row.modelData.text)
                    }

                    GameSwitch {
                        anchors.right: parent.right
                        anchors.verticalCenter: parent.verticalCenter
                        checked: root.switches[row.index] ?? false
                        onToggled: isOn => root.switched(row.index, isOn)
                    }
                }
            }

            Line {}

            Item {
                width: parent.width
                height: 116

                SymbolIcon {
                    height: parent.height
                    symbol: Symbols.language
                    color: GamePalette.quietTextOnPaper
                }

                RowText {
                    text: qsTrId("ui_settings_language")
                }

                DropDown {
                    anchors.right: parent.right
                    anchors.verticalCenter: parent.verticalCenter
                    width: 304
                    opensUp: true
                    choices: root.languages
                    selection: [root.language]
                    onChosen: index => root.languageChosen(index)
                }
            }
        }

        Column {
            x: 648
            y: 40
            width: 528
            spacing: 28

            TitleText {
                width: parent.width
                height: 48
                text: qsTrId("ui_settings_quick_game")
                color: GamePalette.textOnPaper
                fontSizeMode: Text.HorizontalFit
            }

            Repeater {
                model: [
                    { text: "ui_settings_rounds", choices: [] },
                    { text: "ui_settings_team", choices: ["solo_game_lower", "ui_settings_any", "team_game_lower"] },
                    { text: "ui_settings_help", choices: ["help_game_lower", "ui_settings_any", "no_help_game_lower"] },
                    { text: "ui_settings_limit", choices: ["incremental_game_lower", "ui_settings_any", "non_incremental_game_lower"] }
                ]

                Column {
                    id: choice

                    required property int index
                    required property var modelData

                    width: parent.width
                    spacing: 8

                    PlainText {
                        text: qsTrId(choice.modelData.text)
                        color: GamePalette.quietTextOnPaper
                        font.pixelSize: GamePalette.caption
                    }

                    ChoiceField {
                        width: parent.width
                        choices: choice.index ? choice.modelData.choices.map(text => qsTrId(text)) : root.rounds
                        current: root.quickGame[choice.index] ?? 0
                        onChosen: index => root.quickGameChosen(choice.index, index)
                    }
                }
            }
        }

        Column {
            x: 1248
            y: 40
            width: 528

            Repeater {
                id: ways

                model: root.ways

                ButtonView {
                    id: wayRow

                    required property int index
                    required property int way
                    required property string text
                    required property string symbol
                    required property bool isNew

                    width: parent.width
                    height: Math.min(100, 620 / ways.count)
                    onClicked: root.wayPressed(way)

                    Line {
                        visible: wayRow.index > 0
                    }

                    SymbolIcon {
                        height: parent.height
                        symbol: Symbols[wayRow.symbol]
                        color: GamePalette.quietTextOnPaper
                    }

                    RowText {
                        width: parent.width - x - 60
                        text: wayRow.text
                    }

                    CountBadge {
                        anchors.right: parent.right
                        anchors.rightMargin: 52
                        anchors.verticalCenter: parent.verticalCenter
                        visible: wayRow.isNew
                        text: "!"
                    }

                    SymbolIcon {
                        anchors.right: parent.right
                        height: parent.height
                        symbol: Symbols.next
                        color: GamePalette.paperEdge
                    }
                }
            }

            Item {
                width: 1
                height: 20
            }

            GameButton {
                width: parent.width
                height: 88
                visible: root.canLogOut
                kind: "red"
                symbol: Symbols.leave
                text: qsTrId("ui_settings_logout")
                onClicked: root.logoutPressed()
            }
        }

        PlainText {
            x: 48
            y: parent.height - 84
            height: 40
            text: root.version
            color: GamePalette.quietTextOnPaper
            font.pixelSize: GamePalette.caption
            font.weight: Font.Medium
        }

        ButtonView {
            x: 1248
            y: parent.height - 108
            width: 528
            height: 88
            onClicked: root.deletePressed()

            PlainText {
                anchors.centerIn: parent
                text: qsTrId("ui_settings_delete_account")
                color: GamePalette.quietTextOnPaper
                font.pixelSize: 26
                font.underline: true
            }
        }
    }
}
