#include "sdk/ads/Ad.h"

#include "sdk/ads/MoskManager.h"
#include "sdk/core/json/Json.h"
#include "sdk/core/json/JsonRecord.h"

#include <algorithm>
#include <array>
#include <map>

namespace {

// The letters are the arguments in their order: the [a]ctivity, the [o]bject, the [s]lot, the s[u]rface, the [p]lace
// with its size, and the largest si[z]e.
struct AdCall {
    const char* Method = nullptr;
    const char* Arguments = "";
};

const std::map<AdKind, std::array<AdCall, 7>> calls{
    {AdKind::Banner,
     {{{"createBannerView", "asp"},
       {},
       {},
       {"showBannerAd", "o"},
       {"hide", "o"},
       {"destroyBannerAd", "o"},
       {"setBannerAdPosition", "aop"}}}},
    {AdKind::Prestitial,
     {{{"createPrestitialAd", "as"},
       {"precachePrestitialAd", "o"},
       {"isPrestitialAdAvailable", "o"},
       {"showIfAvailable", "o"},
       {},
       {"destroyPrestitialAd", "o"}}}},
    {AdKind::Interstitial,
     {{{"createInterstitialAd", "as"},
       {"precacheInterstitialAd", "o"},
       {"isInterstitialAdAvailable", "o"},
       {"showInterstitialAd", "ou"},
       {},
       {"destroyInterstitialAd", "o"}}}},
    {AdKind::Rewarded,
     {{{"createRewardedAd", "as"},
       {"precacheRewardedAd", "o"},
       {"isRewardedAdAvailable", "o"},
       {"showRewardedAd", "oau"},
       {},
       {"destroyRewardedAd", "o"}}}},
    {AdKind::DynamicAdPlacement,
     {{{"createDAPView", "asuz"}, {}, {}, {"showDAP", "aop"}, {"hideDAP", "o"}, {"destroyDAP", "o"}}}},
    {AdKind::CustomContent,
     {{{"createCustomContentLoader", ""},
       {"loadCustomContent", "aos"},
       {},
       {},
       {},
       {"destroyCustomContentLoader", "o"}}}}};

// The letters are the fields behind the ad's number: the s[u]rface, the s[t]age, the [i]mpression, the [c]redit, the
// [s]lot, the [l]ine item, the add[r]ess, the [e]rror, and any number of ite[m]s.
struct AdMessageRow {
    const char* Message;
    AdKind Kind;
    AdStep Step;
    const char* Fields = "";
    const char* Name = nullptr; // where the game calls it otherwise
};

using enum AdKind;
using enum AdStep;

constexpr AdMessageRow rows[]{
    {"OnBannerAdDisplayed", Banner, Displayed},
    {"OnBannerAdClicked", Banner, Clicked},
    {"OnBannerAdFailedToDisplay", Banner, FailedToDisplay},
    {"OnBannerAdFailedMemoryThreshold", Banner, FailedMemoryThreshold, "t"},
    {"OnDapIconLoaded", DynamicAdPlacement, Loaded, "u", "OnDAPIconLoaded"},
    {"OnDAPIconDisplayed", DynamicAdPlacement, Displayed, "u"},
    {"OnDAPIconClicked", DynamicAdPlacement, Clicked, "u"},
    {"OnDAPIconFailedToDisplay", DynamicAdPlacement, FailedToDisplay, "u"},
    {"OnDAPFailedMemoryThreshold", DynamicAdPlacement, FailedMemoryThreshold, "ut"},
    {"OnFullScreenAdDisplayed", DynamicAdPlacement, Displayed, "u"},
    {"OnFullSreenAdClicked", DynamicAdPlacement, Clicked, "u"},
    {"OnFullScreenAdFailedToDisplay", DynamicAdPlacement, FailedToDisplay, "u"},
    {"OnFullScreenAdFailedToLoad", DynamicAdPlacement, FailedToLoad, "u"},
    {"OnFullScreenAdLoaded", DynamicAdPlacement, Loaded, "u"},
    {"OnFullScreenAdDismissed", DynamicAdPlacement, Dismissed, "uc"},
    {"OnInterstitialAdLoaded", Interstitial, Loaded},
    {"OnInterstitialAdDisplayed", Interstitial, Displayed, "u"},
    {"OnInterstitialAdClicked", Interstitial, Clicked, "u"},
    {"OnInterstitialAdDismissed", Interstitial, Dismissed, "u"},
    {"OnInterstitialAdSkipped", Interstitial, Skipped},
    {"OnInterstitialAdFailedToDisplay", Interstitial, FailedToDisplay, "u"},
    {"OnInterstitialAdFailedToLoad", Interstitial, FailedToLoad},
    {"OnInterstitialAdFailedMemoryThreshold", Interstitial, FailedMemoryThreshold, "tu"},
    {"OnPrestitialAdLoaded", Prestitial, Loaded},
    {"OnPrestitialAdDisplayed", Prestitial, Displayed},
    {"OnPrestitialAdClicked", Prestitial, Clicked},
    {"OnPrestitialAdDismissed", Prestitial, Dismissed},
    {"OnPrestitialAdSkipped", Prestitial, Skipped},
    {"OnPrestitialAdFailedToDisplay", Prestitial, FailedToDisplay},
    {"OnPrestitialAdFailedToLoad", Prestitial, FailedToLoad},
    {"OnPrestitialAdFailedMemoryThreshold", Prestitial, FailedMemoryThreshold, "t"},
    {"OnRewardedAdLoaded", Rewarded, Loaded, "i"},
    {"OnRewardedAdDisplayed", Rewarded, Displayed, "ui"},
    {"OnRewardedAdClicked", Rewarded, Clicked, "ui"},
    {"OnRewardedAdDismissed", Rewarded, Dismissed, "cui", "OnRewardedAdDismissedWithResult"},
    {"OnRewardedAdFailedToDisplay", Rewarded, FailedToDisplay, "ui"},
    {"OnRewardedAdFailedToLoad", Rewarded, FailedToLoad},
    {"OnRewardedAdFailedMemoryThreshold", Rewarded, FailedMemoryThreshold, "tu"},
    {"OnCustomContentLoaded", CustomContent, Loaded, "sm"},
    {"OnCustomContentFailedToLoad", CustomContent, FailedToLoad, "se"},
    {"OnHandledClick", CustomContent, HandledClick, "slr", "OnCustomContentHandledClick"},
    {"OnFailedHandleClick", CustomContent, FailedHandleClick, "slre", "OnCustomContentFailedHandleClick"}};

std::vector<AdContent> ContentsOf(const QStringList& items) {
    std::vector<AdContent> contents;
    for (const QString& item : items) {
        const QStringList parts = item.split(':');
        if (parts.size() == 3)
            contents.push_back({parts[0], parts[1], QString::fromUtf8(QByteArray::fromBase64(parts[2].toLatin1()))});
    }
    return contents;
}

void Set(AdEvent& event, char field, const QString& text) {
    switch (field) {
    case 'u':
        event.SurfaceName = text;
        break;
    case 't':
        event.Stage = text;
        break;
    case 'i':
        event.ImpressionId = text;
        break;
    case 'c':
        event.DidReceiveCredit = text == "1";
        break;
    case 's':
        event.SlotName = text;
        break;
    case 'l':
        event.LineItemId = text;
        break;
    case 'r':
        event.Url = text;
        break;
    case 'e':
        event.ErrorMessage = text;
        break;
    }
}

} // namespace

