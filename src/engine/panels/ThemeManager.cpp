#include "engine/panels/ThemeManager.h"

#include "game/foundation/Logger.h"
#include "game/foundation/web/LoginCalls.h"
#include "game/foundation/web/LoginRecords.h"
#include "game/foundation/web/WebService.h"
#include "sdk/core/tasks/TaskUtil.h"

namespace {

constexpr auto longestWait = 3s; // then the first screen is drawn; a later season would change only some of it

} // namespace

void ThemeManager::SetTheme(int32_t number) {
    const bool isKnown = number >= 0 && number < static_cast<int32_t>(EnumNames(ThemeType()).size());
    if (isKnown)
        Logger::Info("[ThemeManager]::Different theme has found: Current Theme is: " + NameOf(_theme));
    _theme = isKnown ? static_cast<ThemeType>(number) : ThemeType::Default;
}

Task<void> ThemeManager::Init(WebService* web) {
    Logger::Info("[ThemeManager] Send FetchInitialConfigRequest");
    const auto answer =
        co_await WithTimeout(*this, web->Ask<FetchInitialConfigResponse>(WebCalls::InitialConfig), longestWait);
    if (answer && *answer) {
        const int32_t theme = (*answer)->theme;
        Logger::Info("[ThemeManager]::FetchInitialConfigResponse Success Theme: " + QString::number(theme));
        SetTheme(theme);
    } else {
        Logger::Error("[ThemeManager]::FetchInitialConfigResponse Error!");
    }
    Logger::Info("[ThemeManager]::Theme set as: " + NameOf(_theme));
}
