import QtQuick
import Okey.Engine
import Okey.Profile

// On the left the player, on the right a section of the profile, on paper.
ProfileView {
    id: root

    anchors.fill: parent
    coversScreen: true
    onSectionChanged: {
        if (root.section === "report")
            report.active = true;
    }

    EveningScreen {
        onBack: root.closePressed()
    }

    ProfilePerson {
        x: 48
        y: 176
        width: 440
        height: root.state.isOwn ? 444 : root.height - y - 48
        visible: root.state.isThere
        person: root.state
        onBefriended: isWanted => root.befriended(isWanted)
        onBlocked: isWanted => root.blocked(isWanted)
        onRenamed: nickname => root.renamed(nickname)
    }

    StretchPicture {
        x: 512
        y: 48
        width: 296
        height: root.sections.length * 112 + 12
        visible: root.state.isThere
        art: "ui/controls/tab-bar-evening"
        margin: 32

        Column {
            x: 6
            y: 6

            Repeater {
                model: root.sections

                ButtonView {
                    id: tab

                    required property string modelData
                    readonly property bool isChosen: root.section === modelData

                    width: 284
                    height: 112
                    enabled: !isChosen
                    onClicked: root.section = modelData

                    StretchPicture {
                        anchors.fill: parent
                        visible: tab.isChosen
                        art: "ui/controls/tab-active"
                        margin: 30
                    }

                    SymbolIcon {
                        readonly property var symbols: ({
                                statistics: Symbols.statistics,
                                gifts: Symbols.gift,
                                achievements: Symbols.trophy,
                                avatars: Symbols.pictures,
                                frames: Symbols.pictures,
                                leagues: Symbols.shield,
                                level: Symbols.level,
                                report: Symbols.flag
                            })

                        x: 24
                        height: 108
                        symbol: symbols[tab.modelData]
                        size: 40
                        color: tab.isChosen ? "white" : GamePalette.quietTextOnDark
                    }

                    PlainText {
                        x: 80
                        width: 192
                        height: 108
                        text: qsTrId("ui_profile_tab_" + tab.modelData)
                        color: tab.isChosen ? "white" : GamePalette.quietTextOnDark
                        font.weight: tab.isChosen ? Font.Black : Font.Bold
                        fontSizeMode: Text.HorizontalFit
                        minimumPixelSize: GamePalette.caption
                    }
                }
            }
        }
    }

    PaperSheet {
        x: 832
        y: 48
        width: 1040
        height: root.height - 96

        LoadingSign {
            anchors.centerIn: parent
            visible: !root.state.isThere
            text: qsTrId("ui_profile_loading")
        }

        Loader {
            readonly property var parts: ({
                    statistics: statistics,
                    gifts: gifts,
                    achievements: achievements,
                    avatars: avatars,
                    frames: frames,
                    leagues: leagues,
                    level: level
                })

            anchors.fill: parent
            anchors.margins: 40
            active: root.state.isThere
            sourceComponent: parts[root.section] ?? null
        }

        Loader { // stays loaded, so that a half-written report survives a look at another section
            id: report

            anchors.fill: parent
            anchors.margins: 40
            active: false
            visible: root.section === "report"
            sourceComponent: ProfileReportForm {
                profile: root
            }
        }
    }

    Component {
        id: statistics

        ProfileStatistics {
            profile: root
        }
    }

    Component {
        id: gifts

        ProfileGifts {
            profile: root
        }
    }

    Component {
        id: achievements

        ProfileAchievements {
            profile: root
        }
    }

    Component {
        id: avatars

        ProfileAvatars {
            profile: root
        }
    }

    Component {
        id: frames

        ProfileFrames {
            profile: root
        }
    }

    Component {
        id: leagues

        ProfileLeagues {
            profile: root
        }
    }

    Component {
        id: level

        ProfileLevelPage {
            profile: root
        }
    }
}
