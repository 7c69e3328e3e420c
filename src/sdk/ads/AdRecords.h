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

// What an ad has brought the maker. One part without the other is nothing.
struct AdImpressionData {
    std::optional<AdImpressionDetails> Impression;
    std::optional<AdRevenueDetails> Revenue;

    static AdImpressionData Of(const QString& text);
};

// Who has watched, as the SDK tells it. Its signatures are the SDK's own business.
struct AdCredit {
    QString impressionId;
    QString slotName;
    QString surfaceName;

    FIELDS(impressionId, slotName, surfaceName)
};

struct AdCreditReward {
    QString Type; // empty if it was refused
    QString Value;
};

struct CorvanePrivacyPolicy {
    bool gdprConsent = false;
    bool isSubjectToGDPR = false;
    bool ccpaConsent = true;
    int64_t timestamp = 0;

    FIELDS(gdprConsent, isSubjectToGDPR, ccpaConsent, timestamp)
};
