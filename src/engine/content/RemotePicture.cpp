#include "engine/content/RemotePicture.h"

#include <QPainter>
#include <QPainterPath>
#include <QQuickWindow>
#include <QSGImageNode>

namespace {

constexpr QColor behind(0xF4, 0xE3, 0xC4); // shows through where the picture is transparent

QImage Round(const QImage& picture) {
    const int size = std::min(picture.width(), picture.height());
    QImage round(size, size, QImage::Format_ARGB32_Premultiplied);
    round.fill(Qt::transparent);
    QPainter painter(&round);
    painter.setRenderHint(QPainter::Antialiasing);
    QPainterPath circle;
    circle.addEllipse(0, 0, size, size);
    painter.setClipPath(circle);
    painter.fillRect(round.rect(), behind);
    painter.drawImage(-(picture.width() - size) / 2, -(picture.height() - size) / 2, picture);
    return round;
}

} // namespace

void RemotePicture::SetUrl(const QString& url) {
    if (url == _url)
        return;
    _url = url;
    ++_load;       // an older download that is still under way no longer counts
    Take(nullptr); // a list's row that is used again must not show the face of the player before
    if (isVisible())
        Load();
    Q_EMIT urlChanged();
}

void RemotePicture::itemChange(ItemChange change, const ItemChangeData& data) {
    QQuickItem::itemChange(change, data);
    if (change == ItemVisibleHasChanged && data.boolValue && !_picture)
        Load();
}

Task<void> RemotePicture::Load() {
    const int load = ++_load;
    if (_url.isEmpty())
        co_return;
    const auto picture = co_await TextureCache::Instance().GetTextureForUrl(_url);
    if (load == _load)
        Take(picture);
}

void RemotePicture::Take(TextureCache::Picture picture) {
    _picture = std::move(picture);
    _round = _picture ? Round(*_picture) : QImage();
    _isNew = true;
    update();
    Q_EMIT isThereChanged();
}

QSGNode* RemotePicture::updatePaintNode(QSGNode* old, UpdatePaintNodeData*) {
    auto* node = static_cast<QSGImageNode*>(old);
    if (_round.isNull()) {
        delete node;
        return nullptr;
    }
    if (!node)
        node = window()->createImageNode();
    if (std::exchange(_isNew, false) || !node->texture()) {
        node->setTexture(window()->createTextureFromImage(_round));
        node->setOwnsTexture(true);
    }
    node->setFiltering(QSGTexture::Linear);
    node->setRect(boundingRect());
    return node;
}

#include "moc_RemotePicture.cpp"
