// The single reports of the analytics engine: who the player is, on which device, and what happens once.

#include "sdk/analytics/AnalyticsService.h"

#include "sdk/core/container/QemReleaseInfo.h"
#include "sdk/core/threading/TimeUtil.h"
#include "sdk/core/util/MultiPreconditions.h"
#include "sdk/telemetry/TelvoDeviceEvents.h"
#include "sdk/telemetry/TelvoGameEvents.h"
#include "sdk/telemetry/TelvoPlayerEvents.h"

#include <cmath>
#include <limits>

namespace {

constexpr auto clientVersion = "2024.1.0"; // of this engine
constexpr auto notificationChannel = "local_notif";

constexpr auto currencies =
    "AED AFN ALL AMD ANG AOA ARS AUD AWG AZN BAM BBD BDT BGN BHD BIF BMD BND BOB BOV BRL BSD BTN BWP BYR BZD CAD CDF "
    "CHE CHF CHW CLF CLP CNY COP COU CRC CUC CUP CVE CZK DJF DKK DOP DZD EGP ERN ETB EUR FJD FKP GBP GEL GHS GIP GMD "
    "GNF GTQ GYD HKD HNL HRK HTG HUF IDR ILS INR IQD IRR ISK JMD JOD JPY KES KGS KHR KMF KPW KRW KWD KYD KZT LAK LBP "
    "LKR LRD LSL LYD MAD MDL MGA MKD MMK MNT MOP MRO MUR MVR MWK MXN MXV MYR MZN NAD NGN NIO NOK NPR NZD OMR PAB PEN "
    "PGK PHP PKR PLN PYG QAR RON RSD RUB RWF SAR SBD SCR SDG SEK SGD SHP SLL SOS SRD SSP STD SYP SZL THB TJS TMT TND "
    "TOP TRY TTD TWD TZS UAH UGX USD USN USS UYI UYU UZS VEF VND VUV WST XAF XAG XAU XBA XBB XBC XBD XCD XDR XFU XOF "
    "XPD XPF XPT XSU XTS XUA XXX YER ZAR ZMW CNH CNT GGP JEP IMP KID SLS PRB TVD BTC XBT";

bool IsCurrency(const QString& code) { return QString(currencies).split(' ').contains(code); }

// The nearest number that the service can hold: players own more chips than that.
template <class Number> Number Whole(double amount) {
    constexpr auto least = static_cast<double>(std::numeric_limits<Number>::min());
    constexpr auto most = static_cast<double>(std::numeric_limits<Number>::max());
    if (std::isnan(amount))
        return 0;
    return amount >= most ? std::numeric_limits<Number>::max() : static_cast<Number>(std::max(amount, least));
}

QString TextOf(TriState state, const char* yes, const char* no) {
    return state == TriState::Unknown ? "unknown" : state == TriState::True ? yes : no;
}

// "shop/chips@offer": what it was for, and the feature behind it. Nothing for a path that makes no sense.
std::optional<Taxonomy> CategoryOf(const QString& path) {
    const QStringList pieces = path.trimmed().split('@');
    const QString category = pieces.front();
    MultiPreconditions checks;
    checks.True(pieces.size() <= 2, "Category can contain only at most one '@featureName'.");
    checks.NotNullOrEmpty(category, "Non empty category should be provided.");
    checks.False(category.contains('\\'), "Category should be using '/' and not '\\'.");
    const QStringList levels = category.split('/');
    const auto level = [&](int place) { return levels.value(place).trimmed(); };
    checks.NotNullOrEmpty(level(0), "Non empty top category should be provided.");
    if (!checks.IsSuccessful())
        return std::nullopt;
    return Taxonomy{level(0), level(1), level(2), level(3), pieces.size() == 2 ? '@' + pieces[1] : QString()};
}

// What a movement of game currency did to both kinds of it.
struct Flow {
    const char* name;
    double paid;
    double free;
};
Flow FlowOf(const EconomyAction& action) {
    const bool isCredit = action.Amount >= 0;
    if (action.Kind == GameEconomy::Free)
        return {isCredit ? "free_credit" : "free_spend", 0, action.Amount};
    if (action.Kind == GameEconomy::Paid)
        return {isCredit ? "paid_credit" : "paid_spend", action.Amount, 0};
    const double paid = action.PaidAmountIfMixedSpend.value_or(0);
    return {"mixed_spend", paid, action.Amount - paid};
}

TelvoGameEconomy EventOf(const EconomyAction& action, const Taxonomy& category) {
    const auto amount = Whole<int64_t>(action.Amount);
    const auto balance = Whole<int64_t>(action.BalanceAfter);
    const auto paid = Whole<int64_t>(action.PaidAmountIfMixedSpend.value_or(0));
    const bool isMixed = action.Kind == GameEconomy::MixedSpend;
    const bool isPaid = action.Kind == GameEconomy::Paid;
    const int64_t before = balance - amount;
    const auto ifGiven = [](const QString& level) { return level.isEmpty() ? std::nullopt : std::optional(level); };
    TelvoGameEconomy event{.Action = category.Kingdom,
                           .SourceType = ifGiven(category.Phylum),
                           .SourceId = ifGiven(category.Class),
                           .Currency = action.Currency,
                           .GameCurrencyCategory = NameOf(action.Kind)};
    event.Amount = amount;
    event.PaidAmountIfMixedSpend = paid;
    event.AggregateTotalStartingBalance = isMixed && paid > 0 ? balance + amount - paid : before;
    event.AggregateTotalEndingBalance = balance;
    event.AggregatePaidStartingBalance = isPaid ? before : isMixed && paid <= 0 ? -paid : 0;
    event.AggregatePaidEndingBalance = isPaid ? balance : 0;
    event.CurrencyFlow = isPaid    ? TelvoGameEconomy::ECurrencyFlow::Paid
                         : isMixed ? TelvoGameEconomy::ECurrencyFlow::Mixed
                                   : TelvoGameEconomy::ECurrencyFlow::Free;
    return event;
}

} // namespace

