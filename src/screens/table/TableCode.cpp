#include "screens/table/TableCode.h"

#include "game/foundation/DeepLink.h"
#include "game/foundation/localization/Localization.h"
#include "game/foundation/web/WebService.h"
#include "game/player/NativeShareComposer.h"
#include "game/player/analytics/Analytics.h"
#include "game/social/SocialPackageManager.h"

QString TableCode::InPairs(int64_t code) {
    QString text = QString::number(code);
    for (qsizetype place = text.size() - text.size() % 2; place > 0; place -= 2) {
        if (place < text.size())
            text.insert(place, ' ');
    }
    return text;
}

void TableCode::Share(Client& client, int64_t code) {
    const QString text = QString::number(code);
    client.share.Share(Localization::Localized("social_package_room_invitation_message_title_2", {text}),
                       DeepLink::Shared(client.web.HttpHost(), {{"navigate", "social"}, {"password", text}}));
    AnalyticsEvent event = client.package.NewEvent();
    event.Kingdom = "game_invite";
    event.Phylum = "sent";
    event.Class = "table";
    Analytics::Track(event);
}
