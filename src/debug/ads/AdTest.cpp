#include "debug/ads/AdTest.h"

#include "debug/ads/AdsMenu.h"
#include "engine/content/TextureCache.h"
#include "game/foundation/Logger.h"
#include "sdk/platform/http/WebClient.h"

#include <QBuffer>
#include <QSysInfo>

namespace {

struct TestButton {
    const char* Name;
    const char* After; // which buttons can be pressed after this one
};

// {0} is the surface, {1} the stage at which memory was low, {2} the address, {3} the error.
struct TestMessage {
    const char* Event;
    const char* LogName;
    const char* Text;
    bool IsAutomatic = false; // a dialog if testers have chosen dialogs, else a toast
};

constexpr int64_t placeholderLoadId = 123456789;
constexpr QSize largestIcon(1920, 1080);

} // namespace

struct AdTestKind {
    const char* Key;
    AdKind Kind;
    const char* LogPrefix;
    std::vector<TestButton> Buttons;
    std::vector<TestMessage> Messages;
    bool HasImpression = true;
};

namespace {

const std::vector<TestButton> fullScreenButtons{
    {"Create", "0111"}, {"Precache", "0011"}, {"Show", "0001"}, {"Dispose", "1000"}};
const std::vector<TestButton> stripButtons{{"Create", "0100"}, {"Show", "0011"}, {"Hide", "0101"}, {"Dispose", "1000"}};

const std::vector<AdTestKind> kinds{
    {"RWD",
     AdKind::Rewarded,
     "MoskUIRewardedManager: ",
     fullScreenButtons,
     {{"OnRewardedAdClicked", "HandleAdClicked", "Ad clicked. At surface: '{0}'"},
      {"OnRewardedAdDisplayed", "OnAdDisplayed", "Ad displayed. At surface: '{0}'"},
      {"OnRewardedAdFailedToDisplay", "HandleAdFailedToDisplay", "Ad failed to display. at surface: '{0}'"},
      {"OnRewardedAdFailedMemoryThreshold", "HandleAdFailedMemoryThreshold",
       "Ad failed memory threshold: low memory at '{1}' at surface: '{0}'"},
      {"OnRewardedAdFailedToLoad", "HandleAdFailedToLoad", "Ad failed to load.", true},
      {"OnRewardedAdDismissedWithResult", "HandleAdDismissed", "Ad dismissed {4} credit. At surface: '{0}'"},
      {"OnRewardedAdLoaded", "HandleAdLoaded", "Ad loaded.", true}}},
    {"RMD",
     AdKind::Rewarded,
     "MoskUIRewardedMultipleAdSlotManager: ",
     {{"Create", "0100"}, {"Precache", "0001"}, {"Show", "0001"}, {"Dispose", "1000"}},
     {{"OnRewardedAdClicked", "HandleAdClicked", "Ad clicked. At surface: '{0}'"},
      {"OnRewardedAdDisplayed", "OnAdDisplayed", "Ad displayed. At surface: '{0}'"},
      {"OnRewardedAdFailedToDisplay", "HandleAdFailedToDisplay", "Ad failed to display. At surface:'{0}'"},
      {"OnRewardedAdFailedMemoryThreshold", "HandleAdFailedMemoryThreshold",
       "Ad failed to display: low memory at '{1}' at surface '{0}' "},
      {"OnRewardedAdFailedToLoad", "HandleAdFailedToLoad", "Ad failed to load."},
      {"OnRewardedAdDismissedWithResult", "HandleAdDismissed", "Ad dismissed {4} credit."},
      {"OnRewardedAdLoaded", "HandleAdLoaded", "Ad loaded."}},
     false},
    {"I12",
     AdKind::Interstitial,
     "MoskUIInterstitialManager: ",
     fullScreenButtons,
     {{"OnInterstitialAdClicked", "HandleAdClicked", "Ad clicked at surface {0}"},
      {"OnInterstitialAdDisplayed", "OnAdDisplayed", "Ad displayed at surface {0}"},
      {"OnInterstitialAdFailedToDisplay", "HandleAdFailedToDisplay", "Ad failed to display at surface {0}"},
      {"OnInterstitialAdFailedMemoryThreshold", "HandleAdFailedMemoryThreshold",
       "Ad failed to display: low memory at '{1}' at surface {0}"},
      {"OnInterstitialAdSkipped", "HandleAdSkipped", "Ad skipped."},
      {"OnInterstitialAdDismissed", "HandleAdDismissed", "Ad dismissed at surface {0}"},
      {"OnInterstitialAdFailedToLoad", "HandleAdFailedToLoad", "Ad failed to load.", true},
      {"OnInterstitialAdLoaded", "HandleAdLoaded", "Ad Loaded.", true}}},
    {"PRE",
     AdKind::Prestitial,
     "MoskUIPrestitialManager: ",
     fullScreenButtons,
     {{"OnPrestitialAdClicked", "HandleAdClicked", "Ad clicked."},
      {"OnPrestitialAdDisplayed", "HandleAdDisplayed", "Ad displayed."},
      {"OnPrestitialAdFailedToDisplay", "HandleAdFailedToDisplay", "Ad failed to display."},
      {"OnPrestitialAdSkipped", "HandleAdSkipped", "Ad skipped."},
      {"OnPrestitialAdLoaded", "HandleAdLoaded", "Ad loaded."},
      {"OnPrestitialAdFailedToLoad", "HandleAdFailedToLoad", "Ad failed to load."},
      {"OnPrestitialAdDismissed", "HandleAdDismissed", "Ad dismissed."}}},
    {"BAN",
     AdKind::Banner,
     "MoskUIBannerManager: ",
     stripButtons,
     {{"OnBannerAdClicked", "HandleAdClicked", "Ad clicked."},
      {"OnBannerAdDisplayed", "HandleOnAdDisplayed", "Ad displayed.", true},
      {"OnBannerAdFailedToDisplay", "HandleAdFailedToDisplay", "Ad failed to display.", true},
      {"OnBannerAdFailedMemoryThreshold", "HandleAdFailedMemoryThreshold",
       "Ad failed to display: low memory at '{1}'"}}},
    {"DAP",
     AdKind::DynamicAdPlacement,
     "MoskUIDAPManager: ",
     stripButtons,
     {{"OnDAPIconLoaded", "HandleDAPIconLoaded", "DAP Icon loaded at {0}."},
      {"OnDAPIconDisplayed", "HandleDAPIconDisplayed", "DAP Icon displayed at {0}."},
      {"OnDAPIconClicked", "HandleOnDAPIconClicked", "DAP Icon clicked at {0}.", true},
      {"OnDAPIconFailedToDisplay", "HandleDAPIconFailedToDisplay", "DAP Icon failed to display at {0}.", true},
      {"OnDAPFailedMemoryThreshold", "HandleDAPFailedMemoryThreshold",
       "DAP failed to display at {0}.: low memory at {1}"},
      {"OnFullScreenAdDisplayed", "HandleFullScreenAdDisplayed", "FullScreen Ad displayed at {0}"},
      {"OnFullSreenAdClicked", "HandleFullSreenAdClicked", "FullSreen Ad clicked at {0}"},
      {"OnFullScreenAdFailedToDisplay", "HandleFullScreenAdFailedToDisplay", "FullScreen Ad Failed to display at {0}"},
      {"OnFullScreenAdFailedToLoad", "HandleFullScreenAdFailedToLoad", "FullScreen Ad failed to load at {0}"},
      {"OnFullScreenAdLoaded", "HandleFullScreenAdLoaded", "FullScreen Ad loaded at {0}"},
      {"OnFullScreenAdDismissed", "HandleFullScreenAdDismissed", "FullScreen Ad dismissed at {0}"}}},
    {"CC",
     AdKind::CustomContent,
     "MoskUICustomContentManager: ",
     {{"Create", "011"}, {"Load", "011"}, {"Dispose", "010"}},
     {{"OnCustomContentFailedToLoad", "HandleContentFailedToLoad", "Error message: {3}"},
      {"OnCustomContentHandledClick", "HandleSucceededClickHandle", "Successfully handled click: {2}"},
      {"OnCustomContentFailedHandleClick", "HandleFailedClickHandle", "Failed to handle click: {2}"}},
     false}};

QString Fill(const char* text, const AdEvent& event) {
    return QString(text)
        .replace("{0}", event.SurfaceName)
        .replace("{1}", event.Stage)
        .replace("{2}", event.Url)
        .replace("{3}", event.ErrorMessage)
        .replace("{4}", event.DidReceiveCredit ? "with" : "without");
}

// A tablet in landscape has room for a larger banner.
AdSize FirstSizeOf(const AdsScreen& screen) {
    const bool lies = screen.Size.width() > screen.Size.height();
    return screen.IsTablet() && lies ? BannerUtils::Medium : BannerUtils::GetDefaultAdSize(screen);
}

bool IsSafe(const QUrl& url) { return url.scheme() == "https" || WebClient::IsLoopback(url); }

} // namespace

