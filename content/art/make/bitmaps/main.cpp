// Draws one large picture ahead of time: the game would take ten times as long to draw it than to read it.
// Usage: okey_bitmap <picture.svg> <picture.jpg or .png>
#include <QImage>
#include <QPainter>
#include <QSvgRenderer>

int main(int, char** argv) {
    constexpr int quality = 95; // of a JPEG; the evening sky shows no steps
    QSvgRenderer drawing(QString::fromLocal8Bit(argv[1]));
    if (!drawing.isValid())
        return 1;
    const QString file = QString::fromLocal8Bit(argv[2]);
    const bool isOpaque = file.endsWith(".jpg");
    QImage picture(drawing.defaultSize(), isOpaque ? QImage::Format_RGB32 : QImage::Format_ARGB32_Premultiplied);
    picture.fill(Qt::transparent);
    QPainter painter(&picture);
    drawing.render(&painter);
    painter.end();
    return picture.save(file, nullptr, isOpaque ? quality : -1) ? 0 : 1;
}