Taxonomy AnalyticsService::TaxonomyOf(const QString& kingdom, const QStringList& parameters) {
    const auto level = [&](int place) { return parameters.value(place).trimmed(); };
    if (kingdom.isEmpty())
        return {level(0), level(1), level(2), level(3), level(4)};
    return {kingdom, level(0), level(1), level(2), level(3)};
}

bool AnalyticsService::ShouldTrack(SamplerQuestion question, const QStringList& keys) {
    bool isTracked = _state.Settings.TrackNonCritical;
    sampler.Raise(question, keys, isTracked);
    return isTracked;
}

bool AnalyticsService::IsDue(const char* name, std::chrono::milliseconds interval) const {
    return _state.Now() >= _state.Stored(name) + interval.count();
}

bool AnalyticsService::OnUserAuthenticated(Snid network) {
    const bool isFirst = Preconditions::False(_network.has_value(), "OnUserAuthenticated() has been called twice.");
    return Do("OnUserAuthenticated", isFirst, [&] {
        _network = network;
        ReportInstall(Network());
        ReportVisit();
        if (IsDue("language_utc_timestamp", _state.Settings.BetweenLanguageLogs)
            && _state.Track
                   .Log(TrackLanguage{
                       .Language = DeviceInfo::LocaleCode(), .Taxonomy = {.Kingdom = "os_locale"}, .IsChanged = false})
                   .IsSuccessful())
            _state.Store("language_utc_timestamp", _state.Now());
        if (IsDue("demographic", _state.Settings.BetweenDemographicLogs)
            && _state.Track.Log(_state.Settings.Demographic).IsSuccessful())
            _state.Store("demographic", _state.Now());
        _state.Track.Log(
            TrackCount{.Counter = "sku",
                       .Value = 1,
                       .Taxonomy = {_state.Settings.AppVersion, _state.Device.OperatingSystem,
                                    _state.Device.DeviceModel, _state.Device.CarrierName, DeviceInfo::ConnectionType()},
                       .Attribute = _state.SessionId});
        ReportNotifications();
        ReportDevice();
        _session.SaveSoon(); // or the next start after a kill would report the install once more
        hooks.UserAuthenticated.Raise(network);
    });
}