std::unique_ptr<AdTest> AdTest::Of(const QString& key, const QString& slots, AdsMenu& menu) {
    const auto kind = std::ranges::find_if(kinds, [&](const AdTestKind& each) { return key == each.Key; });
    return kind == kinds.end() ? nullptr : std::unique_ptr<AdTest>(new AdTest(*kind, slots, menu));
}

// For a single slot the ad is made at once.
AdTest::AdTest(const AdTestKind& kind, const QString& slots, AdsMenu& menu)
    : _kind(kind),
      _name(slots),
      _menu(menu),
      _ads(menu.Ads()),
      _areSeveral(kind.Key == QString("RMD")),
      _size(FirstSizeOf(menu.Screen())) {
    _ads.happened.Subscribe(lifetime, [this](const AdEvent& event) { OnEvent(event); });
    _ads.OnCreditValidated.Subscribe(
        lifetime, [this](const AdCredit& credit, const AdCreditReward& reward) { OnCredit(credit, reward); });
    for (const QString& slot : _areSeveral ? slots.split(',') : QStringList{slots})
        _slots.push_back({slot});
    if (!_areSeveral)
        Press(0, "Create");
}

// Only the ad of a single slot is thrown away; those of several slots stay.
AdTest::~AdTest() {
    lifetime.End();
    if (!_areSeveral)
        _ads.Destroy(_kind.Kind, _slots.front().Name);
}