std::optional<AdEvent> AdEvent::Of(const AdsMessage& message) {
    const auto* const row = std::ranges::find_if(rows, [&](const auto& each) { return message.Name == each.Message; });
    if (row == std::end(rows))
        return std::nullopt;
    const QStringList fields = message.Text.split(row->Kind == AdKind::CustomContent ? '|' : ':');
    const QString letters = row->Fields;
    const bool hasItems = letters.endsWith('m');
    const qsizetype count = letters.size() - hasItems;
    bool isNumber = false;
    AdEvent event{.Name = row->Name ? row->Name : row->Message, .Kind = row->Kind, .Step = row->Step};
    event.Number = fields.front().toInt(&isNumber);
    if (!isNumber || fields.size() <= count)
        return std::nullopt;
    const bool isClick = row->Step == HandledClick || row->Step == FailedHandleClick;
    if (isClick && fields.size() > count + 1) // an address with a separator in it: nobody knows where it ends
        return event;
    for (qsizetype i = 0; i < count; ++i)
        Set(event, letters[i].toLatin1(), fields[i + 1]);
    if (hasItems)
        event.Contents = ContentsOf(fields.sliced(count + 1));
    return event;
}

Ad::Ad(AdsPlatform& platform, AdKind kind, const QString& slot, const QString& surface, const QRect& place)
    : Kind(kind),
      SlotName(slot),
      Place(place),
      _platform(platform) {
    _object = ValueOr<std::shared_ptr<PlatformObject>>(Do(AdAction::Create, surface), nullptr);
    if (_object)
        _number = ValueOr(_object->Call("hashCode"), 0);
    if (kind == AdKind::DynamicAdPlacement) // what was the largest size is now its place, until it has one
        Place = {0, 0, 0, 0};
}

PlatformValue Ad::Do(AdAction action, const QString& surface) {
    const AdCall& call = calls.at(Kind)[static_cast<size_t>(action)];
    return call.Method && (_object || action == AdAction::Create) ? Call(call.Method, call.Arguments, surface)
                                                                  : PlatformValue();
}

std::optional<BrandedHudIcon> Ad::Icon() {
    const QString text = ValueOr(Ask("getBrandedHudIcon"), QString());
    if (text.isEmpty())
        return std::nullopt;
    return JsonRecord::Read<BrandedHudIcon>(Json::Object(text.toUtf8()));
}

PlatformValue Ad::Call(const QString& method, const char* arguments, const QString& surface) {
    PlatformValues values;
    for (const char each : std::string_view(arguments)) {
        if (each == 'a')
            values.push_back(_platform.Activity());
        else if (each == 'o')
            values.emplace_back(_object);
        else if (each == 's')
            values.emplace_back(SlotName);
        else if (each == 'u')
            values.emplace_back(surface);
        else if (each == 'p')
            values.insert(values.end(), {Place.x(), Place.y(), Place.width(), Place.height()});
        else
            values.insert(values.end(), {Place.width(), Place.height()});
    }
    return _platform.Call(MoskManager::Bridge, method, values);
}
