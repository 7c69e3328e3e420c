#pragma once

#include <QByteArray>
#include <QString>

// For texts that must not lie in the clear. The key is made at the installation and lies in a file of its own, which
// only the player can read; without a folder it lives as long as the process.
class SecretBox {
public:
    explicit SecretBox(const QString& folder);

    QString Close(const QString& text) const;
    QString Open(const QString& closed) const; // empty if it was closed elsewhere

    // A key for one purpose, 32 bytes, the same each time.
    QByteArray KeyFor(const QByteArray& purpose) const;

private:
    QByteArray _key;
};
