/*
 * Spreads long loads over many frames by running them in small steps within a shared time budget.
 * Begin sorts a load into one process-wide list, and RunAll steps through a copy of it and then
 * drops what is over. The list's Shared reference keeps a load alive until then.
 */
#include "engine/assets/BackgroundLoad.h"

#include <algorithm>
#include <vector>

#include "engine/log/Log.h"
#include "engine/time/WorkTimer.h"

namespace Engine {

namespace {

constexpr double UsualSecondsPerFrame = 0.004;

struct Running {
    std::vector<Shared<BackgroundLoad>> loads;
    double secondsPerFrame = UsualSecondsPerFrame;
};

Running& TheLoads() {
    static auto* running = new Running;
    return *running;
}

}  // namespace

void BackgroundLoad::SetSecondsPerFrame(double seconds) { TheLoads().secondsPerFrame = seconds; }

void BackgroundLoad::Begin() {
    auto& loads = TheLoads().loads;
    // Equal priorities keep their order of arrival: a new 5 in 9, 5, 0 goes before the 0.
    const auto next = std::ranges::find_if(loads, [this](const auto& load) { return load->priority < priority; });
    loads.insert(next, Shared<BackgroundLoad>(this));
}

void BackgroundLoad::SetPriority(int newPriority) {
    const Shared<BackgroundLoad> self(this);
    priority = newPriority;
    if (std::erase(TheLoads().loads, self) > 0) Begin();
}

void BackgroundLoad::RunAll() {
    if (TheLoads().loads.empty()) return;
    WorkTimer timer;
    // Loads requested during this pass start in the next frame.
    const std::vector<Shared<BackgroundLoad>> loads = TheLoads().loads;
    for (const Shared<BackgroundLoad>& load : loads) {
        State state = State::Over;
        // Each load gets at least one step per pass, even when the budget is already spent.
        do {
            if (!Guard(nullptr, [&] { state = load->Advance(); })) state = State::Over;
        } while (state == State::Working && timer.Seconds() < TheLoads().secondsPerFrame);
        load->isOver = state == State::Over;
    }
    std::erase_if(TheLoads().loads, [](const auto& load) { return load->isOver; });
}

void BackgroundLoad::Reset() { TheLoads() = {}; }

}  // namespace Engine
