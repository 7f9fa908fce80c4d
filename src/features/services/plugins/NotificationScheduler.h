#pragma once

#include <string>
#include <vector>

#include "core/facades/PushNotifications.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

/// Schedules notifications for finished jobs and daily reminders when the game is minimised, and cancels them when it
/// is back. Content names it PushNotifications.
class NotificationScheduler final : public Component {
public:
    static void Describe(TypeBuilder<NotificationScheduler>& type);

    /// A series of daily reminders.
    struct TimedPush {
        static void Describe(TypeBuilder<TimedPush>& type);
        int dayStart = 0;      // the days until the first
        int repeatCount = 1;   // their number
        int repeatDivide = 1;  // the days between them
        std::string text;
    };

    bool IsHourInSilentZone(int hour) const;
    /// Schedules one notification with the game's name as its title.
    static void scheduleLocalNotification(const std::string& message, int64_t seconds, int id);
    static void clearLocalNotifications();

    void OnCreate() override;
    void OnStart() override { Start(SetUp()); }

private:
    struct TimeState {
        int64_t TimeTillEvent;
        std::string Message;
        /// Candidates with the same key are merged. Those without one never are.
        std::optional<std::string> key;
    };
    using States = std::vector<TimeState>;

    Routine<> SetUp();
    void HandlePause(bool isPaused);
    void GenPushes() const;
    static void AddMessages(States& states, const PushNotifications::Messages& messages);
    static void AddEntities(States& states);
    void AddDailyPushes(States& states) const;
    bool IsSilentAt(int64_t time) const;
    /// Returns `hour` o'clock of the day on which the silent hours that contain `time` end.
    int64_t HourAfterSilence(int64_t time, int hour) const;
    void ThinAndSchedule(const States& sorted) const;

    int minFirstDelay = 1200, minPushInterval = 14400;
    std::vector<TimedPush> dailyPushes;
    bool useSilentHours = false;
    int silentHoursFrom = 23, silentHoursTo = 9;
    int safeTime = 17;  // the hour of daily reminders that are planned during silent hours

    bool isInitialized = false;
};

}  // namespace Tolvar::SDK