QString AdTest::Surface() const {
    return _name + (_kind.Kind == AdKind::DynamicAdPlacement ? "_surfaceName" : "_SHOW_BUTTON");
}

// --- The buttons

void AdTest::Press(size_t place, const QString& button) {
    Slot& slot = _slots.at(place);
    const bool exists = _ads.Exists(_kind.Kind, slot.Name);
    if (!exists && button != "Create" && button != "Load")
        return;
    if (button == "Create") {
        if (exists)
            Dispose(slot);
        Create(slot);
    } else if (button == "Precache" || button == "Load") {
        _ads.Precache(_kind.Kind, slot.Name);
    } else if (button == "Show") {
        Show(slot);
    } else if (button == "Hide") {
        _ads.Hide(_kind.Kind, slot.Name);
    } else {
        Dispose(slot);
    }
    slot.State.clear();
    slot.Buttons =
        std::ranges::find_if(_kind.Buttons, [&](const TestButton& each) { return button == each.Name; })->After;
}

void AdTest::Create(const Slot& slot) {
    if (_kind.Kind == AdKind::Interstitial)
        _ads.SetMoskAppLoadId(placeholderLoadId);
    if (_kind.Kind == AdKind::Banner)
        return CreateBanner(slot.Name);
    _ads.Create(_kind.Kind, slot.Name, _kind.Kind == AdKind::DynamicAdPlacement ? Surface() : QString());
    if (_kind.Kind == AdKind::DynamicAdPlacement)
        _ads.SetPlace(_kind.Kind, slot.Name, _menu.IconPlace());
}

void AdTest::CreateBanner(const QString& slot) {
    if (_x.isEmpty() && _y.isEmpty())
        _ads.CreateBanner(slot, _size, _menu.Options().Banners(), true);
    else
        _ads.CreateBanner(slot, _size, QPoint(_x.toInt(), _y.toInt()));
}

void AdTest::Show(const Slot& slot) {
    if (_kind.Kind == AdKind::Rewarded && !_areSeveral) {
        Ad& ad = _ads.Create(_kind.Kind, slot.Name);
        ad.Report("didPromptAccept", Surface());
        ad.Report("didSurfaceClick", Surface());
    }
    _ads.Show(_kind.Kind, slot.Name, Surface());
}

void AdTest::Dispose(Slot& slot) {
    _ads.Destroy(_kind.Kind, slot.Name);
    _reward = "None";
    _icon = {};
    _iconPicture.clear();
}

void AdTest::Turn() {
    const Slot& slot = _slots.front();
    const bool isStrip = _kind.Kind == AdKind::Banner || _kind.Kind == AdKind::DynamicAdPlacement;
    if (!isStrip || !_ads.Exists(_kind.Kind, slot.Name))
        return;
    if (_kind.Kind == AdKind::DynamicAdPlacement)
        _ads.SetPlace(_kind.Kind, slot.Name, _menu.IconPlace());
    if (slot.Buttons == "0011") // the pattern of a visible ad
        _ads.Show(_kind.Kind, slot.Name, Surface());
}

