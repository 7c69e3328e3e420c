#include "standin/Standin.h"

Standin::Standin(const StandinSettings& settings, const QString& accountsPath)
    : accounts(accountsPath),
      games(accounts, settings),
      web(accounts, games, servers),
      store(games) {
    for (const EnumName& salt : EnumNames(Salt()))
        servers.Salts[static_cast<Salt>(salt.value)] = "stand-in " + QString::number(salt.value);
    for (const EnumName& environment : EnumNames(Environment()))
        servers.WebUrls[static_cast<Environment>(environment.value)] = web.server.Url();
    servers.WebSiteUrl = web.server.Url() + '/';
    servers.CustomerSupportUrl = web.server.Url() + "/contact/?lang=tr";
    servers.PlatformUrl = web.server.Url() + '/' + PlatformBackend::Path;
    servers.AppId = 1;
    servers.HeartbeatAppId = "1000001";
    servers.PromoToken = "won";
    servers.FeedbackAddress = "testers@example.com";
}
