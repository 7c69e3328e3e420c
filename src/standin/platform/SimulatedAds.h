#pragma once

#include "sdk/ads/AdsPlatform.h"
#include "sdk/core/FrameClock.h"
#include "sdk/core/Undo.h"
#include "sdk/core/json/JsonValue.h"

#include <set>

class GameServer;

// What covers the game while it stands: an ad, or a question with its answers.
struct AdPage {
    QString Title;
    std::chrono::milliseconds Length{}; // after which it closes by itself; 0 for never
    QStringList Answers;
};

// What lies over the game and leaves it alone.
struct AdStrip {
    QString Title;
    QRect Place; // in pixels
    std::function<void()> tapped;
};

// The networks that show ads, ask for consent and have a wall of offers.
class SimulatedAds : public AdsPlatform {
public:
    SimulatedAds(GameServer& server, const QString& url, WebClient& web, Preferences& preferences);
    ~SimulatedAds() override { lifetime.End(); }

    std::shared_ptr<PlatformObject> Class(const QString& name) override;

    // How the player has left the page: by an answer, or -1 for its cross. Without a window its time passes, or the
    // first answer is taken.
    std::function<Task<int>(AdPage page)> show;
    std::function<Undo(AdStrip strip)> place; // until the handle ends
    Event<> pageClosed;                       // a phone brings the game back to the front

    Event<QString, PlatformValues> called; // each method, with what it was told

    int livingAds = 0; // which the game has made and not thrown away

private:
    class Object;
    using AdObject = std::shared_ptr<Object>;

    static AdObject AdIn(const PlatformValues& arguments);
    void Follow(const char* method, std::function<void(const AdObject& ad, const PlatformValues&)> action);

    void AnswerSession();
    void MakeAds();
    void AnswerStrips();
    void AnswerPages(); // which cover the game
    void AnswerContent();
    void AnswerTesters();
    void AnswerConsent();
    void AnswerWall();
    std::optional<QString> Said(const char* word) const;
    bool HasOtherAds() const; // than those for which a player asks

    bool IsQuestion(const Object& ad) const; // for the player's consent

    Task<void> Tell(QString name, QString text = {});
    Task<void> Load(AdObject ad);
    Task<void> LoadContent(AdObject loader, QString slot);
    Task<void> ShowAd(AdObject ad, QString surface);
    Task<void> ShowStrip(AdObject ad);
    Task<void> OpenIcon(AdObject icon);
    void TrackImpression(const Object& ad);
    Task<void> GiveCredit(AdObject ad, QString surface);
    Task<int> ShowPage(AdPage page);
    Task<void> AskForConsent(bool isFirst);
    void KeepConsents(int answer); // of the player
    JsonObject Consents() const;
    Task<void> ShowOffers(bool areForChips);

    GameServer& _server;
    std::map<QString, std::function<PlatformValue(Object& self, const PlatformValues& arguments)>> _answers;
    QString _playerId;
    QString _wallsPlayer;
    QString _privacyPolicy;
    std::map<bool, QString> _lastImpressions; // of a banner, and of all others
    std::set<QString> _refusedCredits;
    std::set<QString> _slowSlots;                      // that have kept the game waiting once
    std::map<QString, std::weak_ptr<Object>> _loaders; // of custom content, by its lines
    int32_t _lastNumber = 6;
    int _tokens = 0;
    int _shown = 0;
    bool _isPaused = false;
    bool _isConsentWanted = false;
};
