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
        return digits.replace(/\d(?=(\d{3})+$)/g, digit => digit + Amounts.digits(1000)[1]);
    }
    function show() {
        text = number > 0 ? grouped(String(number)) : "";
    }

    digitsOnly: true
    Component.onCompleted: show()
    onNumberChanged: show()
    onTextEdited: { // the zeros behind the cursor stay: a new first digit may follow
        const front = Amounts.digitsIn(text.slice(0, cursor)).replace(/^0+/, "");
        const digits = (front + Amounts.digitsIn(text.slice(cursor))).slice(0, 15); // more would be rounded
        const behind = digits.length - front.length;
        text = grouped(digits);
        cursor = Math.max(0, text.length - behind - Math.floor(behind / 3));
    }
    onEditingFinished: {
        const limited = Math.min(Math.max(Number(Amounts.digitsIn(text)), least), most);
        entered(limited);
        if (number !== limited)
            number = limited;
        show();
    }
    Keys.onPressed: event => {
        if (selected)
            return;
        const step = (event.key === Qt.Key_Right) - (event.key === Qt.Key_Left);
        if (step && !event.modifiers && Qt.inputMethod.inputDirection === Qt.RightToLeft) {
            cursor += step; // where Arabic is written, Qt goes the other way in a number
            event.accepted = true;
        }
        if (event.key === Qt.Key_Backspace && cursor === 0)
            cursor = text.length; // goes on until the field is empty
        else if (event.key === Qt.Key_Backspace && /\D/.test(text[cursor - 1]))
            --cursor; // to the digit before
        else if (event.key === Qt.Key_Delete && /\D/.test(text[cursor] ?? ""))
            ++cursor; // to the next digit
    }
}
