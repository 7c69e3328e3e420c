#pragma once

#include "sdk/core/Single.h"
#include "sdk/core/threading/SingleThreadDispatcher.h"
#include "sdk/platform/http/WebClient.h"

#include <QImage>

#include <list>

// Pictures by their address in the web, for example a player's photograph. Each is fetched once and shared; those that
// nobody shows any more go when more than thirty are kept. An address is not trusted: only the web is asked, and what
// is too large or no picture is left out.
class TextureCache : public Single<TextureCache> {
public:
    using Picture = std::shared_ptr<const QImage>; // whoever holds it keeps it

    explicit TextureCache(WebClient& web) : _web(web) {}

    Task<Picture> GetTextureForUrl(QString url); // empty if there is none

private:
    struct Entry {
        QString url;
        Picture picture;
    };

    Task<Picture> Load(QString url);
    void Keep(const QString& url, Picture picture);

    WebClient& _web;
    std::list<Entry> _pictures; // the most recently used one is the last
    std::map<QString, Task<Picture>> _loading;
    SingleThreadDispatcher _decoder;

public:
    Lifetime lifetime;
};
