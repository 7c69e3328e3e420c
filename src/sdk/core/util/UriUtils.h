#pragma once

#include <QUrl>

#include <utility>
#include <vector>

// The names and values behind the "?" of an address, as they are written there: nothing is encoded or decoded. No build
// uses it yet: it is there for signed addresses.
class UriUtils {
public:
    using QueryInfoList = std::vector<std::pair<QString, QString>>;

    static QueryInfoList GetQueryInfoList(const QUrl& uri);
    static QUrl AddQueryInfoList(QUrl uri, const QueryInfoList& list);
};
