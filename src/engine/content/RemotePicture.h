#pragma once

#include "engine/content/TextureCache.h"

#include <QQuickItem>
#include <QtQmlIntegration>

// A round picture from the web, fetched once somebody can see it. Until it has come, and if it never does, this item is
// transparent: a placeholder lies below it.
class RemotePicture : public QQuickItem {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QString url READ Url WRITE SetUrl NOTIFY urlChanged)
    Q_PROPERTY(bool isThere READ IsThere NOTIFY isThereChanged)

public:
    RemotePicture() { setFlag(ItemHasContents); }

    QString Url() const { return _url; }
    void SetUrl(const QString& url);
    bool IsThere() const { return _picture != nullptr; }

Q_SIGNALS:
    void urlChanged();
    void isThereChanged();

protected:
    void itemChange(ItemChange change, const ItemChangeData& data) override;
    QSGNode* updatePaintNode(QSGNode* node, UpdatePaintNodeData* data) override;

private:
    Task<void> Load();
    void Take(TextureCache::Picture picture);

    QString _url;
    int _load = 0; // the number of the latest download; an older one is ignored
    TextureCache::Picture _picture;
    QImage _round; // what is drawn
    bool _isNew = false;

public:
    Lifetime lifetime;
};
