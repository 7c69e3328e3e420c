#pragma once

#include "sdk/core/threading/TimeUtil.h"
#include "sdk/telemetry/TrackReport.h"

// Typed events about the game itself: its economy, purchases, languages and speed, and what the device has to bear.

struct TelvoGameEconomy {
    static constexpr TelvoType Type{"economy.game_economy", "1.0.2"};
    TRACK_ENUM(ECurrencyFlow, Paid, "paid", Free, "free", Mixed, "mixed")
    std::optional<QString> Action;
    std::optional<QString> SourceType;
    std::optional<QString> SourceId;
    std::optional<int64_t> Family;
    std::optional<int64_t> Genus;
    std::optional<QString> Currency;
    std::optional<QString> GameCurrencyCategory;
    std::optional<int64_t> AggregateTotalStartingBalance;
    std::optional<int64_t> AggregateTotalEndingBalance;
    std::optional<int64_t> Amount;
    std::optional<int64_t> PaidAmountIfMixedSpend;
    std::optional<int64_t> AggregatePaidStartingBalance;
    std::optional<int64_t> AggregatePaidEndingBalance;
    std::optional<ECurrencyFlow> CurrencyFlow;
    std::optional<QString> Subdivision;
    QString EventNamespace; // of the data
    std::optional<JsonObject> EventData;
    TELVO_FIELDS(kingdom, Action, phylum, SourceType, class, SourceId, family, AsText{Family}, genus, AsText{Genus},
                 currency1, Currency, currency2, GameCurrencyCategory, currency3, AsText{AggregateTotalStartingBalance},
                 currency4, AsText{AggregateTotalEndingBalance}, amount1, Amount, amount2, PaidAmountIfMixedSpend,
                 amount3, AggregatePaidStartingBalance, amount4, AggregatePaidEndingBalance, currencyFlow, CurrencyFlow,
                 subdivision, Subdivision, eventData, EventData)
};

struct TelvoGameEconomyXplay {
    static constexpr TelvoType Type{"economy.game_economy_xplay", "1.0.0"};
    using ECurrencyFlow = TelvoGameEconomy::ECurrencyFlow;
    TRACK_ENUM(ESubdivision, Unknown, "unknown", Nintendo, "nintendo", Mobile, "mobile", Xbox, "xbox", Playstation,
               "playstation", Steam, "steam", WindowsStore, "windows_store")
    std::optional<QString> Action;
    std::optional<QString> SourceType;
    std::optional<QString> SourceId;
    std::optional<int64_t> Family;
    std::optional<int64_t> Genus;
    std::optional<QString> Currency;
    std::optional<QString> GameCurrencyCategory;
    std::optional<int64_t> SubdivisionTotalStartingBalance;
    std::optional<int64_t> SubdivisionTotalEndingBalance;
    std::optional<int64_t> Amount;
    std::optional<int64_t> PaidAmountIfMixedSpend;
    std::optional<int64_t> SubdivisionPaidStartingBalance;
    std::optional<int64_t> SubdivisionPaidEndingBalance;
    std::optional<ECurrencyFlow> CurrencyFlow;
    std::optional<ESubdivision> Subdivision;
    QString EventNamespace; // of the data
    std::optional<JsonObject> EventData;
    TELVO_FIELDS(kingdom, Action, phylum, SourceType, class, SourceId, family, AsText{Family}, genus, AsText{Genus},
                 currency1, Currency, currency2, GameCurrencyCategory, currency3,
                 AsText{SubdivisionTotalStartingBalance}, currency4, AsText{SubdivisionTotalEndingBalance}, amount1,
                 Amount, amount2, PaidAmountIfMixedSpend, amount3, SubdivisionPaidStartingBalance, amount4,
                 SubdivisionPaidEndingBalance, currencyFlow, CurrencyFlow, subdivision, Subdivision, eventData,
                 EventData)
};

struct TelvoGameLocale {
    static constexpr TelvoType Type{"count.game_locale", "1.0.0", {"counter", "locale"}};
    TRACK_ENUM(EPhylum, GameUiLang, "game_ui_lang", GameboardLang, "gameboard_lang")
    std::optional<QString> Kingdom; // the language
    std::optional<EPhylum> Phylum;
    TELVO_FIELDS(kingdom, Kingdom, phylum, Phylum)
};

struct TelvoGamePerformance {
    static constexpr TelvoType Type{"count.game_performance", "1.0.0", {"counter", "count.game_performance"}};
    TRACK_ENUM(EFpsCategory, Average, "average", P50, "p50", P90, "p90", P95, "p95", P99, "p99", P100, "p100")
    std::optional<EFpsCategory> FpsCategory;
    std::optional<QString> FpsValue;
    std::optional<QString> GamePhase; // by the name of the phase
    std::optional<QString> UserData;
    std::optional<int64_t> AppLoadId;
    TELVO_FIELDS(kingdom, FpsCategory, phylum, FpsValue, class, GamePhase, family, UserData, appLoadId, AppLoadId)
};

