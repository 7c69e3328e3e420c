#pragma once

#include "game/table/TableViews.h"

// Shows the table's messages to the player in the info bar.
struct NotificationAlert : INotificationAlert {
    void TriggerAlert(InGameNotification alert, const QStringList& values) override;
};
