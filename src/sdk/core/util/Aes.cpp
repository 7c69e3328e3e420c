#include "sdk/core/util/Aes.h"

#include <openssl/evp.h>

#include <memory>
#include <stdexcept>

namespace {

using Context = std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)>;

const unsigned char* Bytes(const QByteArray& bytes) { return reinterpret_cast<const unsigned char*>(bytes.data()); }

std::optional<QByteArray> Run(bool encrypts, const QByteArray& input, const QByteArray& key, const QByteArray& vector,
                              bool isPadded = true) {
    if (key.size() != Aes::KeySize || vector.size() != Aes::BlockSize)
        throw std::invalid_argument("a key or vector of the wrong size");
    const Context context(EVP_CIPHER_CTX_new(), &EVP_CIPHER_CTX_free);
    QByteArray output(input.size() + Aes::BlockSize, Qt::Uninitialized);
    auto* out = reinterpret_cast<unsigned char*>(output.data());
    int length = 0;
    int rest = 0;
    if (!EVP_CipherInit_ex(context.get(), EVP_aes_256_cbc(), nullptr, Bytes(key), Bytes(vector), encrypts)
        || !EVP_CIPHER_CTX_set_padding(context.get(), isPadded)
        || !EVP_CipherUpdate(context.get(), out, &length, Bytes(input), static_cast<int>(input.size()))
        || !EVP_CipherFinal_ex(context.get(), out + length, &rest))
        return std::nullopt;
    output.truncate(length + rest);
    return output;
}

} // namespace

QByteArray Aes::Encrypt(const QByteArray& plain, const QByteArray& key, const QByteArray& vector) {
    return Run(true, plain, key, vector).value();
}

std::optional<QByteArray> Aes::Decrypt(const QByteArray& cipher, const QByteArray& key, const QByteArray& vector) {
    return Run(false, cipher, key, vector);
}

QByteArray Aes::DecryptBlocks(const QByteArray& cipher, const QByteArray& key, const QByteArray& vector) {
    return Run(false, cipher.first(cipher.size() / BlockSize * BlockSize), key, vector, false).value();
}
