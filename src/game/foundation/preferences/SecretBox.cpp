#include "game/foundation/preferences/SecretBox.h"

#include "sdk/core/storage/AtomicFile.h"
#include "sdk/core/util/Aes.h"

#include <QFile>
#include <QMessageAuthenticationCode>
#include <QRandomGenerator>

namespace {

QByteArray RandomBytes(qsizetype size) {
    QByteArray bytes(size, 0);
    for (char& byte : bytes)
        byte = static_cast<char>(QRandomGenerator::system()->bounded(256));
    return bytes;
}

} // namespace

SecretBox::SecretBox(const QString& folder) {
    const QString path = folder + "/player.key";
    QFile file(path);
    if (!folder.isEmpty() && file.open(QFile::ReadOnly))
        _key = file.readAll();
    if (_key.size() == Aes::KeySize)
        return;
    _key = RandomBytes(Aes::KeySize);
    if (!folder.isEmpty())
        WriteFileAtomically(path, _key);
}

QString SecretBox::Close(const QString& text) const {
    const QByteArray vector = RandomBytes(Aes::BlockSize);
    return QString::fromLatin1((vector + Aes::Encrypt(text.toUtf8(), _key, vector)).toBase64());
}

QString SecretBox::Open(const QString& closed) const {
    const QByteArray bytes = QByteArray::fromBase64(closed.toLatin1());
    if (bytes.size() <= Aes::BlockSize)
        return {};
    const auto plain = Aes::Decrypt(bytes.mid(Aes::BlockSize), _key, bytes.left(Aes::BlockSize));
    return plain ? QString::fromUtf8(*plain) : QString();
}

QByteArray SecretBox::KeyFor(const QByteArray& purpose) const {
    return QMessageAuthenticationCode::hash(purpose, _key, QCryptographicHash::Sha256);
}
