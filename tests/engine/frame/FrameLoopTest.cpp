/*
 * Checks the order of the steps in a frame with a component that appends a word to a string at
 * each callback or awaited point it reaches. The tests drive the frames by hand through TestEngine
 * and compare that string. Others cover objects spawned late in a frame and functions posted from
 * another thread.
 */
#include "engine/frame/FrameLoop.h"

#include <thread>

#include "engine/frame/Application.h"
#include "engine/TestEngine.h"
#include "engine/time/Time.h"

namespace Engine {
namespace {

class Diary final : public Component {
public:
    void OnStart() override {
        Note("start");
        Start(Steps());
    }
    void OnUpdate() override { Note("update"); }
    void OnLateUpdate() override { Note("late"); }
    void OnViewUpdate() override { Note("view"); }
    // Passes once through the points within a frame, then stays with the fixed steps. It begins in
    // OnStart and resumes from Frame one frame later, so the first expected log has no word of it.
    Routine<> Steps() {
        co_await Frame();
        Note("routine");
        co_await EndOfFrame();
        Note("end");
        co_await Drawn();
        Note("drawn");
        for (;;) {
            co_await FixedStep();
            Note("fixed " + std::to_string(Time::Delta()).substr(0, 4));
        }
    }
    void Note(const std::string& what) { log += what + " "; }

    std::string log;
};

TEST(FrameLoop, RunsTheStepsInOrder) {
    TestEngine engine;
    auto& diary = SceneObject::Create("diary").Add<Diary>();
    const auto take = [&] { return std::exchange(diary.log, {}); };
    engine.Step();
    EXPECT_EQ(take(), "start update late view ");
    Application::Post([&] { diary.Note("post"); });
    engine.Step();
    EXPECT_EQ(take(), "post update routine late end view drawn ");
    // Three fixed steps of 0.02 fit into 0.0625, and all run ahead of the update.
    engine.Step(1, 0.0625);
    EXPECT_EQ(take(), "fixed 0.02 fixed 0.02 fixed 0.02 update late view ");
    Time::SetScale(0);
    engine.Step(1, 2.5);
    EXPECT_EQ(take(), "update late view ");
    EXPECT_EQ(Time::Delta(), 0);
    Time::SetScale(1);
    engine.Step(1, 2.5);  // long frames are not cut, but no more than ten steps are made up for
    EXPECT_EQ(Time::Delta(), 2.5);
    // 2.5 would hold 125 steps of 0.02, but ten are expected: 10 × 11 characters and 17 for the
    // rest of the frame.
    EXPECT_EQ(take().size(),
              std::string_view("fixed 0.02 ").size() * 10 + std::string_view("update late view ").size());
}

TEST(FrameLoop, StartsWhatWasSpawnedBeforeItIsDrawn) {
    struct Spawner final : Component {
        void OnLateUpdate() override {
            if (!spawned) spawned = &SceneObject::Create("late").Add<Diary>();
        }
        Ref<Diary> spawned;
    };
    TestEngine engine;
    auto& spawner = SceneObject::Create("spawner").Add<Spawner>();
    engine.Step();
    // Spawned after the updates of this frame, the diary still starts and gets its view update,
    // but has neither "update" nor "late".
    EXPECT_EQ(spawner.spawned->log, "start view ");
}

TEST(Application, RunsThePostsOfOtherThreadsOnTheMainThread) {
    TestEngine engine;
    std::vector<int> order;
    std::thread([&] {
        for (int i = 0; i < 100; ++i) {
            Application::Post([&order, i] {
                order.push_back(i);
                // Thrown after the push, so all 100 numbers arrive if the 94 later posts still
                // run.
                if (i == 5) throw std::runtime_error("bad answer");
            });
        }
    }).join();
    engine.Step();
    EXPECT_EQ(order.size(), 100u);
    EXPECT_TRUE(std::ranges::is_sorted(order));
    EXPECT_EQ(engine.TakeLog(), "std::runtime_error: bad answer");
}

}  // namespace
}  // namespace Engine
