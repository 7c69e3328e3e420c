#include "screens/mail/MailTexts.h"

#include "game/foundation/localization/Localization.h"
#include "game/player/analytics/Analytics.h"
#include "game/social/SocialPackageManager.h"

QString MailTexts::AgeOf(std::chrono::seconds age) {
    struct Unit {
        std::chrono::seconds Length;
        const char* Text;
    };
    constexpr std::array units{Unit{24h, "inbox_system_last_message_time_days"},
                               Unit{1h, "inbox_system_last_message_time_hours"},
                               Unit{1min, "inbox_system_last_message_time_minutes"}};
    for (const Unit& unit : units) {
        if (age >= unit.Length)
            return QString::number(age / unit.Length) + ' ' + Localization::Localized(unit.Text);
    }
    return Localization::Localized("inbox_system_last_message_time_now");
}

void MailTexts::Track(const Client& client, const char* kingdom, const char* phylum, const QString& name) {
    AnalyticsEvent event = client.package.NewEvent();
    event.Kingdom = kingdom;
    event.Phylum = phylum;
    if (!name.isEmpty())
        event.Class = name;
    Analytics::Track(event);
}
