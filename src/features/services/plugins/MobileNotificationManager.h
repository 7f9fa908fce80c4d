#pragma once

#include <string>

#include "engine/routines/Routine.h"
#include "services/sdk/NotificationsSdk.h"

namespace Tolvar::SDK {

/// Schedules and cancels local notifications, once the player has permitted them.
class MobileNotificationManager {
public:
    static void Reset() { notificationsStatus = INotificationsSdk::Permission::RequestPending; }

    /// Sets up the platform and waits for the player's answer to the request for permission.
    static Routine<> Initialize();
    /// Schedules a notification in `delay` seconds. Does nothing without permission.
    static void SendNotification(int64_t delay, const std::string& title, const std::string& message, int id);
    /// Cancels all scheduled notifications and removes those already shown.
    static void CancelNotifications() { NotificationsSdk::Get().CancelAll(); }
    static bool IsOpenedWithNotification() { return NotificationsSdk::Get().WasRespondedTo(); }

private:
    static inline auto notificationsStatus = INotificationsSdk::Permission::RequestPending;
};

}  // namespace Tolvar::SDK
