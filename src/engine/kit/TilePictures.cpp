#include "engine/kit/TilePictures.h"

#include "engine/content/Content.h"

#include <QPainter>
#include <QSvgRenderer>

#include <array>

namespace {

constexpr QSizeF rackTile(84, 116);
constexpr QRectF rackPicture(-12, -6, 108, 138); // a tile with its shadow; whole pixels at two thirds of the size, too
constexpr QSizeF boardTile(46, 53);
constexpr double okeyStar = 0.36; // of the tile's width

void Draw(QPainter& painter, const QString& art, const QRectF& place) {
    QSvgRenderer(ContentPath("art/table/" + art + ".svg")).render(&painter, place);
}

// Stretched between its corners, which keep their size.
QImage DrawShadow() {
    constexpr int sharpness = 2;
    constexpr QRectF place(-10, -6, 104, 136);
    constexpr double corner = 22;
    constexpr double size = 48; // of the shadow's picture
    QImage shadow((rackPicture.size() * sharpness).toSize(), QImage::Format_ARGB32_Premultiplied);
    shadow.fill(Qt::transparent);
    QPainter painter(&shadow);
    painter.scale(sharpness, sharpness);
    painter.translate(-rackPicture.topLeft());
    painter.setOpacity(0.8);
    QSvgRenderer picture(ContentPath("art/ui/light/shadow-small.svg"));
    constexpr std::array cuts{0.0, corner, size - corner, size};
    const std::array columns{place.left(), place.left() + corner, place.right() - corner, place.right()};
    const std::array rows{place.top(), place.top() + corner, place.bottom() - corner, place.bottom()};
    for (size_t row = 0; row < 3; ++row) {
        for (size_t column = 0; column < 3; ++column) {
            const double wide = (columns[column + 1] - columns[column]) / (cuts[column + 1] - cuts[column]);
            const double high = (rows[row + 1] - rows[row]) / (cuts[row + 1] - cuts[row]);
            painter.setClipRect(
                QRectF(QPointF(columns[column], rows[row]), QPointF(columns[column + 1], rows[row + 1])));
            picture.render(&painter, {columns[column] - cuts[column] * wide, rows[row] - cuts[row] * high, size * wide,
                                      size * high});
        }
    }
    return shadow;
}

} // namespace

QImage TilePictures::requestImage(const QString& id, QSize* size, const QSize& requestedSize) {
    const bool isOnBoard = id.startsWith("board/");
    const bool isMultiplier = id.contains("times-"); // a tile that raises the stake
    const QString face = id.section('/', 1).remove("times-");
    const QSizeF natural = isOnBoard ? boardTile : rackTile;
    const QRectF whole = isOnBoard ? QRectF({0, 0}, boardTile) : rackPicture;
    const QString folder = isOnBoard && face != "back" ? "board-" : ""; // a back lies on the board only while it turns
    const bool isOkey = face.startsWith("okey-");
    const QString tile = face == "back"   ? "tile-back"
                         : face == "fake" ? "tile-fake-joker"
                         : isOkey         ? "tile-okey"
                                          : "tile";

    QImage picture(requestedSize.isEmpty() ? whole.size().toSize() : requestedSize,
                   QImage::Format_ARGB32_Premultiplied);
    picture.fill(Qt::transparent);
    QPainter painter(&picture);
    painter.setRenderHint(QPainter::SmoothPixmapTransform);
    painter.scale(picture.width() / whole.width(), picture.height() / whole.height());
    painter.translate(-whole.topLeft());
    if (!isOnBoard) {
        static const QImage shadow = DrawShadow();
        painter.drawImage(whole, shadow);
    }
    Draw(painter, folder + "tiles/" + tile, {{0, 0}, natural});
    if (face != "back" && face != "fake")
        Draw(painter, folder + "prints/" + face.section("okey-", -1),
             {0, 0, natural.width(), natural.height() - (isOnBoard ? 3 : 6)});
    if (isOkey && !isOnBoard) {
        const double star = okeyStar * natural.width();
        Draw(painter, "tiles/okey-star", {natural.width() - star, 0, star, star});
    }
    if (isMultiplier)
        Draw(painter, "signs/multiplier",
             isOnBoard ? QRectF(0, 38, 13, 13) : QRectF(1, 84, 25, 25)); // beside the marker
    *size = picture.size();
    return picture;
}
