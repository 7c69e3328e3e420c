#include "game/social/GameFeaturesManager.h"

#include "game/foundation/Logger.h"
#include "game/foundation/web/EventCalls.h"
#include "game/foundation/web/WebService.h"
#include "game/social/SocialPackageManager.h"

GameFeaturesManager::GameFeaturesManager(LoginEvents& login, WebService& web, SocialPackageManager& package)
    : _web(web),
      _package(package) {
    login.firstLoads.Add([this] { return FetchGameFeaturesAsync(); });
    login.loggedOut.Subscribe(lifetime, [this] { _bonusPackage = {}; });
}

Task<bool> GameFeaturesManager::FetchGameFeaturesAsync() {
    const auto answer = co_await _web.AskForPlayer<FetchGameFeaturesResponse>(WebCalls::GameFeatures);
    if (!answer)
        Logger::Error("GameFeaturesManager : FetchGameFeaturesResponse Error!");
    if (answer && answer->daily_bonus_extra_chip_package && answer->daily_bonus_extra_chip_package->data)
        _bonusPackage = *answer->daily_bonus_extra_chip_package;
    _package.Configure(answer ? answer->social_package : std::nullopt);
    co_return answer.has_value();
}
