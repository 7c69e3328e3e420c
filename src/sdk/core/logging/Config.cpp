#include "sdk/core/logging/Config.h"

#include "sdk/core/logging/Logger.h"
#include "sdk/core/util/ExceptionText.h"

#include <QFile>

#include <mutex>
#include <utility>

namespace Dresk {

namespace {

// Qt's message log has a time and a level of its own.
class ConsoleAppender : public AppenderBase {
    void WriteMessage(const Line& line) override {
        constexpr std::array types{QtDebugMsg, QtDebugMsg, QtInfoMsg, QtWarningMsg, QtCriticalMsg};
        const QString cause = line.Exception.isEmpty() ? QString() : " - with exception " + line.Exception;
        qt_message_output(types.at(static_cast<size_t>(line.Level)), {}, '[' + line.Name + "] " + line.Message + cause);
    }
};

QString Normalised(const QString& key) { return key.toLower().trimmed(); }

thread_local bool isWriting = false;

} // namespace

// All that the loggers of the process share. Its lock is never held while an appender writes.
struct Registry {
    static constexpr size_t most = 31;

    struct Entry {
        QString key;
        std::shared_ptr<AppenderBase> appender;
    };

    std::mutex lock;
    std::vector<Entry> appenders{{"console", std::make_shared<ConsoleAppender>()}};
    std::vector<Rule> rules{Rule()};
    QString playerId;
    std::vector<Logger*> loggers;

    static Registry& Instance() {
        static auto* const registry = new Registry; // threads may log until the very end
        return *registry;
    }

    void Update() {
        for (Logger* logger : loggers)
            Update(*logger);
    }

    void Update(Logger& logger) const {
        for (size_t level = 0; level < logger._appenders.size(); ++level)
            logger._appenders[level] = AppendersFor(logger._name, static_cast<LogLevel>(level));
    }

    uint32_t AppendersFor(const QString& name, LogLevel level) const {
        uint32_t result = 0;
        for (const Rule& rule : rules) {
            const bool isForPlayer =
                rule.PlayerIds.isEmpty() || (!playerId.isEmpty() && rule.PlayerIds.contains(playerId));
            const bool isForLevel = rule.Enable ? level >= rule.Level : level <= rule.Level;
            if (!isForPlayer || !isForLevel || !rule.Pattern.match(name).hasMatch())
                continue;
            for (size_t i = 0; i < appenders.size(); ++i) {
                if (rule.Appenders.contains(appenders[i].key))
                    result = rule.Enable ? result | 1U << i : result & ~(1U << i);
            }
        }
        return result;
    }

    auto Find(const QString& key) { return std::ranges::find(appenders, Normalised(key), &Entry::key); }

    std::vector<std::shared_ptr<AppenderBase>> Chosen(uint32_t places) {
        const std::scoped_lock guard(lock);
        std::vector<std::shared_ptr<AppenderBase>> chosen;
        for (size_t i = 0; i < appenders.size(); ++i) {
            if (places & 1U << i)
                chosen.push_back(appenders[i].appender);
        }
        return chosen;
    }
};

Logger::Logger(const QString& name) : _name(name) {
    Registry& registry = Registry::Instance();
    const std::scoped_lock guard(registry.lock);
    registry.loggers.push_back(this);
    registry.Update(*this);
}

void Logger::Write(LogLevel level, const QString& message, const std::exception_ptr& exception) {
    if (message.isEmpty() || std::exchange(isWriting, true))
        return;
    const Line line{level, _name, message, exception ? ExceptionText(exception).ToString() : QString(),
                    QDateTime::currentDateTimeUtc()};
    for (const auto& appender : Registry::Instance().Chosen(_appenders.at(static_cast<size_t>(level)))) {
        try {
            appender->WriteMessage(line);
        } catch (...) { // a log that fails must not harm who logs; the next appender may still work
        }
    }
    isWriting = false;
}

bool Config::RegisterAppender(const QString& key, std::shared_ptr<AppenderBase> appender) {
    Registry& registry = Registry::Instance();
    const std::scoped_lock guard(registry.lock);
    const auto found = registry.Find(key);
    if (found != registry.appenders.end()) {
        found->appender = std::move(appender);
        return true;
    }
    if (!appender || registry.appenders.size() == Registry::most)
        return false;
    registry.appenders.push_back({Normalised(key), std::move(appender)});
    registry.Update();
    return true;
}

bool Config::UnRegisterAppender(const QString& key) {
    Registry& registry = Registry::Instance();
    const std::scoped_lock guard(registry.lock);
    const auto found = registry.Find(key);
    if (found == registry.appenders.end())
        return false;
    registry.appenders.erase(found);
    registry.Update();
    return true;
}

void Config::SetRules(std::vector<Rule> rules) {
    Registry& registry = Registry::Instance();
    const std::scoped_lock guard(registry.lock);
    for (Rule& rule : rules) {
        for (QString& appender : rule.Appenders)
            appender = Normalised(appender);
    }
    registry.rules = std::move(rules);
    registry.Update();
}

void Config::SetPlayerId(const QString& playerId) {
    Registry& registry = Registry::Instance();
    const std::scoped_lock guard(registry.lock);
    registry.playerId = playerId;
    registry.Update();
}

std::optional<std::vector<Rule>> Config::Load(const QStringList& lines) {
    constexpr auto levels = EnumNames(LogLevel());
    std::vector<Rule> rules;
    for (const QString& line : lines) {
        const QStringList fields = line.mid(1).split(line.left(1));
        if (line.size() < 2 || fields.size() < 4)
            continue;
        const QString name = fields[1].trimmed();
        const auto level = std::ranges::find_if(levels, [&](const EnumName& each) {
            return name.compare(QLatin1String(each.name.data(), static_cast<qsizetype>(each.name.size())),
                                Qt::CaseInsensitive)
                       == 0
                   || name == QString::number(each.value);
        });
        const QRegularExpression pattern(fields[2]);
        if (level == levels.end() || !pattern.isValid())
            return std::nullopt;
        Rule rule{fields[0].compare("enable", Qt::CaseInsensitive) == 0,
                  static_cast<LogLevel>(level->value),
                  pattern,
                  fields[3].split(','),
                  {}};
        if (fields.size() > 4) {
            for (const QString& player : fields[4].split(','))
                rule.PlayerIds += player.trimmed();
        }
        rules.push_back(rule);
    }
    return rules;
}

std::optional<std::vector<Rule>> Config::LoadFromFile(const QString& path) {
    QFile file(path);
    if (!file.open(QFile::ReadOnly | QFile::Text))
        return std::nullopt;
    return Load(QString::fromUtf8(file.readAll()).split('\n'));
}

} // namespace Dresk
