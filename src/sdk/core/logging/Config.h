#pragma once

#include "sdk/core/Undo.h"
#include "sdk/core/logging/Appender.h"
#include "sdk/core/util/Result.h"

#include <QRegularExpression>
#include <QStringList>

#include <memory>
#include <vector>

NAMED_ENUM(DreskLoadError, None = 1, Unknown = -1, NotFound = -2, InvalidFormat = -3)

namespace Dresk {

// Switches appenders on from a level upwards, or off up to a level, for the loggers whose names the pattern is found
// in. All rules that fit apply in their order, so a later one overrides an earlier one.
struct Rule {
    bool Enable = true;
    LogLevel Level = LogLevel::Info;
    QRegularExpression Pattern{".*"};
    QStringList Appenders{"console"};
    QStringList PlayerIds; // none for every player
};

// Which lines go where. Until somebody says otherwise, lines from Info up go to "console", Qt's message log.
class Config {
public:
    // Replaces the appender of that key. Keys do not differ by case. False if there are 31 already.
    static bool RegisterAppender(const QString& key, std::shared_ptr<AppenderBase> appender);
    static bool UnRegisterAppender(const QString& key);
    static void SetRules(std::vector<Rule> rules);
    static Undo AddRule(Rule rule); // behind the others
    static void SetPlayerId(const QString& playerId);
    static QString PlayerId();

    // One rule a line; its first character separates the fields: "|enable|Info|.*|console" or, for two players only,
    // ";disable;debug;Noisy;console,file;7,8". A level or pattern that makes no sense refuses the whole text.
    using LoadConfigResult = Result<DreskLoadError, std::vector<Rule>>;
    static LoadConfigResult Load(const QStringList& lines);
    static LoadConfigResult LoadFromFile(const QString& path);
};

} // namespace Dresk
