#pragma once

#include <array>
#include <span>
#include <string>

#include "core/Core.h"
#include "engine/events/Event.h"
#include "engine/scene/Component.h"
#include "engine/time/DateTime.h"

namespace Tolvar::SDK {

/// The game's clock. Timers, deadlines and saved times are whole seconds on one of two scales: `time`, the local time
/// since the year 1, or UnixTime. Whatever waits for a known time holds a `Deadline`.
class Clocks final : public Component {
public:
    static void Describe(TypeBuilder<Clocks>& type);
    static void Reset();

    /// Local time in seconds since the year 1, updated once per frame. If the device's clock is set back, or summer
    /// time ends, `time` continues from its last value. It only goes back when another profile is loaded. For the
    /// calendar's date and time, use `DateTimeNow`.
    static const int64_t& time;
    /// Raised once in each frame in which `time` changed, by any amount.
    static StaticEvent<> OnTick;
    static Ref<Clocks> Instance;

    static DateTime DateTimeNow();
    static int64_t UnixTime();
    /// Seconds until `time` changes.
    static float tillTick();
    static int64_t timeSienceStartup() { return now - sessionStartAt; }
    /// Returns the seconds played in all sessions. The profile supplies the total of earlier sessions once.
    static int64_t totalTimeInGame() { return timeSienceStartup() + totalTimeBefore; }
    static void SetTotalTimeInGame(int64_t seconds) {
        if (totalTimeBefore == 0) totalTimeBefore = seconds;
    }
    /// Makes `totalTimeInGame` continue from `seconds`, for a profile that replaces the current one.
    static void ContinueTotalTimeInGame(int64_t seconds) { totalTimeBefore = seconds - timeSienceStartup(); }

    /// Returns the calendar's seconds. They differ from `time` after the device's clock has been set back.
    static int64_t ToTime(DateTime local) { return local.Seconds(); }
    /// Returns the value that `time` has, or will have, at that moment.
    static int64_t ToTime(int64_t unixTime) { return DateTime::UnixStart + unixTime + aheadOfUniversal; }

    /// Returns the seconds by which `time` is ahead of universal time. A profile saves them, so that its deadlines stay
    /// right.
    static int64_t AheadOfUniversal();
    /// Continues the time of a profile that was saved at the local time `savedAt`, with this AheadOfUniversal. If the
    /// device's clock has been set back since, `time` runs on from the save.
    static void ContinueFrom(DateTime savedAt, int64_t ahead);

    /// "2:05" for hours and minutes, "01:05" for minutes and seconds.
    static std::string SecToTimeWithoutLetters(float seconds);
    /// The digits of a display with four places: hours and minutes, or minutes and seconds below an hour.
    static std::array<int, 4> SecToArray(float seconds);
    /// The next listed hour after the given one, on the next day if need be; 5 when none is listed.
    static int GetClosestHour(std::span<const int> hours, int hour);
    static int GetClosestHour(std::span<const int> hours);

    void OnCreate() override;
    void OnStart() override { Tick(); }
    void OnUpdate() override { Tick(); }

private:
    static void Tick();

    static constinit int64_t now, aheadOfUniversal, sessionStartAt, totalTimeBefore;
};

}  // namespace Tolvar::SDK
