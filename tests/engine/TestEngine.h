#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <string>
#include <utility>

#include "engine/frame/FrameLoop.h"
#include "engine/log/Log.h"
#include "engine/scene/Scene.h"

namespace Engine {

/// A game without a window. It starts from nothing, and fails the test if anything that the test made is still there at
/// the end.
class TestEngine {
public:
    TestEngine() {
        Log::SetFilter([this](const LogMessage& message) {
            // Lines are for the test to look at, not for the screen.
            log += (log.empty() ? "" : "\n") + message.text;
            return false;
        });
    }
    TestEngine(const TestEngine&) = delete;
    TestEngine& operator=(const TestEngine&) = delete;
    ~TestEngine() {
        FrameLoop::Stop();
        EXPECT_EQ(Tracked::Count(), countBefore) << "something is still pinned or held";
    }

    void Step(int frames = 1, double seconds = 1.0 / 64) {
        for (int i = 0; i < frames; ++i) FrameLoop::Step(seconds);
    }
    /// The lines logged since the last call, one a line.
    std::string TakeLog() { return std::exchange(log, {}); }

private:
    // What a test without an engine left to be freed is not ours.
    int countBefore = (Tracked::FreeTheDead(), Tracked::Count());
    std::string log;
};

}  // namespace Engine
