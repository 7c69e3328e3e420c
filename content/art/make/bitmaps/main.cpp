// Draws one large picture ahead of time: the game would take ten times as long to draw it than to read it.
// Usage: okey_bitmap <picture.svg> <picture.jpg, .webp or .png>
#include <QImage>
#include <QPainter>
#include <QSvgRenderer>

// The evening sky shows no steps as a JPEG, and a WebP keeps every pixel.
int QualityFor(const QString& file) {
    if (file.endsWith(".jpg"))
        return 95;
    return file.endsWith(".webp") ? 100 : -1;
}

int main(int, char** argv) {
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
    return picture.save(file, nullptr, QualityFor(file)) ? 0 : 1;
}
