#include "engine/kit/EvenLines.h"

#include <QTextLayout>

#include <algorithm>
#include <cmath>

namespace {

int CountLines(QTextLayout& layout, qreal width) {
    int count = 0;
    layout.beginLayout();
    for (QTextLine line = layout.createLine(); line.isValid(); line = layout.createLine()) {
        line.setLineWidth(width);
        const bool tearsWord = layout.text().mid(line.textStart(), line.textLength()).endsWith('-');
        count += tearsWord ? 2 : 1; // a torn word is as bad as another line
    }
    layout.endLayout();
    return count;
}

} // namespace

qreal EvenLines::width(const QString& text, const QFont& font, qreal available) {
    QTextOption option;
    option.setWrapMode(QTextOption::WordWrap);
    option.setUseDesignMetrics(true); // as QML does
    QTextLayout layout(QString(text).replace('\n', QChar::LineSeparator), font);
    layout.setTextOption(option);
    const int lines = CountLines(layout, available);
    qreal tooNarrow = lines > 1 ? available / 2 : available;
    qreal wideEnough = available;
    while (wideEnough - tooNarrow > 4) {
        const qreal middle = (tooNarrow + wideEnough) / 2;
        (CountLines(layout, middle) > lines ? tooNarrow : wideEnough) = middle;
    }
    return std::min(std::ceil(wideEnough), available);
}

#include "moc_EvenLines.cpp"