struct TelvoGifts {
    static constexpr TelvoType Type{"social.gifts", "1.0.1", {"action", "gift"}};
    TRACK_ENUM(ERelationshipType, Friend, "friend", Guild, "guild", Ally, "ally", None, "none")
    std::optional<ERelationshipType> RelationshipType;
    std::optional<QString> Gift;
    std::optional<QString> Amount;
    TELVO_FIELDS(kingdom, RelationshipType, phylum, Gift, amount, Amount)
};

struct TelvoQemRelease {
    static constexpr TelvoType Type{"count.qem_release", "1.0.0", {"counter", "qem_release"}};
    TRACK_ENUM(EPackageLanguage, CSharp, "c_sharp", CPlusPlus, "c_plus_plus")
    std::optional<EPackageLanguage> PackageLanguage;
    std::optional<QString> PackageVersion;
    std::optional<QString> IndividualPackageDetails;
    std::optional<int64_t> AppLoadId;
    TELVO_FIELDS(kingdom, PackageLanguage, phylum, PackageVersion, genus, IndividualPackageDetails, appLoadId,
                 AppLoadId)
};

struct TelvoPaymentIap {
    static constexpr TelvoType Type{"payment.payment_iap", "1.0.4"};
    TRACK_ENUM(EPaymentProvider, AMAZON, "AMAZON", Amazon, "amazon", ANDROID, "ANDROID", Android, "android", APPLE,
               "APPLE", APPLEITUNES, "APPLE_ITUNES", AppleItunes, "apple_itunes", AppleItunesSandbox,
               "apple_itunes_sandbox", APPLEMAC, "APPLE_MAC", CODASHOP, "CODASHOP", DIRECTPAY, "DIRECT_PAY", FACEBOOK,
               "FACEBOOK", Facebook, "facebook", FBCREDITS, "FB_CREDITS", FbCredits, "fb_credits", GAMECARD,
               "GAME_CARD", GoogleIab, "google_iab", GOOGLEIAB, "GOOGLE_IAB", GOOGLEPLAY, "GOOGLE_PLAY", GooglePlay,
               "google_play", Ios, "ios", Ipad, "ipad", Iphone, "iphone", ITUNES, "ITUNES", Itunes, "itunes", KINDLE,
               "KINDLE", Kindle, "kindle", MICROSOFT, "MICROSOFT", MICROSOFTSTORE, "MICROSOFT_STORE", NINTENDO,
               "NINTENDO", NINTENDOESHOP, "NINTENDO_ESHOP", PAYMENTECH, "PAYMENTECH", PAYMENTECHINTL, "PAYMENTECH_INTL",
               PAYPALEXO, "PAYPAL_EXO", SIMULATOR, "SIMULATOR", Stripe, "stripe", STRIPE, "STRIPE", WebGL, "WebGL",
               CORVANESTORE, "CORVANE_STORE", APPLEPAYSTRIPE, "APPLE_PAY_STRIPE")
    TRACK_ENUM(ECurrencyPurchased, Chips, "chips", Tickets, "tickets", GoldKeys, "gold_keys", SilverKeys, "silver_keys",
               Bundle, "bundle", SocialPackage, "social_package", VipPoints, "vip_points", Frame, "frame", Avatar,
               "avatar", Gift, "gift", Offer, "offer", Subscription, "subscription", Other, "other")
    std::optional<QString> IapName;
    std::optional<QString> PackagePrice;
    std::optional<ECurrencyPurchased> CurrencyPurchased;
    std::optional<double> AmountPurchased;
    std::optional<double> ActualUsdAmount;
    std::optional<double> PaymentAmountLocal;
    std::optional<QString> LocalCurrency;
    std::optional<EPaymentProvider> PaymentProvider;
    std::optional<int64_t> PaymentsReceiptId;
    std::optional<QString> ProviderTransactionId;
    std::optional<int64_t> ServiceTs;
    std::optional<QString> SnId;
    std::optional<QString> Status;
    std::optional<QString> TransactionType;
    std::optional<int64_t> ClientId;
    std::optional<int64_t> PlayerId;
    TELVO_FIELDS(kingdom, IapName, phylum, PackagePrice, currency1, CurrencyPurchased, amount1, AmountPurchased,
                 amount2, ActualUsdAmount, local_amount, PaymentAmountLocal, local_currency_code, LocalCurrency,
                 provider, PaymentProvider, receiptId, PaymentsReceiptId, transId, ProviderTransactionId, service_ts,
                 ServiceTs, overrideSnid, SnId, status, Status, transactionType, TransactionType, clientId, ClientId,
                 playerId, PlayerId)
};