// --- What is shown

std::vector<DebugRow> AdTest::Rows() {
    std::vector<DebugRow> rows;
    for (size_t place = 0; place < _slots.size(); ++place) {
        const Slot& slot = _slots[place];
        rows.push_back(DebugRow::Value("Slot", [name = slot.Name] { return name; }));
        for (size_t i = 0; i < _kind.Buttons.size(); ++i) {
            const QString name = _kind.Buttons[i].Name;
            DebugRow button = DebugRow::Button(name, [this, place, name] {
                Press(place, name);
                _menu.Refresh();
            });
            const bool isMeant = name == (slot.State == "Failed" ? "Precache" : "Show");
            if (!slot.State.isEmpty() && isMeant)
                button.Name += " (" + slot.State + ')';
            button.Share = static_cast<int>(_kind.Buttons.size());
            button.IsEnabled = slot.Buttons[static_cast<qsizetype>(i)] == '1';
            rows.push_back(std::move(button));
        }
    }
    if (_kind.Kind == AdKind::Rewarded || _kind.Kind == AdKind::DynamicAdPlacement)
        rows.push_back(DebugRow::Value("Reward", [this] { return _reward; }));
    if (!_iconPicture.isEmpty())
        AddIconRows(rows);
    if (_kind.Kind == AdKind::Banner || _kind.Kind == AdKind::DynamicAdPlacement)
        rows.push_back(
            DebugRow::Value("Device", [] { return "Device Name: <" + QSysInfo::prettyProductName().toLower() + '>'; }));
    if (_kind.Kind == AdKind::Banner)
        AddBannerRows(rows);
    if (_hasContents)
        AddContentRows(rows);
    if (_kind.HasImpression)
        rows.push_back(DebugRow::Button("Impression data", [this] { _menu.ShowImpression(); }));
    return rows;
}

void AdTest::AddBannerRows(std::vector<DebugRow>& rows) {
    const QSize screen = _menu.Screen().Size;
    rows.insert(rows.end(),
                {DebugRow::Number("Width", _size.Width), DebugRow::Number("Height", _size.Height),
                 DebugRow::Digits("X", _x), DebugRow::Digits("Y", _y), DebugRow::Value("Screen", [screen] {
                     return QString("Screen Width: %1\nScreen Height: %2").arg(screen.width()).arg(screen.height());
                 })});
    rows.push_back(DebugRow::Value("Banner", [this] {
        return QString("Banner Width: %1\nBanner Height: %2").arg(_size.Width).arg(_size.Height);
    }));
}

void AdTest::AddIconRows(std::vector<DebugRow>& rows) {
    DebugRow picture =
        DebugRow::Value(QStringList{_icon.title, _icon.subtext}.join('\n').trimmed(), [this] { return _iconPicture; });
    picture.Control = "picture";
    rows.push_back(std::move(picture));
    rows.push_back(DebugRow::Button("Dismiss icon", [this] {
        _iconPicture.clear();
        _menu.Refresh();
    }));
}

void AdTest::AddContentRows(std::vector<DebugRow>& rows) {
    const auto look = [this](const std::optional<AdContent>& content) {
        return [this, content] {
            _content = content;
            _menu.Refresh();
        };
    };
    const auto report = [this](const char* name, ContentReport report) {
        return DebugRow::Button(name, [this, name, report] {
            if (!_content)
                return;
            Logger::Info(QString(name).toLower() + ": " + _address);
            _ads.Report(report, _content->LineItemId, _address);
        });
    };
    if (_content) {
        rows.push_back(DebugRow::Button("< " + _content->SlotName, look(std::nullopt)));
        rows.push_back(DebugRow::Value("Line item: " + _content->LineItemId, [this] { return _content->Payload; }));
        rows.push_back(DebugRow::Text("Address", _address));
        rows.push_back(report("Handling", ContentReport::HandleClick));
        rows.push_back(report("Tracking", ContentReport::Clicked));
        return;
    }
    rows.push_back(DebugRow::Button("< " + (_contents.empty() ? "(Unknown)" : _contents.front().SlotName), [this] {
        _hasContents = false;
        _menu.Refresh();
    }));
    for (const AdContent& each : _contents)
        rows.push_back(DebugRow::Button("Line item: " + each.LineItemId, look(each)));
}

// --- Events of the ads

