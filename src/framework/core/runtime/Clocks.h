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
/// since the year 1, or UnixTime.
class Clocks final : public Component {
public:
    static void Describe(TypeBuilder<Clocks>& type);
    static void Reset();

    /// Local time in seconds since the year 1, updated once per frame.
    static const int64_t& time;
    /// Raised once in each frame in which `time` changed, by any amount and in either direction.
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

    static int64_t ToTime(DateTime local) { return local.Seconds(); }
    static int64_t ToTime(int64_t unixTime);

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

    static constinit int64_t now, sessionStartAt, totalTimeBefore;
};

}  // namespace Tolvar::SDK
