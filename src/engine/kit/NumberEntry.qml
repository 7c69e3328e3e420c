import QtQuick
import Okey.Engine

// A field for an amount: its digits are grouped while they are typed, as the player's language does it. Its limits hold
// when the typing ends.
TextEntry {
    id: root

    property real least: 99
    property real most: 999999999
    property real number: least

    signal entered(real number)

    function grouped(digits: string): string {
        return Number(digits) > 0 ? Amounts.digits(Number(digits)) : "";
    }

    digitsOnly: true
    Component.onCompleted: text = grouped(String(number))
    onNumberChanged: text = grouped(String(number))
    onTextEdited: text = grouped(text.replace(/\D/g, "").slice(0, 15)) // more a number cannot hold
    onEditingFinished: {
        const limited = Math.min(Math.max(Number(text.replace(/\D/g, "")), least), most);
        text = grouped(String(limited));
        entered(limited);
        if (number !== limited)
            number = limited;
    }
}