// Once for good. The sign-in goes along with each try.
void AnalyticsService::ReportInstall(const QString& network) {
    if (_state.Preferences.GetInt(_state.KeyOf("installed")) != 0)
        return;
    const int64_t installed = _state.Stored("installed_utc_timestamp");
    const TrackInstall install{.Channel = network,
                               .OverrideFromTime = TimeUtil::MillisecondsTimestampToDateTime(installed)};
    if (_state.Track.Log(install).IsSuccessful())
        _state.Preferences.Set(_state.KeyOf("installed"), 1);
    _state.Track.Log(TelvoPlayerAuth{.Channel = network,
                                     .ClientDeviceTs = installed / 1000,
                                     .ClientId = static_cast<int64_t>(_state.Device.ClientId)});
}

void AnalyticsService::ReportVisit() {
    if (_lastVisit && _state.Now() < *_lastVisit + _state.Settings.BetweenVisitLogs.count())
        return;
    _lastVisit = _state.Now();
    _state.Track.Log(TrackVisit{.IsActive = _wasInteractive, .Channel = Network()});
}

void AnalyticsService::ReportNotifications() {
    if (!IsDue("notification", _state.Settings.BetweenNotificationLogs))
        return;
    const TrackCount report{.Counter = "notification",
                            .Value = 1,
                            .Taxonomy = {"game", "push_notif", "all",
                                         TextOf(_state.Device.AreRemoteNotificationsEnabled, "enabled", "disabled"),
                                         TextOf(_state.Device.AreNotificationsDisplayed, "displayed", "hidden")},
                            .Attribute = _state.SessionId};
    if (_state.Track.Log(report).IsSuccessful())
        _state.Store("notification", _state.Now());
}

void AnalyticsService::ReportDevice() {
    const QString isLimited = TextOf(_state.Device.IsAdTrackingEnabled, "false", "true");
    for (const auto& [id, kind] : {std::pair(_state.Device.AndroidId(), "Android_id"),
                                   std::pair(_state.Device.GoogleAdvertisingId, "Google_aid")})
        _state.Track.Log(TrackAssociation{
            .Attribute = "unique_device_identifier",
            .Value1 = id,
            .Taxonomy = {isLimited, clientVersion, NameOf(_state.Settings.Environment), kind, "Client"}});
    const QSizeF size = _state.Device.MainDisplaySize;
    _state.Track.Log(TrackAssociation{
        .Attribute = "screen_details",
        .Value1 = "",
        .Taxonomy = {.Class = QString("%1*%2").arg(static_cast<int>(size.width())).arg(static_cast<int>(size.height())),
                     .Family = QString::number(static_cast<int>(_state.Device.MainDisplayDpi))}});
}

void AnalyticsService::ReportPackages() const {
    using Package = TelvoPackageVersion;
    const QString version = _state.KeyOf("package_tracking_app_version");
    if (_state.Preferences.GetString(version) == _state.Settings.AppVersion)
        return;
    const ReleaseInfo release = QemReleaseInfo::GetInfo();
    _state.Track.Log(TelvoQemRelease{.PackageLanguage = TelvoQemRelease::EPackageLanguage::CPlusPlus,
                                     .PackageVersion = release.VersionStatString(),
                                     .IndividualPackageDetails = release.PackageStatString()});
    for (const PackageVersionIdentifier& package : release.Packages)
        _state.Track.Log(Package{.SdkType = Package::ESdkType::Qem,
                                 .PackageVersion = package.Version.toString(),
                                 .Language = "cpp",
                                 .PackageName = package.Name});
    _state.Track.Log(Package{.SdkType = Package::ESdkType::Sdk3p, .PackageVersion = qVersion(), .PackageName = "qt"});
    _state.Preferences.Set(version, _state.Settings.AppVersion);
    _state.Preferences.SaveSoon();
}

