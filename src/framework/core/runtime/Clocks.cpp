/*
 * Turns the device's clock into a count of seconds that doesn't fall when that clock is set back.
 * Each Tick adds the offset aheadOfUniversal to universal time, stores the sum in now and raises
 * OnTick if it changed. This state is static; the component supplies the frame updates, and
 * ContinueFrom replaces the offset for a loaded profile.
 */
#include "core/runtime/Clocks.h"

#include <algorithm>
#include <utility>

#include "engine/text/Format.h"
#include "engine/time/WallClock.h"

namespace Tolvar::SDK {

namespace {

constexpr int64_t Day = 86'400;

int64_t LocalOffset(const WallTime& wall) { return wall.Local().Seconds() - wall.universal.Seconds(); }

}  // namespace

constinit int64_t Clocks::now = 0, Clocks::aheadOfUniversal = -Day, Clocks::sessionStartAt = 0,
                  Clocks::totalTimeBefore = 0;
constinit const int64_t& Clocks::time = Clocks::now;
constinit StaticEvent<> Clocks::OnTick;
Ref<Clocks> Clocks::Instance;

void Clocks::Describe(TypeBuilder<Clocks>& type) { type.Name("Tolvar.SDK.Clocks").Base<Component>().Order(-900); }

void Clocks::Reset() {
    now = sessionStartAt = totalTimeBefore = 0;
    aheadOfUniversal = -Day;  // behind every time zone, so the first tick takes the local one
    Instance = nullptr;
}

DateTime Clocks::DateTimeNow() { return WallClock::Now().Local(); }

int64_t Clocks::UnixTime() { return WallClock::Now().universal.UnixSeconds(); }

float Clocks::tillTick() {
    // The value changes when universal time reaches this second: with now 3700 and an offset of
    // 3600, at 101.
    const int64_t nextTick = (now + 1 - aheadOfUniversal) * DateTime::TicksPerSecond;
    return static_cast<float>(static_cast<double>(nextTick - WallClock::Now().universal.ticks + 1) /
                              DateTime::TicksPerSecond);
}

void Clocks::OnCreate() {
    Instance = this;
    Tick();
    // Taken after the tick, which lifts now from 0 to the present; otherwise the session would
    // seem to have lasted since the year 1.
    sessionStartAt = now;
}

int64_t Clocks::AheadOfUniversal() {
    const WallTime wall = WallClock::Now();
    // The old offset holds when summer time ends, the local one may have grown, and the third
    // keeps now from falling. With now 13600 and universal time set back to 9000, the third is
    // 4600, so the sum is 13600 again.
    return aheadOfUniversal = std::max({aheadOfUniversal, LocalOffset(wall), now - wall.universal.Seconds()});
}

void Clocks::Tick() {
    const int64_t before = std::exchange(now, AheadOfUniversal() + WallClock::Now().universal.Seconds());
    if (now != before) OnTick.Raise();
}

void Clocks::ContinueFrom(DateTime savedAt, int64_t ahead) {
    constexpr int64_t Longest = 1000 * 365 * Day;  // A damaged save may hold any number.
    const WallTime wall = WallClock::Now();
    const int64_t setBackBy = std::clamp<int64_t>(savedAt.Seconds() - wall.Local().Seconds(), 0, Longest);
    // Ignores the current offset, so another profile may take time backwards. A save from 12:00
    // loaded at 11:00 local time adds 3600 seconds.
    aheadOfUniversal = std::max(LocalOffset(wall), std::clamp(ahead, -Day, Longest) + setBackBy);
    const int64_t before = std::exchange(now, wall.universal.Seconds() + aheadOfUniversal);
    // Shifting the session's start by the same amount keeps the seconds played in it unchanged.
    sessionStartAt += now - before;
}

std::string Clocks::SecToTimeWithoutLetters(float seconds) {
    const auto whole = static_cast<int64_t>(seconds);
    const int64_t hours = whole / 3600, minutes = whole / 60 % 60;
    if (hours > 0) return Format("{0}:{1:D2}", {hours, minutes});
    return Format("{0:D2}:{1:D2}", {minutes, whole % 60});
}

std::array<int, 4> Clocks::SecToArray(float seconds) {
    const int whole = static_cast<int>(seconds);
    const int hours = whole / 3600 % 24, minutes = whole / 60 % 60;
    const auto digits = [](int left, int right) { return std::array{left / 10, left % 10, right / 10, right % 10}; };
    return hours < 1 ? digits(minutes, whole % 60) : digits(hours, minutes);
}

// The given hour itself doesn't count: of 8 and 20, hour 8 gives 20, and hour 21 wraps to 8.
int Clocks::GetClosestHour(std::span<const int> hours, int hour) {
    if (hours.empty()) return 5;
    int next = 0, first = hours[0];
    bool gotNext = false;
    for (const int listed : hours) {
        first = std::min(first, listed);
        if (listed <= hour || (gotNext && listed >= next)) continue;
        next = listed;
        gotNext = true;
    }
    return gotNext ? next : first;
}

int Clocks::GetClosestHour(std::span<const int> hours) { return GetClosestHour(hours, DateTimeNow().Calendar().hour); }

}  // namespace Tolvar::SDK
