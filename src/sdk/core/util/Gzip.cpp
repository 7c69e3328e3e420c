#include "sdk/core/util/Gzip.h"

#include <stdexcept>

#include <zlib.h>

namespace {

constexpr int gzipFormat = MAX_WBITS + 16;
constexpr qsizetype mostBytes = 16 * 1024 * 1024;

} // namespace

QByteArray Gzip(const QByteArray& bytes) {
    constexpr int memoryLevel = 8;
    z_stream stream{};
    if (deflateInit2(&stream, Z_BEST_SPEED, Z_DEFLATED, gzipFormat, memoryLevel, Z_DEFAULT_STRATEGY) != Z_OK)
        throw std::bad_alloc();
    const auto length = static_cast<uLong>(bytes.size());
    QByteArray packed(static_cast<qsizetype>(deflateBound(&stream, length)), Qt::Uninitialized);
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(bytes.constData())); // zlib does not write there
    stream.avail_in = static_cast<uInt>(length);
    stream.next_out = reinterpret_cast<Bytef*>(packed.data());
    stream.avail_out = static_cast<uInt>(packed.size());
    deflate(&stream, Z_FINISH);
    packed.truncate(static_cast<qsizetype>(stream.total_out));
    deflateEnd(&stream);
    return packed;
}

std::optional<QByteArray> Gunzip(const QByteArray& packed) {
    z_stream stream{};
    if (inflateInit2(&stream, gzipFormat) != Z_OK)
        throw std::bad_alloc();
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(packed.constData())); // zlib does not write there
    stream.avail_in = static_cast<uInt>(packed.size());
    QByteArray bytes;
    int state = Z_OK;
    while (state == Z_OK && bytes.size() <= mostBytes) {
        QByteArray piece(16 * 1024, Qt::Uninitialized);
        stream.next_out = reinterpret_cast<Bytef*>(piece.data());
        stream.avail_out = static_cast<uInt>(piece.size());
        state = inflate(&stream, Z_NO_FLUSH);
        bytes += piece.first(piece.size() - stream.avail_out);
    }
    inflateEnd(&stream);
    return state == Z_STREAM_END && bytes.size() <= mostBytes ? std::optional(bytes) : std::nullopt;
}