bool AnalyticsService::OnSetGameLanguage(const QString& inGameLocale, const QString& localeType) {
    const bool isNamed = Preconditions::NotNullOrEmpty(
        inGameLocale, "OnSetGameLanguage() has been called with an empty or null inGameLocale.");
    return Do("OnSetGameLanguage", isNamed, [&] {
        using Locale = TelvoGameLocale;
        const QString type = localeType.isEmpty() ? "game_ui_lang" : localeType;
        if (ShouldTrack(SamplerQuestion::GameLanguage)) {
            _state.Track.Log(
                TrackLanguage{.Language = inGameLocale, .Taxonomy = {.Kingdom = "game_locale"}, .IsChanged = true});
            _state.Track.Log(
                TrackCount{.Counter = "locale", .Value = 1, .Taxonomy = {.Kingdom = inGameLocale, .Phylum = type}});
            _state.Track.Log(Locale{.Kingdom = inGameLocale,
                                    .Phylum = type == "game_ui_lang" ? Locale::EPhylum::GameUiLang
                                                                     : Locale::EPhylum::GameboardLang});
        }
        hooks.SetGameLanguage.Raise(inGameLocale);
    });
}

bool AnalyticsService::OnLevelUp(const QString& level) {
    const bool isNamed =
        Preconditions::NotNullOrEmpty(level, "OnLevelUp() has been called with an empty or null level.");
    return Do("OnLevelUp", isNamed, [&] {
        if (ShouldTrack(SamplerQuestion::LevelUp))
            _state.Track.Log(TrackLevel{.Level = StringUtil::TryParseInvariant<int32_t>(level).value_or(-1)});
        hooks.LevelUp.Raise(level);
    });
}

bool AnalyticsService::OnFtueCompleted() {
    return Do("OnFtueCompleted", true, [&] {
        if (ShouldTrack(SamplerQuestion::FtueCompleted))
            _state.Track.Log(TrackCount{.Counter = "game_actions", .Value = 1, .Attribute = "FTUEComplete"});
        hooks.FtueCompleted.Raise();
    });
}

bool AnalyticsService::OnTutorialCompleted(const QString& tutorialName) {
    return Do("OnTutorialCompleted", true, [&] {
        if (ShouldTrack(SamplerQuestion::TutorialCompleted, {tutorialName}))
            _state.Track.Log(TrackCount{.Counter = "game_actions",
                                        .Value = 1,
                                        .Taxonomy = {.Kingdom = tutorialName},
                                        .Attribute = "TutorialComplete"});
        hooks.TutorialCompleted.Raise(tutorialName);
    });
}

bool AnalyticsService::OnUserRegistered(Snid network) {
    return Do("OnUserRegistered", true, [&] {
        _state.Track.Log(TrackCount{.Counter = "game_actions",
                                    .Value = 1,
                                    .Taxonomy = {.Kingdom = NameOf(network)},
                                    .Attribute = "Registration"});
        hooks.UserRegistered.Raise(network);
    });
}

bool AnalyticsService::Count(const QString& counter, int32_t value, const QStringList& parameters) {
    const bool isNamed =
        Preconditions::NotNullOrEmpty(counter, "Count() has been called with an empty or null counter.");
    return Do("OnCount", isNamed, [&] {
        if (ShouldTrack(SamplerQuestion::Count, QStringList(counter) + parameters))
            _state.Track.Log(TrackCount{.Counter = counter,
                                        .Value = value,
                                        .Taxonomy = TaxonomyOf({}, parameters),
                                        .Attribute = _state.SessionId});
        hooks.Count.Raise(counter, value, parameters);
    });
}

