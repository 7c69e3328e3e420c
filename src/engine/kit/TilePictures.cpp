#include "engine/kit/TilePictures.h"

#include "engine/content/Content.h"

#include <QPainter>
#include <QSvgRenderer>

namespace {

constexpr QSizeF rackTile(84, 116);
constexpr QSizeF boardTile(46, 53);
constexpr double okeyStar = 0.36; // of the tile's width

void Draw(QPainter& painter, const QString& art, const QRectF& place) {
    QSvgRenderer(ContentPath("art/table/" + art + ".svg")).render(&painter, place);
}

} // namespace

QImage TilePictures::requestImage(const QString& id, QSize* size, const QSize& requestedSize) {
    const bool isOnBoard = id.startsWith("board/");
    const bool isMultiplier = id.contains("times-"); // raises the stake
    const QString face = id.section('/', 1).remove("times-");
    const QSizeF natural = isOnBoard ? boardTile : rackTile;
    const QString folder = isOnBoard && face != "back" ? "board-" : ""; // a back is seen there only while it turns
    const bool isOkey = face.startsWith("okey-");
    const QString tile = face == "back"   ? "tile-back"
                         : face == "fake" ? "tile-fake-joker"
                         : isOkey         ? "tile-okey"
                                          : "tile";

    QImage picture(requestedSize.isEmpty() ? natural.toSize() : requestedSize, QImage::Format_ARGB32_Premultiplied);
    picture.fill(Qt::transparent);
    QPainter painter(&picture);
    painter.scale(picture.width() / natural.width(), picture.height() / natural.height());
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
