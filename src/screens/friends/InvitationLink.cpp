#include "screens/friends/InvitationLink.h"

#include "game/foundation/localization/Localization.h"
#include "game/player/NativeShareComposer.h"
#include "game/player/analytics/MarketingService.h"

void InvitationLink::Share(const Client& client) {
    client.share.Share(Localization::Localized("app_request_title"), client.marketing.InviteURL());
}
