import QtQuick
import Okey.Engine

// A round button that stays on or off, each with its own symbol: sound, voice, a filter.
RoundButton {
    id: root

    property bool on: true
    property string onSymbol
    property string offSymbol: onSymbol
    property string onKind: "green"

    signal toggled(bool on) // by the player

    kind: on ? onKind : "plum"
    symbol: on ? onSymbol : offSymbol
    onClicked: {
        const wanted = !on;
        toggled(wanted);
        if (on !== wanted)
            on = wanted;
    }
}
