#pragma once

#include "sdk/ads/BannerUtils.h"
#include "sdk/core/Event.h"
#include "sdk/core/Single.h"
#include "sdk/core/Task.h"

#include <QStringList>

#include <variant>

class PlatformObject;
class Preferences;
class WebClient;

// What the calls of a platform object take and answer.
using PlatformValue = std::variant<std::monostate, bool, int32_t, int64_t, QString, std::shared_ptr<PlatformObject>>;
using PlatformValues = std::vector<PlatformValue>;

// An object of the platform's own language, or one of its classes: there the method "new" makes an object.
class PlatformObject {
public:
    PlatformObject() = default;
    PlatformObject(const PlatformObject&) = delete;
    PlatformObject& operator=(const PlatformObject&) = delete;
    virtual ~PlatformObject() = default;

    virtual PlatformValue Call(const QString& method, const PlatformValues& arguments = {}) = 0;
};

// What an SDK has to say, in a later frame than the call that led to it.
struct AdsMessage {
    QString Name;
    QString Text;
};

// How the ad networks and the consent platform know this application.
struct AdsSettings {
    QString AppId;
    QString EngineUrl; // of the service that knows how players are asked for consent
    QString OfferwallKey;
    QString ConsentPlatform; // its name, as that service and the ads SDK call it
    QString ConsentSettingsId;
};

// The platform's SDKs for ads, for consent and for the wall of offers. Without one there is no advertising.
class AdsPlatform : public Single<AdsPlatform>, public std::enable_shared_from_this<AdsPlatform> {
public:
    AdsPlatform(AdsSettings settings, WebClient& web, Preferences& preferences)
        : settings(std::move(settings)),
          web(web),
          preferences(preferences) {}
    virtual ~AdsPlatform() = default;

    virtual std::shared_ptr<PlatformObject> Class(const QString& name) = 0;
    PlatformValue Call(const QString& className, const QString& method, const PlatformValues& arguments = {}) {
        return Class(className)->Call(method, arguments);
    }
    std::shared_ptr<PlatformObject> New(const QString& className, const PlatformValues& arguments = {});
    PlatformValue Activity() { return Call("org.qtproject.qt.android.QtNative", "activity"); }

    // Whether the device's advertising id may be used. A phone may ask the player first.
    virtual Task<bool> CheckAuthorization();

    std::function<AdsScreen()> screen = [] { return AdsScreen(); };

    Event<AdsMessage> received;
    Task<AdsMessage> Next(QStringList names); // the first with one of these names

    const AdsSettings settings;
    WebClient& web;
    Preferences& preferences; // of the device

    Lifetime lifetime;
};

template <class T> T ValueOr(const PlatformValue& value, T otherwise) {
    const T* held = std::get_if<T>(&value);
    return held ? *held : otherwise;
}
