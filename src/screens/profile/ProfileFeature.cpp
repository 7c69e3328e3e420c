#include "screens/profile/ProfileFeature.h"

#include "engine/popups/InfoBar.h"
#include "engine/sound/AudioManager.h"
#include "game/foundation/localization/Localization.h"
#include "game/social/Catalogues.h"

ProfileFeature::ProfileFeature(Client& client) {
    Visits::Answer<ProfileVisit>(
        [&client](const ProfileVisit& visit) { return Make<ProfileController>(client, visit); });
    client.catalogues.achievements.OnAchievementCompleted.Subscribe(lifetime, [](const Achievement& achievement) {
        const QString title = Localization::Localized(achievement.title.toLatin1());
        InfoBar::Instance().TriggerMessage(Localization::Localized("achievement_alert_text", {title}),
                                           InfoKind::Reward);
        AudioManager::Instance().PlaySfx(SoundType::InAppPurchase, HapticPresetType::LightImpact);
    });
}