struct TelvoPerformanceBattery {
    static constexpr TelvoType Type{"countdetail.performance_battery", "1.0.0", {"string1", "performance_battery"}};
    TRACK_ENUM(EPowerSetting, PowerSaver, "power_saver", Balanced, "balanced", HighPerformance, "high_performance",
               Unknown, "unknown")
    std::optional<int64_t> BatteryRemainingPercent;
    std::optional<QString> BatteryStatus;
    std::optional<EPowerSetting> PowerSetting;
    std::optional<int64_t> AppLoadId;
    TELVO_FIELDS(number1, BatteryRemainingPercent, string2, BatteryStatus, string3, PowerSetting, appLoadId, AppLoadId)
};

struct TelvoPerformanceCpuUtilization {
    static constexpr TelvoType Type{
        "countdetail.performance_cpu_utilization", "1.0.0", {"string1", "performance_cpu_utilization"}};
    std::optional<QString> TotalNumberOfCores;
    std::optional<QString> TotalSpeedMegaHertz;
    std::optional<QString> TotalUtilizationPercent;
    std::optional<int64_t> PercentLoad1p;
    std::optional<int64_t> PercentLoad5p;
    std::optional<int64_t> PercentLoad25p;
    std::optional<int64_t> PercentLoad50p;
    std::optional<int64_t> PercentLoad75p;
    std::optional<int64_t> PercentLoad95p;
    std::optional<int64_t> PercentLoad99p;
    std::optional<int64_t> AppLoadId;
    TELVO_FIELDS(string2, TotalNumberOfCores, string3, TotalSpeedMegaHertz, string4, TotalUtilizationPercent, number1,
                 PercentLoad1p, number2, PercentLoad5p, number3, PercentLoad25p, number4, PercentLoad50p, number5,
                 PercentLoad75p, number6, PercentLoad95p, number7, PercentLoad99p, appLoadId, AppLoadId)
};

struct TelvoPerformanceMemoryUtilization {
    static constexpr TelvoType Type{
        "countdetail.performance_memory_utilization", "1.0.0", {"string1", "performance_memory_utilization"}};
    std::optional<int64_t> AudioReservedMemory;
    std::optional<int64_t> AudioUsedMemory;
    std::optional<int64_t> GCReservedMemory;
    std::optional<int64_t> GCUsedMemory;
    std::optional<int64_t> GfxReservedMemory;
    std::optional<int64_t> GfxUsedMemory;
    std::optional<int64_t> ProfilerReservedMemory;
    std::optional<int64_t> ProfilerUsedMemory;
    std::optional<QString> TotalReservedMemory;
    std::optional<QString> TotalUsedMemory;
    std::optional<QString> SystemUsedMemory;
    std::optional<QString> VideoReservedMemory;
    std::optional<QString> VideoUsedMemory;
    std::optional<QString> PerformanceProfile;
    TELVO_FIELDS(number1, AudioReservedMemory, number2, AudioUsedMemory, number3, GCReservedMemory, number4,
                 GCUsedMemory, number5, GfxReservedMemory, number6, GfxUsedMemory, number7, ProfilerReservedMemory,
                 number8, ProfilerUsedMemory, string2, TotalReservedMemory, string3, TotalUsedMemory, string4,
                 SystemUsedMemory, string5, VideoReservedMemory, string6, VideoUsedMemory, string7, PerformanceProfile)
};

struct TelvoPerformanceThermal {
    static constexpr TelvoType Type{"countdetail.performance_thermal", "1.0.0", {"string1", "performance_thermal"}};
    TRACK_ENUM(EThermalState, Other, "Other", Unknown, "Unknown", AndroidShutdown, "AndroidShutdown", AndroidEmergency,
               "AndroidEmergency", AndroidCritical, "AndroidCritical", AndroidSevere, "AndroidSevere", AndroidModerate,
               "AndroidModerate", AndroidNone, "AndroidNone", AndroidLight, "AndroidLight", IOSCritical, "iOSCritical",
               IOSSerious, "iOSSerious", IOSFair, "iOSFair", IOSNominal, "iOSNominal", MacOSCritical, "MacOSCritical",
               MacOSSerious, "MacOSSerious", MacOSFair, "MacOSFair", MacOSNominal, "MacOSNominal",
               WindowsNonRecoverable, "WindowsNonRecoverable", WindowsCritical, "WindowsCritical", WindowsWarning,
               "WindowsWarning", WindowsSafe, "WindowsSafe")
    std::optional<QString> TemperatureCelsius;
    std::optional<EThermalState> ThermalState;
    std::optional<int64_t> ThermalStateNumber;
    std::optional<int64_t> AppLoadId;
    TELVO_FIELDS(string2, TemperatureCelsius, string3, ThermalState, number1, ThermalStateNumber, appLoadId, AppLoadId)
};
