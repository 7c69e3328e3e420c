#include "game/foundation/logging/LogFiles.h"

#include "sdk/core/util/Aes.h"

#include <QDir>
#include <QLoggingCategory>
#include <QStringDecoder>
#include <QTimeZone>

#include <stdexcept>

namespace {

Q_LOGGING_CATEGORY(logFiles, LogFiles::Category.data())

struct DamagedFile : std::runtime_error {
    DamagedFile() : runtime_error("the file is damaged") {}
};

const QString nameFormat = "yyyyMMdd-HH.mm.ss.zzz";
constexpr auto onlyThePlayer = QFile::ReadOwner | QFile::WriteOwner;

QDateTime Checked(const QDateTime& date, const QFileInfo& file) {
    if (!date.isValid())
        qCCritical(logFiles, "Error occured while checking a log file: %ls has no date",
                   qUtf16Printable(file.fileName()));
    return date;
}

QByteArray ReadAt(QFile& file, qint64 offset, qint64 size) {
    file.seek(offset);
    return file.read(size);
}

// What was deciphered without its end: all of it, or the whole lines before the first that is no text.
QByteArray TextIn(const QByteArray& bytes) {
    QStringDecoder decoder(QStringDecoder::Utf8); // half a letter at the end is left out
    const QString text = decoder(bytes);
    const qsizetype end = text.indexOf(QChar::ReplacementCharacter);
    return (end < 0 ? text : text.first(text.lastIndexOf('\n', end) + 1)).toUtf8();
}

} // namespace

LogFiles::LogFiles(LoggerConfig config) : LogFiles(std::move(config), Existing()) { BeginFile(); }

LogFiles::LogFiles(LoggerConfig config, Existing) : _config(std::move(config)) {
    if (!_config.EncryptionPassword.isEmpty())
        _config.EncryptionPassword.resize(Aes::KeySize, '\0');
}

QByteArray LogFiles::ReadOnly(const LoggerConfig& config) { return LogFiles(config, Existing()).Read(); }

bool LogFiles::Append(const QByteArray& batch) {
    if (batch.isEmpty())
        return false;
    if (IsDue())
        BeginFile();
    QFile file(_path);
    try {
        if (!file.open(QFile::ReadWrite | QFile::Unbuffered, onlyThePlayer))
            throw std::runtime_error(file.errorString().toStdString());
        AppendTo(file, batch + '\n');
        return true;
    } catch (const std::exception& error) {
        qCCritical(logFiles, "Cannot flush streamWriter: %s", error.what());
        if (dynamic_cast<const DamagedFile*>(&error))
            BeginFile(); // the old one would refuse all that follows
        return false;
    }
}

QByteArray LogFiles::Read() const {
    QByteArray all;
    const QFileInfoList files = Files();
    for (auto file = files.rbegin(); file != files.rend(); ++file)
        all += ReadFile(*file);
    return all;
}

void LogFiles::BeginFile() {
    _begin = _config.Now();
    _path = QDir(_config.Path).filePath(_config.LogPrefix + _begin.toString(nameFormat) + ".log");
    QDir().mkpath(_config.Path);
    QFile file(_path);
    if (!file.open(QFile::Append, onlyThePlayer))
        qCCritical(logFiles, "Cannot create streamWriter: %ls", qUtf16Printable(file.errorString()));
    DeleteOldFiles();
}

void LogFiles::DeleteOldFiles() const {
    qint64 total = 0;
    int kept = 0;
    for (const QFileInfo& file : Files()) {
        const bool isCurrent = file.fileName() == QFileInfo(_path).fileName();
        const QDateTime begin = Checked(BeginOf(file), file);
        const bool isOld = begin.isValid() && _config.RotationThreshold > 0
                           && begin.secsTo(_config.Now()) / (24 * 60 * 60) >= _config.RotationThreshold;
        if (begin.isValid() && !isOld)
            total += file.size();
        if (isCurrent || (kept < _config.MaxArchiveFiles && !isOld && total < _config.MaxTotalLogSize))
            ++kept;
        else
            QFile::remove(file.filePath());
    }
}

QFileInfoList LogFiles::Files() const {
    QFileInfoList files = QDir(_config.Path).entryInfoList(QDir::Files, QDir::Name | QDir::Reversed);
    files.removeIf([this](const QFileInfo& file) { return !file.fileName().startsWith(_config.LogPrefix); });
    return files;
}

QDateTime LogFiles::BeginOf(const QFileInfo& file) const {
    QDateTime begin =
        QDateTime::fromString(file.fileName().mid(_config.LogPrefix.size(), nameFormat.size()), nameFormat);
    begin.setTimeZone(QTimeZone::utc());
    return begin;
}

bool LogFiles::IsDue() const {
    constexpr qint64 day = 24 * 60 * 60;
    return _config.RotationThreshold > 0
           && (QFileInfo(_path).size() >= _config.MaxFileSize || _begin.secsTo(_config.Now()) >= day);
}

// A full disk leaves the file as it was.
void LogFiles::AppendTo(QFile& file, QByteArray batch) const {
    const qint64 size = file.size();
    qint64 end = size;
    QByteArray last;
    if (!_config.EncryptionPassword.isEmpty()) {
        QByteArray vector = _config.InitializationVector;
        if (end > 0) {
            // The last block is padded: decipher it, and write it again with what follows.
            end -= Aes::BlockSize;
            if (end >= Aes::BlockSize)
                vector = ReadAt(file, end - Aes::BlockSize, Aes::BlockSize);
            last = ReadAt(file, end, Aes::BlockSize);
            const auto tail = Aes::Decrypt(last, _config.EncryptionPassword, vector);
            if (!tail || end % Aes::BlockSize != 0)
                throw DamagedFile();
            batch.prepend(*tail);
        }
        batch = Aes::Encrypt(batch, _config.EncryptionPassword, vector);
    }
    if (file.seek(end) && file.write(batch) == batch.size())
        return;
    const std::runtime_error failure(file.errorString().toStdString());
    file.seek(end);
    file.write(last);
    file.resize(size);
    throw failure;
}

QByteArray LogFiles::ReadFile(const QFileInfo& info) const {
    QFile file(info.filePath());
    if (!file.open(QFile::ReadOnly)) {
        qCCritical(logFiles, "Cannot read stream: %ls", qUtf16Printable(file.errorString()));
        return {};
    }
    const QByteArray bytes = file.readAll();
    if (_config.EncryptionPassword.isEmpty() || bytes.isEmpty())
        return bytes;
    const auto text = Aes::Decrypt(bytes, _config.EncryptionPassword, _config.InitializationVector);
    if (text)
        return *text;
    qCCritical(logFiles, "Cannot read stream: %ls is damaged", qUtf16Printable(info.fileName()));
    return TextIn(Aes::DecryptBlocks(bytes, _config.EncryptionPassword, _config.InitializationVector));
}
