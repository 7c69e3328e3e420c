#pragma once

#include "sdk/ads/AdsPlatform.h"
#include "sdk/core/FrameClock.h"
#include "sdk/core/json/JsonValue.h"

class GameServer;

// What covers the game while it stands: an ad, or a question with its answers.
struct AdPage {
    QString Title;
    std::chrono::milliseconds Length{}; // after which it closes by itself; 0 for never
    QStringList Answers;
};

// The networks that show ads, ask for consent and have a wall of offers.
class SimulatedAds : public AdsPlatform {
public:
    SimulatedAds(GameServer& server, const QString& url, WebClient& web, Preferences& preferences);
    ~SimulatedAds() override { lifetime.End(); }

    std::shared_ptr<PlatformObject> Class(const QString& name) override;

    // How the player has left it: by an answer, or -1 for its cross. Without a window its time passes, or he takes the
    // first answer.
    std::function<Task<int>(AdPage page)> show;
    Event<> pageClosed; // a phone brings the game back to the front

private:
    class Object;

    PlatformValue Call(Object& self, const QString& method, const PlatformValues& arguments);
    std::optional<QString> Said(const char* word) const;
    bool HasOtherAds() const; // than those for which a player asks
    Task<void> Tell(QString name, QString text = {});
    Task<void> Load(std::shared_ptr<Object> ad);
    Task<void> ShowAd(std::shared_ptr<Object> ad, QString surface);
    Task<int> ShowPage(AdPage page);
    Task<void> AskForConsent(bool isFirst);
    JsonObject Consents() const;
    Task<void> ShowOffers(bool areForChips);

    GameServer& _server;
    QString _playerId;
    QString _wallsPlayer;
    int32_t _lastNumber = 6;
    int _tokens = 0;
    int _shown = 0;
    bool _hasBeenSlow = false;
};
