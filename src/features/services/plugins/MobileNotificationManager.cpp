/*
 * Polls the platform once per frame until the player has answered the permission request, then
 * keeps that answer for SendNotification.
 */
#include "services/plugins/MobileNotificationManager.h"

namespace Tolvar::SDK {

Routine<> MobileNotificationManager::Initialize() {
    NotificationsSdk::Get().Initialize({"default_channel", "Default Channel", "For Generic notifications"});
    while (NotificationsSdk::Get().GetPermission() == INotificationsSdk::Permission::RequestPending) co_await Frame();
    notificationsStatus = NotificationsSdk::Get().GetPermission();
}

void MobileNotificationManager::SendNotification(int64_t delay, const std::string& title, const std::string& message,
                                                 int id) {
    // Until Initialize has stored an answer, the status is RequestPending, and a notification is
    // dropped, not queued.
    if (notificationsStatus == INotificationsSdk::Permission::Granted)
        NotificationsSdk::Get().Schedule({id, title, message, delay});
}

}  // namespace Tolvar::SDK
