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

    // Provided by the platform; empty without such a store.
    std::function<Task<ReviewErrorCode>()> requestFlow;
    std::function<Task<ReviewErrorCode>()> launchFlow;

    static QUrl StorePage();

private:
    QUrl _storePage;

public:
    Lifetime lifetime;
};
