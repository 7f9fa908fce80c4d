/*
 * Turns the state of the game into local notifications when it is paused. HandlePause calls
 * GenPushes, which collects candidates from entities, daily reminders and subscribers in one list,
 * with times in seconds from now. It then moves those that fall in silent hours, sorts the list
 * and lets ThinAndSchedule choose which go to MobileNotificationManager. Nothing is scheduled
 * before SetUp has waited for the player's answer on permission.
 */
#include "services/plugins/NotificationScheduler.h"

#include <algorithm>

#include "core/config/CurrentBundle.h"
#include "core/localisation/Language.h"
#include "core/runtime/Clocks.h"
#include "engine/frame/Application.h"
#include "engine/log/Log.h"
#include "entities/base/EntityBase.h"
#include "entities/production/ComponentJobQueue.h"
#include "entities/registry/PlayerEntities.h"
#include "services/plugins/MobileNotificationManager.h"

namespace Tolvar::SDK {

namespace {

constexpr int64_t SecondsPerHour = 3600, SecondsPerDay = 24 * SecondsPerHour;

// Takes the hour from a count of seconds whose days start at multiples of 86400. For example,
// 95400 seconds is 9000 seconds into a day, which gives hour 2.
int HourOfDay(int64_t time) { return static_cast<int>(time % SecondsPerDay / SecondsPerHour); }

}  // namespace

void NotificationScheduler::TimedPush::Describe(TypeBuilder<TimedPush>& type) {
    type.Field("dayStart", &TimedPush::dayStart)
        .Field("repeatCount", &TimedPush::repeatCount)
        .Field("repeatDivide", &TimedPush::repeatDivide)
        .Field("text", &TimedPush::text);
}

void NotificationScheduler::Describe(TypeBuilder<NotificationScheduler>& type) {
    type.Name("Tolvar.SDK.Plugins.PushNotifications")
        .Base<Component>()
        .Field("minFirstDelay", &NotificationScheduler::minFirstDelay)
        .Field("minPushInterval", &NotificationScheduler::minPushInterval)
        .Field("dailyPushes", &NotificationScheduler::dailyPushes)
        .Field("useSilentHours", &NotificationScheduler::useSilentHours)
        .Field("silentHoursFrom", &NotificationScheduler::silentHoursFrom)
        .Field("silentHoursTo", &NotificationScheduler::silentHoursTo)
        .Field("safeTime", &NotificationScheduler::safeTime);
}

void NotificationScheduler::OnCreate() { Application::OnPause.Add<&NotificationScheduler::HandlePause>(this); }

Routine<> NotificationScheduler::SetUp() {
    co_await MobileNotificationManager::Initialize();
    // Set only after the wait, so a pause while the request for permission is still open schedules
    // nothing.
    isInitialized = true;
    clearLocalNotifications();
}

void NotificationScheduler::scheduleLocalNotification(const std::string& message, int64_t seconds, int id) {
    MobileNotificationManager::SendNotification(seconds, CurrentBundle::name(), message, id);
}

void NotificationScheduler::clearLocalNotifications() { MobileNotificationManager::CancelNotifications(); }

void NotificationScheduler::HandlePause(bool isPaused) {
    // Cancels on pausing as well as on resuming. GenPushes numbers its notifications from 1 each
    // time, so it has to start from an empty schedule.
    clearLocalNotifications();
    if (!isPaused || !isInitialized) return;
    // An error in one sender's message costs the notifications of this pause, but doesn't leave
    // the handler of the pause event.
    try {
        GenPushes();
    } catch (const std::exception& error) {
        Log::Error("Error in PushNotifications.GenPushes()");
        Log::Error("{}", error.what());
    }
}

void NotificationScheduler::GenPushes() const {
    States states;
    AddEntities(states);
    AddDailyPushes(states);
    PushNotifications::GetNotifications.Each(
        [&](const PushNotifications::Messages& messages) { AddMessages(states, messages); });
    const int64_t now = Clocks::DateTimeNow().Seconds();
    // Moving candidates can put several on the same second, for example all those of one night at
    // 9:00, so the thinning has to come afterwards.
    for (TimeState& state : states) {
        const int64_t time = now + state.TimeTillEvent;
        if (IsSilentAt(time)) state.TimeTillEvent = HourAfterSilence(time, silentHoursTo) - now;
    }
    // ThinAndSchedule needs ascending times. Candidates with equal times stay in the order in
    // which they were collected.
    std::ranges::stable_sort(states, {}, &TimeState::TimeTillEvent);
    ThinAndSchedule(states);
}

void NotificationScheduler::AddMessages(States& states, const PushNotifications::Messages& messages) {
    for (const PushNotifications::Message& message : messages) {
        TimeState state{message.TimeLeft, Language::Get(message.MessageTag, message.MessageTagArguments),
                        message.Critical ? std::nullopt : std::optional(message.Key)};
        // A critical message has no key, so it skips the search and is always added. Of the
        // others, the latest per key survives: with 600 and 1800 seconds left under one key, only
        // the one at 1800 remains. On a tie the first stays.
        const auto same = state.key ? std::ranges::find(states, state.key, &TimeState::key) : states.end();
        if (same == states.end()) {
            states.push_back(std::move(state));
        } else if (same->TimeTillEvent < state.TimeTillEvent) {
            *same = std::move(state);
        }
    }
}

void NotificationScheduler::AddEntities(States& states) {
    if (!PlayerEntities::Current()) return;
    for (const Shared<EntityBase>& entity : PlayerEntities::Current()->GetEntities()) {
        for (const Shared<CustomComponent>& component : entity->Components()) {
            const auto* sender = dynamic_cast<const PushNotifications::ISender*>(component.Get());
            if (sender != nullptr) AddMessages(states, sender->PushMessage());
        }
        // An entity that sends its own messages gets no default one for its current job. The
        // messages of its components are added in either case.
        if (const auto* sender = dynamic_cast<const PushNotifications::ISender*>(entity.Get())) {
            AddMessages(states, sender->PushMessage());
            continue;
        }
        const EntityCategorySettings& settings = entity->EntityData().Settings();
        const auto jobs = entity->GetData<ComponentJobQueueData>();
        if (settings.Notification.empty() || !jobs || !jobs->GotJob()) continue;
        AddMessages(states, {{settings.Name(), jobs->GetCurrentJob()->Timer(), settings.Notification}});
    }
}

void NotificationScheduler::AddDailyPushes(States& states) const {
    const int64_t now = Clocks::DateTimeNow().Seconds();
    // During silent hours the reminders are counted from `safeTime`, otherwise from now. With
    // silence from 23 to 9 and `safeTime` 17, a pause at 23:30 gives 17.5 hours, or 63000 seconds,
    // and one at 2:00 gives 15 hours.
    const int64_t anchor = IsSilentAt(now) ? HourAfterSilence(now, safeTime) - now : 0;
    for (const TimedPush& push : dailyPushes) {
        // A start of 1, a count of 3 and a step of 2 give reminders after 1, 3 and 5 days. The
        // 64-bit counter also keeps the products below in 64 bits.
        for (int64_t i = 0; i < push.repeatCount; ++i) {
            const int64_t days = push.dayStart + i * push.repeatDivide;
            states.push_back({anchor + days * SecondsPerDay, Language::Get(push.text), std::nullopt});
        }
    }
}

bool NotificationScheduler::IsHourInSilentZone(int hour) const {
    // The zone passes midnight here: from 23 to 9, the hours 23 and 0 to 8 are silent, and 9 is
    // not. If both limits are equal, the zone is empty.
    if (silentHoursFrom > silentHoursTo) return hour >= silentHoursFrom || hour < silentHoursTo;
    return hour >= silentHoursFrom && hour < silentHoursTo;
}

bool NotificationScheduler::IsSilentAt(int64_t time) const {
    return useSilentHours && IsHourInSilentZone(HourOfDay(time));
}

int64_t NotificationScheduler::HourAfterSilence(int64_t time, int hour) const {
    // Only the part of the silence before midnight ends on the next day. From 23 to 9, a time at
    // 23:30 leads to the following day and one at 2:00 stays on its own.
    const bool endsTomorrow = silentHoursFrom > silentHoursTo && HourOfDay(time) >= silentHoursFrom;
    return (time / SecondsPerDay + (endsTomorrow ? 1 : 0)) * SecondsPerDay + hour * SecondsPerHour;
}

// The first notification is the last candidate before one that is more than `minFirstDelay` away. After that, a
// candidate is scheduled only if it is more than `minPushInterval` after `lastTime`.
void NotificationScheduler::ThinAndSchedule(const States& sorted) const {
    // Points into `sorted`, which must therefore stay unchanged during the loop.
    const TimeState* pending = nullptr;
    int64_t lastTime = 0;
    int nextId = 1;
    for (const TimeState& state : sorted) {
        // With the default limits and candidates at 600, 900, 5000 and 20000, the one at 5000
        // causes 900 to be scheduled and sets `lastTime` to 5000. The one at 20000 follows, as
        // 15000 is more than 14400.
        if (pending != nullptr && lastTime == 0 && state.TimeTillEvent > minFirstDelay) {
            scheduleLocalNotification(pending->Message, pending->TimeTillEvent, nextId++);
            lastTime = state.TimeTillEvent;
        }
        // While `lastTime` is 0, this also lets a far first candidate through without a pending
        // one, such as a lone reminder in 86400 seconds.
        if (state.TimeTillEvent - lastTime > minPushInterval) {
            scheduleLocalNotification(state.Message, state.TimeTillEvent, nextId++);
            lastTime = state.TimeTillEvent;
        } else {
            pending = &state;
        }
    }
}

}  // namespace Tolvar::SDK
