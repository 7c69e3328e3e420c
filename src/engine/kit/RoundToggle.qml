import QtQuick
import Okey.Engine

// A round button that shows whether something is on: sound, voice. A press changes nothing here: the screen sets `on`.
RoundButton {
    property bool on: true
    property string onSymbol
    property string offSymbol: onSymbol
    property string onKind: "green"

    kind: on ? onKind : "plum"
    symbol: on ? onSymbol : offSymbol
}
