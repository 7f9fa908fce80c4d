#pragma once

#include <future>

namespace Engine {

/// Measures how long a piece of work has taken, so that the rest can be left for the next frame.
///
/// Scripts need the same frames on every machine. For them, the timer is simulated: each reading counts as a fixed
/// time, and other threads are waited for.
class WorkTimer {
public:
    /// Simulates all timers for the rest of the process.
    static void Simulate() { isSimulated = true; }

    /// Returns whether another thread's work is done. If timers are simulated, it waits for that.
    template<class Future>
    static bool IsReady(const Future& work) {
        if (isSimulated) work.wait();
        return work.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
    }

    /// Returns the seconds since the timer was created.
    double Seconds() {
        constexpr double SimulatedSeconds = 0.00005;
        return isSimulated ? ++readings * SimulatedSeconds
                           : std::chrono::duration<double>(Clock::now() - start).count();
    }

private:
    using Clock = std::chrono::steady_clock;

    static inline constinit bool isSimulated = false;

    Clock::time_point start = Clock::now();
    int readings = 0;
};

}  // namespace Engine
