#pragma once

#include <memory>
#include <optional>

#include "engine/routines/Routine.h"
#include "services/sdk/NotificationsSdk.h"

struct DBusConnection;

namespace Tolvar::SDK {

/// A client of the freedesktop notification service on the session bus. Without that service, its calls do nothing.
class NotificationBus {
public:
    NotificationBus() = default;
    NotificationBus(const NotificationBus&) = delete;
    NotificationBus& operator=(const NotificationBus&) = delete;
    virtual ~NotificationBus();

    /// Shows a notification and returns the service's id for it. Waits up to a second for the service.
    virtual std::optional<uint32_t> Notify(const std::string& title, const std::string& text);
    virtual void Close(uint32_t id);

private:
    bool Connect();

    DBusConnection* connection = nullptr;
};

/// Local notifications on the desktop. The desktop can't schedule them, so they come only while the game runs.
class DesktopNotifications final : public INotificationsSdk {
public:
    ~DesktopNotifications() override;

    void Initialize(const Channel&) override {}
    Permission GetPermission() const override { return Permission::Granted; }
    void Schedule(const Notification& notification) override;
    void CancelAll() override;
    bool WasRespondedTo() const override { return false; }

    std::unique_ptr<NotificationBus> bus = std::make_unique<NotificationBus>();

private:
    struct Waiting {
        int64_t unixTime;
        std::string title, text;
    };

    static Routine<> RunTimer(DesktopNotifications* owner);
    void ShowDue();

    std::vector<Waiting> waiting;
    std::vector<uint32_t> shown;
    RoutineRef<> timer;
};

}  // namespace Tolvar::SDK
