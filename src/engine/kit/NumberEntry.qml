import QtQuick
import Okey.Engine

// A field for an amount: its digits are grouped as the player's language does it, also while they are typed. The limits
// are applied when the typing ends.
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
    onTextEdited: text = grouped(text.replace(/\D/g, "").slice(0, 15)) // more digits would be rounded
    onEditingFinished: {
        const limited = Math.min(Math.max(Number(text.replace(/\D/g, "")), least), most);
        text = grouped(String(limited));
        entered(limited);
        if (number !== limited)
            number = limited;
    }
}
