#include "sdk/core/util/UriUtils.h"

#include <QRegularExpression>

UriUtils::QueryInfoList UriUtils::GetQueryInfoList(const QUrl& uri) {
    static const QRegularExpression marks("^\\?+|\\?+$");
    static const QRegularExpression separator("[&;]");
    static const QRegularExpression equals("=+");
    QueryInfoList list;
    for (const QString& part : uri.query(QUrl::FullyEncoded).remove(marks).split(separator, Qt::SkipEmptyParts)) {
        const auto match = equals.match(part);
        if (match.hasMatch())
            list.emplace_back(part.left(match.capturedStart()), part.mid(match.capturedEnd()));
        else
            list.emplace_back(part, QString());
    }
    return list;
}

QUrl UriUtils::AddQueryInfoList(QUrl uri, const QueryInfoList& list) {
    QStringList parts;
    if (uri.hasQuery() && !uri.query().isEmpty())
        parts += uri.query(QUrl::FullyEncoded);
    for (const auto& [name, value] : list)
        parts += name + '=' + value;
    if (!list.empty())
        uri.setQuery(parts.join('&'));
    return uri;
}
