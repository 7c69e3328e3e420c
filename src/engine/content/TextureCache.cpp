#include "engine/content/TextureCache.h"

#include <QBuffer>
#include <QImageReader>
#include <QThreadPool>

namespace {

constexpr size_t mostKept = 30;
constexpr qint64 mostBytes = 2 * 1024 * 1024;
constexpr int mostPixels = 4096 * 4096;
constexpr int shownSize = 512;

QImage Decode(QByteArray bytes) {
    QBuffer buffer(&bytes);
    QImageReader reader(&buffer);
    reader.setAutoTransform(true);
    const QSize size = reader.size();
    const bool isDrawing = reader.format().startsWith("svg"); // that would be a program, not a photograph
    if (isDrawing || size.isEmpty() || qint64(size.width()) * size.height() > mostPixels)
        return {};
    if (std::max(size.width(), size.height()) > shownSize)
        reader.setScaledSize(size.scaled(shownSize, shownSize, Qt::KeepAspectRatio));
    return reader.read();
}

} // namespace

Task<TextureCache::Picture> TextureCache::GetTextureForUrl(QString url) {
    const auto kept = std::ranges::find(_pictures, url, &Entry::url);
    if (kept != _pictures.end()) {
        _pictures.splice(_pictures.end(), _pictures, kept);
        co_return kept->picture;
    }
    auto loading = _loading.find(url);
    if (loading == _loading.end())
        loading = _loading.emplace(url, Load(url)).first;
    const Task<Picture> task = loading->second;
    co_return co_await task;
}

Task<TextureCache::Picture> TextureCache::Load(QString url) {
    const auto request = _web.CreateRequest(WebMethod::Get, url);
    request->MostBytes = mostBytes;
    const WebResult result = co_await request->Send();
    Picture picture;
    if (result.IsSuccessful() && result.Response) {
        TaskSource<QImage> decoded;
        const auto source = std::make_shared<TaskSource<QImage>>(std::move(decoded));
        const Task<QImage> task = source->GetTask();
        QThreadPool::globalInstance()->start([bytes = result.Response->Bytes, source]() mutable {
            FrameClock::Instance().Post([image = Decode(bytes), source = std::move(source)] { source->Set(image); });
        });
        const QImage image = co_await task;
        if (!image.isNull())
            picture = std::make_shared<const QImage>(image);
    }
    _loading.erase(url);
    if (picture)
        Keep(url, picture);
    co_return picture;
}

void TextureCache::Keep(const QString& url, Picture picture) {
    _pictures.push_back({url, std::move(picture)});
    for (auto entry = _pictures.begin(); entry != _pictures.end() && _pictures.size() > mostKept;)
        entry = entry->picture.use_count() == 1 ? _pictures.erase(entry) : std::next(entry);
}
