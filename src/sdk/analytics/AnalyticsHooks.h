#pragma once

#include "sdk/analytics/GamePhase.h"
#include "sdk/core/Event.h"
#include "sdk/core/util/Snid.h"

#include <QDateTime>
#include <QStringList>

#include <chrono>
#include <optional>
#include <span>

NAMED_ENUM(CodeFlowState, Success, Failure, Missing)
NAMED_ENUM(GameEconomy, Free, Paid, MixedSpend)

// Something whose length was measured, and what the player saw when it began.
struct RecordedEvent {
    GamePhase Phase = GamePhase::InGame;
    QString UserData;
    QString EventName;
    QString EventUserData;
    std::chrono::milliseconds Duration{};
    bool Discarded = false; // it never ended
};

// Something that may succeed or fail, and how it did.
struct CodeFlow {
    GamePhase Phase = GamePhase::InGame;
    QString UserData;
    QString CodeFlowName;
    QString CodeFlowUserData;
    CodeFlowState State = CodeFlowState::Success;
    QString Info;
};

struct Purchase {
    QString TransactionId;
    QString ReceiptData;
    QString ReceiptSignature;
    QString ProductId;
    QString LocalCurrency;
    double PriceInLocalCurrency = 0;
    QString GameCurrency;
    double AmountOfGameCurrencyPurchased = 0;
    double PriceInUSD = 0;
};

struct EconomyAction {
    QString Currency;
    QString CategoryAndFeaturePath; // "shop/chips@offer"
    GameEconomy Kind = GameEconomy::Free;
    double Amount = 0;
    double BalanceAfter = 0;
    std::optional<double> PaidAmountIfMixedSpend;
};

// Tells other code what the engine has just reported.
struct AnalyticsHooks {
    Event<> AppStarted;
    Event<> AppShutdown;
    Event<> AppPaused;
    Event<> AppResumed;
    Event<Snid> UserAuthenticated;
    Event<QString> SetGameLanguage;
    Event<QString> StartInteractive; // with the user data
    Event<> StopInteractive;
    Event<> HeartBeat;
    Event<GamePhase, QString, double> TrackFrameTime;
    Event<const ::RecordedEvent&> RecordedEvent;
    Event<const ::RecordedEvent&> DiscardedRecordedEvent;
    Event<const ::CodeFlow&> CodeFlow;
    Event<const ::CodeFlow&> MissingCodeFlow;
    Event<const Purchase&> SuccessfulPurchase;
    Event<bool> RenewSession; // whether it is offline
    Event<QString> Crash;
    Event<QString> LevelUp;
    Event<> FtueCompleted;
    Event<QString> TutorialCompleted;
    Event<Snid> UserRegistered;
    Event<QString, int32_t, QStringList> Count;
    Event<QString, int32_t, QStringList> GameAction;
    Event<QString, QString, QDateTime> LocalNotificationScheduled;
    Event<QString, QString> LocalNotificationCanceled;
    Event<QString, QString> LocalNotificationClicked;
    Event<QString> PushNotificationClicked;
    Event<const EconomyAction&> GameEconomyAction;
};

NAMED_ENUM(SamplerQuestion, GameLanguage, LevelUp, FtueCompleted, TutorialCompleted, Count, GameAction,
           LocalNotification, PushNotification, GameEconomyAction, TrackFrameTime, RecordedEvent)

// Lets a subscriber keep something out of the reports. It is told which question this is, what it is about, and the
// answer so far, which it may change. The last subscriber decides.
using AnalyticsSampler = Event<SamplerQuestion, std::span<const QString>, bool&>;
