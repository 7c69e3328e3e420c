#pragma once

#include "game/table/TableViews.h"

// What the table tells its player, in the info bar.
struct NotificationAlert : INotificationAlert {
    void TriggerAlert(InGameNotification alert, const QStringList& values) override;
};
