#pragma once

#include <QByteArray>

#include <optional>

// AES-256 in CBC mode with PKCS#7 padding. The key has 32 bytes, the vector 16.
struct Aes {
    static constexpr qsizetype KeySize = 32;
    static constexpr qsizetype BlockSize = 16;

    static QByteArray Encrypt(const QByteArray& plain, const QByteArray& key, const QByteArray& vector);

    // Nothing if the bytes were not made with this key.
    static std::optional<QByteArray> Decrypt(const QByteArray& cipher, const QByteArray& key, const QByteArray& vector);

    // The whole blocks of a cipher text whose end is lost. With the wrong key they are noise.
    static QByteArray DecryptBlocks(const QByteArray& cipher, const QByteArray& key, const QByteArray& vector);
};