bool AnalyticsService::OnGameAction(const QString& gameAction, int32_t value, const QStringList& parameters) {
    const bool isNamed =
        Preconditions::NotNullOrEmpty(gameAction, "OnGameAction() has been called with an empty or null gameAction.");
    return Do("OnGameAction", isNamed, [&] {
        if (ShouldTrack(SamplerQuestion::GameAction, QStringList(gameAction) + parameters))
            _state.Track.Log(TrackCount{.Counter = "game_actions",
                                        .Value = value,
                                        .Taxonomy = TaxonomyOf(gameAction, parameters),
                                        .Attribute = _state.SessionId});
        hooks.GameAction.Raise(gameAction, value, parameters);
    });
}

bool AnalyticsService::OnSuccessfulPurchase(const Purchase& purchase) {
    MultiPreconditions checks;
    checks.NotNullOrEmpty(purchase.TransactionId,
                          "Transaction info or transaction Id has not been set during OnSuccessfulPurchase() call.");
    checks.True(IsCurrency(purchase.LocalCurrency), "Currency '{0}' is not correct during OnSuccessfulPurchase() call.",
                purchase.LocalCurrency);
    checks.True(purchase.PriceInLocalCurrency > 0, "Local currency price '{0}' must be strictly positive.",
                purchase.PriceInLocalCurrency);
    checks.NotNullOrEmpty(purchase.GameCurrency, "Game currency has not been set during OnSuccessfulPurchase() call.");
    checks.True(purchase.AmountOfGameCurrencyPurchased > 0, "Amount of game currency '{0}' must be strictly positive.",
                purchase.AmountOfGameCurrencyPurchased);
    checks.True(purchase.PriceInUSD > 0, "Product price '{0}' must be strictly positive.", purchase.PriceInUSD);
    return Do("OnSuccessfulPurchase", checks.IsSuccessful(), [&] {
        _state.Track.Log(TrackPayment{.Amount1 = Whole<int32_t>(purchase.AmountOfGameCurrencyPurchased),
                                      .Currency1 = purchase.GameCurrency,
                                      .TransId = purchase.TransactionId,
                                      .Amount2 = Whole<int32_t>(purchase.PriceInLocalCurrency)});
        hooks.SuccessfulPurchase.Raise(purchase);
    });
}

bool AnalyticsService::OnGameEconomyAction(const EconomyAction& action) {
    const bool isMixed = action.Kind == GameEconomy::MixedSpend;
    MultiPreconditions checks;
    checks.True(action.BalanceAfter >= 0, "balanceAfter >= 0");
    checks.NotNullOrEmpty(action.Currency, "Currency can't be null or empty.");
    checks.True(isMixed == action.PaidAmountIfMixedSpend.has_value(),
                isMixed ? "paidAmountIfMixed should be set for GameEconomy.MixedSpend."
                        : "paidAmountIfMixed can only be set for GameEconomy.MixedSpend.");
    const auto category = CategoryOf(action.CategoryAndFeaturePath);
    return Do("OnGameEconomyAction", checks.IsSuccessful() && category, [&] {
        if (ShouldTrack(SamplerQuestion::GameEconomyAction,
                        {action.Currency, action.CategoryAndFeaturePath.trimmed()})) {
            const Flow flow = FlowOf(action);
            _state.Track.Log(TrackEconomy{.Amount1 = static_cast<double>(Whole<int32_t>(action.Amount)),
                                          .Currency1 = action.Currency,
                                          .Taxonomy = *category,
                                          .CurrencyFlow = flow.name,
                                          .Amount2 = flow.paid,
                                          .Amount3 = flow.free,
                                          .TotalAmount = action.BalanceAfter});
            _state.Track.Log(EventOf(action, *category));
        }
        hooks.GameEconomyAction.Raise(action);
    });
}

TrackMessage AnalyticsService::Notification(const QString& templateName, const QString& notificationId) const {
    const auto session = _client ? _client->Session() : nullptr;
    return {.ToXidList = session ? std::vector{session->Xid().Value} : std::vector<int64_t>(),
            .Channel = notificationChannel,
            .OverrideTaxonomy = {.Kingdom = "game_client", .Family = templateName + '|' + notificationId}};
}

