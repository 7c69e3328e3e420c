#pragma once

#include "sdk/core/NamedEnum.h"
#include "sdk/core/Task.h"

#include <QUrl>

#include <functional>

NAMED_ENUM(ReviewErrorCode, NoError, ErrorRequestingFlow, ErrorLaunchingFlow, PlayStoreNotFound)

// Asks for a review in the store. Some devices do it inside the game; everywhere else the game's page in the store
// opens:
//
//     rater.StartInAppReview();
class InAppRater {
public:
    explicit InAppRater(QUrl storePage = StorePage()) : _storePage(std::move(storePage)) {}

    Task<void> StartInAppReview();

    // The device's part. It has none if it has no such store.
    std::function<Task<ReviewErrorCode>()> requestFlow;
    std::function<Task<ReviewErrorCode>()> launchFlow;

    static QUrl StorePage();

private:
    QUrl _storePage;

public:
    Lifetime lifetime;
};
