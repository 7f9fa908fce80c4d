#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <string>
#include <utility>
#include <vector>

#include "engine/frame/FrameLoop.h"
#include "engine/log/Log.h"
#include "engine/scene/Scene.h"

namespace Engine {

/// A game without a window that starts from nothing. It fails the test if an object that the test made is still alive
/// at the end, or if an error was logged that the test didn't take with `TakeLog`.
class TestEngine {
public:
    TestEngine() {
        Log::SetFilter([this](const LogMessage& message) {
            std::string& lines = message.kind == LogMessage::Kind::Info ? info : log;
            lines += (lines.empty() ? "" : "\n") + message.text;
            if (message.kind >= LogMessage::Kind::Error && !IsAllowed(message.text)) errors += message.text + "\n";
            return false;
        });
    }
    TestEngine(const TestEngine&) = delete;
    TestEngine& operator=(const TestEngine&) = delete;
    ~TestEngine() {
        FrameLoop::Stop();
        EXPECT_EQ(errors, "") << "errors were logged that the test did not take";
        EXPECT_EQ(Tracked::Count(), countBefore) << "something is still pinned or held";
    }

    void Step(int frames = 1, double seconds = 1.0 / 64) {
        for (int i = 0; i < frames; ++i) FrameLoop::Step(seconds);
    }
    /// From now on, errors that contain `text` don't fail the test.
    void AllowErrors(std::string text) { allowed.push_back(std::move(text)); }
    /// Returns the information lines logged since the last call.
    std::string TakeInfo() { return std::exchange(info, {}); }
    /// Returns the warnings and errors logged since the last call, one per line.
    std::string TakeLog() {
        errors.clear();
        return std::exchange(log, {});
    }

private:
    bool IsAllowed(const std::string& error) const {
        return std::ranges::any_of(allowed,
                                   [&](const std::string& text) { return error.find(text) != std::string::npos; });
    }

    // Frees objects left by earlier tests first, so that they don't affect the leak count.
    int countBefore = (Tracked::FreeTheDead(), Tracked::Count());
    std::string info, log, errors;
    std::vector<std::string> allowed;
};

}  // namespace Engine
