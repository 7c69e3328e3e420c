#include "game/foundation/Logger.h"

void Logger::Debug(const QString& line) { qDebug("%ls", qUtf16Printable(line)); }
void Logger::Info(const QString& line) { qInfo("%ls", qUtf16Printable(line)); }
void Logger::Warn(const QString& line) { qWarning("%ls", qUtf16Printable(line)); }
void Logger::Error(const QString& line) { qCritical("%ls", qUtf16Printable(line)); }