bool AnalyticsService::OnLocalNotificationScheduled(const QString& templateName, const QString& notificationId,
                                                    const QDateTime& deliveryTime) {
    MultiPreconditions checks;
    checks.False(
        templateName.isEmpty() || notificationId.isEmpty(),
        "OnLocalNotificationScheduled() has been called with an empty or null templateName or notificationId.");
    checks.True(deliveryTime.timeSpec() == Qt::UTC && deliveryTime.toMSecsSinceEpoch() > _state.Now(),
                "OnLocalNotificationScheduled() has been called with a deliveryTime not in the future or not UTC.");
    return Do("OnLocalNotificationScheduled", checks.IsSuccessful(), [&] {
        if (ShouldTrack(SamplerQuestion::LocalNotification, {templateName})) {
            TrackMessage message = Notification(templateName, notificationId);
            message.OverrideFromTime = deliveryTime;
            message.Status = "c:scheduled";
            _state.Track.LogMessage(message);
        }
        hooks.LocalNotificationScheduled.Raise(templateName, notificationId, deliveryTime);
    });
}

bool AnalyticsService::OnLocalNotificationCanceled(const QString& templateName, const QString& notificationId) {
    const bool isNamed = Preconditions::False(
        templateName.isEmpty() || notificationId.isEmpty(),
        "OnLocalNotificationCanceled() has been called with an empty or null templateName or notificationId.");
    return Do("OnLocalNotificationCanceled", isNamed, [&] {
        if (ShouldTrack(SamplerQuestion::LocalNotification, {templateName})) {
            TrackMessage message = Notification(templateName, notificationId);
            message.Status = "d:canceled";
            _state.Track.LogMessage(message);
        }
        hooks.LocalNotificationCanceled.Raise(templateName, notificationId);
    });
}

bool AnalyticsService::OnLocalNotificationClicked(const QString& templateName, const QString& notificationId) {
    const bool isNamed = Preconditions::False(
        templateName.isEmpty() || notificationId.isEmpty(),
        "OnLocalNotificationClicked() has been called with an empty or null templateName or notificationId.");
    return Do("OnLocalNotificationClicked", isNamed, [&] {
        if (ShouldTrack(SamplerQuestion::LocalNotification, {templateName}))
            _state.Track.LogMessageClick(
                {.OverrideChannel = notificationChannel,
                 .ClickTypes = {"click"},
                 .OverrideTaxonomy = Notification(templateName, notificationId).OverrideTaxonomy});
        hooks.LocalNotificationClicked.Raise(templateName, notificationId);
    });
}

bool AnalyticsService::OnPushNotificationClicked(const QString& sendKey) {
    const bool isNamed = Preconditions::NotNullOrEmpty(
        sendKey, "OnPushNotificationClicked() has been called with an empty or null sendKey.");
    return Do("OnPushNotificationClicked", isNamed, [&] {
        if (ShouldTrack(SamplerQuestion::PushNotification))
            _state.Track.Log(TrackMessageClickSendKey{.SendKey = sendKey, .ClickTypes = {"click"}});
        hooks.PushNotificationClicked.Raise(sendKey);
    });
}

// Also of a crash before the start, which says nothing of a session.
bool AnalyticsService::OnCrash(const QString& crashInfo) {
    const QString info = crashInfo.isEmpty() ? "None" : crashInfo;
    const double seconds = static_cast<double>(_session.Length()) / 1000;
    if (_state.Log)
        _state.Log->Log(_state.Measurement("crash", "crash", _state.CurrentPhaseText(),
                                           {{"crashInfo", info}, {"sessionDuration", seconds}}));
    else
        _state.Track.Log(TrackCount{.Counter = "crash",
                                    .Value = static_cast<int64_t>(seconds),
                                    .Taxonomy = {.Kingdom = "error", .Genus = _state.Settings.AppVersion},
                                    .Attribute = info});
    if (_state.HasStarted) {
        _session.Save();
        _state.Track.RefreshAppLoadId("OnCrash", true);
    }
    hooks.Crash.Raise(info);
    HeartBeat();
    return true;
}
