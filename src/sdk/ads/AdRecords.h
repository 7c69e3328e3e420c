#pragma once

#include "sdk/core/Record.h"

#include <QString>

#include <map>
#include <optional>

struct AdImpressionDetails {
    QString impressionId;
    QString slotName;
    QString slotType;
    QString creativeType;
    QString lineItemId;
    QString creativeId;
    QString providerId;
    QString network;
    QString attemptDate;
    QString adGroupId;

    FIELDS(impressionId, slotName, slotType, creativeType, lineItemId, creativeId, providerId, network, attemptDate,
           adGroupId)
};

struct AdRevenueDetails {
    double revenue = 0;
    QString currencyType;

    FIELDS(revenue, currencyType)
};

// What an ad has earned. Either both parts are there or neither.
struct AdImpressionData {
    std::optional<AdImpressionDetails> Impression;
    std::optional<AdRevenueDetails> Revenue;

    static AdImpressionData Of(const QString& text);
};

// The watched ad for which the player is to be rewarded. Only the SDK looks at the signatures that come with it.
struct AdCredit {
    QString impressionId;
    QString slotName;
    QString surfaceName;

    FIELDS(impressionId, slotName, surfaceName)
};

struct AdCreditReward {
    QString Type; // empty if the reward was refused
    QString Value;
    QString Validity;
    QString Error; // why it was refused
};

// A picture with two lines, which some advertisers have made for the game's own button.
struct BrandedHudIcon {
    QString url;
    QString title;
    QString subtext;
    double height = 0;
    double width = 0;

    FIELDS(url, title, subtext, height, width)
};

// A report that the SDK wants the game to make in its name.
struct TrackContext {
    QString Counter;
    QString Kingdom;
    QString Phylum;
    QString Clazz;
    QString Family;
    QString Genus;
    QString Value;
    QString Milestone;
};

struct CorvaneAdsNetworkInfo {
    static constexpr auto NotAvailable = "N/A";

    QString mediator = NotAvailable;
    QString initializationDuration = NotAvailable;
    QString networks = NotAvailable; // "one:1.0;another:"
    QString yarbAssignments = NotAvailable;

    std::map<QString, QString> Networks() const; // and the version of each

    FIELDS(mediator, initializationDuration, networks, yarbAssignments)
};

struct CorvanePrivacyPolicy {
    bool gdprConsent = false;
    bool isSubjectToGDPR = false;
    bool ccpaConsent = true;
    int64_t timestamp = 0;

    FIELDS(gdprConsent, isSubjectToGDPR, ccpaConsent, timestamp)
};
