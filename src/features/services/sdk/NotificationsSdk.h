#pragma once

#include <cstdint>

#include "services/sdk/Sdk.h"

namespace Tolvar::SDK {

/// The platform's local notifications.
class INotificationsSdk {
public:
    enum class Permission { RequestPending, Granted, Denied };
    struct Channel {
        std::string id, name, description;
    };
    struct Notification {
        int id = 0;
        std::string title, text;
        /// The seconds until it is shown. A negative delay means at once.
        int64_t delay = 0;
    };

    virtual ~INotificationsSdk() = default;
    /// Sets up the channel and asks the player for permission.
    virtual void Initialize(const Channel& channel) = 0;
    virtual Permission GetPermission() const = 0;
    virtual void Schedule(const Notification& notification) = 0;
    /// Cancels all scheduled notifications and removes those already shown.
    virtual void CancelAll() = 0;
    /// Returns whether the player opened the game through a notification.
    virtual bool WasRespondedTo() const = 0;
};

/// Keeps the schedule and shows nothing.
class NotificationsStandIn final : public INotificationsSdk {
public:
    Permission permission = Permission::Granted;
    std::vector<Notification> scheduled;

    void Initialize(const Channel&) override {}
    Permission GetPermission() const override { return permission; }
    void Schedule(const Notification& notification) override { scheduled.push_back(notification); }
    void CancelAll() override { scheduled.clear(); }
    bool WasRespondedTo() const override { return false; }
};

using NotificationsSdk = Sdk<INotificationsSdk, NotificationsStandIn>;

}  // namespace Tolvar::SDK
