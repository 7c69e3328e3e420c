import QtQuick
import Okey.Engine

// A number that keeps its width: 7 reads 07. A longer one is shown whole.
PlainText {
    property string value
    property int digits: 2

    text: value.padStart(digits, "0")
}