void AdTest::OnEvent(const AdEvent& event) {
    const auto slot = std::ranges::find(_slots, event.SlotName, &Slot::Name);
    if (event.Kind != _kind.Kind || (slot == _slots.end() && !_areSeveral))
        return;
    ShowMessage(event);
    if (event.Name == "OnCustomContentLoaded") {
        _contents = event.Contents;
        _hasContents = true;
        _content.reset();
    }
    const bool hasLoaded = event.Name == "OnRewardedAdLoaded" || event.Name == "OnInterstitialAdLoaded";
    if (hasLoaded && slot != _slots.end())
        Prompt(slot->Name);
    if (_areSeveral && slot != _slots.end()) {
        const bool hasFailed = event.Step == AdStep::FailedToLoad;
        if (hasLoaded || hasFailed || event.Step == AdStep::Displayed) {
            slot->State = hasLoaded ? "Loaded" : hasFailed ? "Failed" : "";
            slot->Buttons = hasLoaded ? "0011" : hasFailed ? "0101" : "0001";
        }
    }
    _menu.Refresh();
}

void AdTest::ShowMessage(const AdEvent& event) {
    const auto message = std::ranges::find(_kind.Messages, event.Name, &TestMessage::Event);
    if (message == _kind.Messages.end())
        return;
    const QString text = Fill(message->Text, event);
    Logger::Info(QString(_kind.LogPrefix) + message->LogName + ' ' + text);
    _menu.Messages().Show(text, message->IsAutomatic && _menu.Options().ShowsDialogs());
}

void AdTest::Prompt(const QString& slot) {
    Ad& ad = _ads.Create(_kind.Kind, slot);
    if (const auto icon = ad.Icon(); icon && !icon->url.isEmpty())
        ShowIcon(*icon);
    if (_kind.Kind == AdKind::Rewarded && !_areSeveral) {
        ad.Report("didPrompt", Surface());
        ad.Report("didSurface", Surface());
    }
}

// The test of an icon accepts the credits of all slots. A reward's signature is secret, and not shown.
void AdTest::OnCredit(const AdCredit& credit, const AdCreditReward& reward) {
    const bool isOurs = std::ranges::find(_slots, credit.slotName, &Slot::Name) != _slots.end();
    const bool isRewarding = _kind.Kind == AdKind::Rewarded || _kind.Kind == AdKind::DynamicAdPlacement;
    if (!isRewarding || (!isOurs && _kind.Key == QString("RWD")))
        return;
    const bool isGranted = !reward.Type.isEmpty();
    _reward = isGranted ? reward.Type + " = " + reward.Value : (_areSeveral ? "-" : " - ") + reward.Error;
    if (isGranted)
        Logger::Info(
            QString("%1HandleCreditValidationSuccess current reward: %2, %3; Validity: %4; at slotname: %5 "
                    "surface:%6")
                .arg(_kind.LogPrefix, reward.Type, reward.Value, reward.Validity, credit.slotName, credit.surfaceName));
    else
        Logger::Info(_kind.LogPrefix + QString("HandleCreditValidationFailure failed with error[,") + reward.Error);
    if (!_areSeveral)
        _menu.Messages().Show(QString("Credit Validation adSlot %1 for surface %2 %3: %4")
                                  .arg(credit.slotName, credit.surfaceName, isGranted ? "Success" : "Failed", _reward),
                              _menu.Options().ShowsDialogs());
    _menu.Refresh();
}

// The address and the size come from outside, so both are checked.
Task<void> AdTest::ShowIcon(BrandedHudIcon icon) {
    const auto picture =
        IsSafe(QUrl(icon.url)) ? co_await TextureCache::Instance().GetTextureForUrl(icon.url) : TextureCache::Picture();
    if (!picture || picture->isNull()) {
        const QString message = QString("Retrieve Image URL %1. Error: %2").arg(icon.url, "there is no picture");
        Logger::Info(_kind.LogPrefix + message);
        _menu.Messages().Toast(message);
        co_return;
    }
    const QSize wanted(static_cast<int>(std::clamp(icon.width, 0.0, 1e4)),
                       static_cast<int>(std::clamp(icon.height, 0.0, 1e4)));
    const QSize size = (wanted.isEmpty() ? picture->size() : wanted).boundedTo(largestIcon);
    QBuffer bytes;
    picture->scaled(size, Qt::IgnoreAspectRatio, Qt::SmoothTransformation).save(&bytes, "PNG");
    _icon = icon;
    _iconPicture = "data:image/png;base64," + QString::fromLatin1(bytes.data().toBase64());
    _menu.Refresh();
}
