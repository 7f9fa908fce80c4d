/*
 * Checks how routines start, wait, end and pass on results, and how OneSlot admits one at a time.
 * Components hold the coroutines and write short marks into strings; a test starts them, steps the
 * engine and compares the marks with the expected ones. On an active host, Start runs a routine at
 * once up to its first wait, and the rest goes on in later frames.
 */
#include "engine/routines/Routine.h"

#include <memory>

#include "engine/routines/OneSlot.h"
#include "engine/routines/Routines.h"
#include "engine/TestEngine.h"

namespace Engine {
namespace {

// Logs the name of what it stood in when that is left, however it ends.
struct Trace {
    std::string* log;
    ~Trace() { *log += "~"; }
};

class Runner final : public Component {
public:
    Routine<> Work(int how) {
        const Trace trace{&log};
        log += "a";
        if (how == 7) co_return;
        co_await Frame();
        log += "b";
        switch (how) {
            case 0:
                break;
            case 1:
                self.Stop();
                break;
            case 2:
                StopAll();
                break;
            case 3:
                SetEnabled(false);
                break;
            case 4:
                GetObject().SetActive(false);
                break;
            case 5:
                GetObject().DestroyNow();
                break;
            case 6:
                throw std::runtime_error("tripped");
        }
        log += "c";
        co_await Frame();
        log += "d";
    }
    Routine<> Watch(RoutineRef<> other, std::string* answers) {
        // Awaiting a RoutineRef<> gives the way it ended. The frame is the watcher's own count,
        // since the runner may be off or dead by then.
        const RoutineEnd end = co_await other;
        *answers += std::to_string(static_cast<int>(end)) + "@" + std::to_string(frame);
    }
    void OnUpdate() override { ++frame; }

    // Set by the test after Start has returned, which is in time because Work reads it after its
    // first wait.
    RoutineRef<> self;
    std::string log;
    int frame = 0;
};

TEST(Routine, EndsInEveryWayAndLetsThoseWaitingGoOn) {
    struct Case {
        const char* how;
        const char* log;
        const char* answer;  // how it ended, and in which frame the waiting one went on
    };
    // After a stop from inside the stretch runs on to its next wait.
    const Case cases[] = {{"by itself", "abcd~", "1@2"},  {"stops itself", "abc~", "3@1"},
                          {"stops all", "abc~", "3@1"},   {"disables its host", "abc~", "3@1"},
                          {"deactivates", "abc~", "3@1"}, {"destroys", "abc~", "3@1"},
                          {"throws", "ab~", "2@1"},       {"in its first stretch", "a~", "1@1"}};
    for (int how = 0; how < 8; ++how) {
        SCOPED_TRACE(cases[how].how);
        TestEngine engine;
        auto& runner = SceneObject::Create("runner").Add<Runner>();
        auto& watcher = SceneObject::Create("watcher").Add<Runner>();
        // Case 5 destroys the runner and its log is read after that, so the component has to be
        // kept.
        const Pin pin(&runner);
        std::string answers;
        runner.self = runner.Start(runner.Work(how));
        // By itself Work logs a during Start, b and c in frame 1 and d in frame 2, hence 1@2. In
        // the last case the awaited routine is over before the watcher starts, yet the watcher
        // goes on in frame 1 and not at once.
        watcher.Start(watcher.Watch(runner.self, &answers));
        engine.Step(5);
        EXPECT_EQ(runner.log, cases[how].log);
        EXPECT_EQ(answers, cases[how].answer);
        EXPECT_EQ(Routines::CountOfRunning(), 0);
        EXPECT_EQ(engine.TakeLog().ends_with("tripped"), cases[how].how == std::string_view("throws"));
    }
}

TEST(Routine, DoesNotRunOnAHostThatIsOff) {
    TestEngine engine;
    auto& runner = SceneObject::Create("runner").Add<Runner>();
    runner.GetObject().SetActive(false);
    // Not even the first stretch runs: the log lacks the a and, since no Trace was made, the ~ as
    // well.
    const RoutineRef<> handle = runner.Start(runner.Work(0));
    EXPECT_FALSE(handle.IsRunning());
    EXPECT_EQ(runner.log, "");
}

class Waiter final : public Component {
public:
    void OnUpdate() override { ++frame; }
    Routine<> All(std::shared_ptr<int> counted) {
        co_await Seconds(0);
        Note("frame");
        co_await Until([counted, this] { return frame >= 4; });
        Note("until");
        co_await Seconds(0.5);
        Note("seconds");
        co_await RealSeconds(0.5);
        Note("real");
        co_await FixedStep();
        Note("fixed");
        co_await EndOfFrame();
        Note("end");
        co_await Part(counted);
        Note("part");
        co_await Start(Part(counted));
        Note("routine");
        co_await RoutineRef<>();
        Note("empty");
    }
    Routine<> Part(std::shared_ptr<int>) {
        co_await Drawn();
        Note("drawn");
    }
    void Note(const char* what) { log += what + (" " + std::to_string(frame)) + ", "; }

    int frame = 0;
    std::string log;
};

TEST(Routine, EachWaitGoesOnInItsStepOfTheFrame) {
    TestEngine engine;
    auto& waiter = SceneObject::Create("waiter").Add<Waiter>();
    const auto counted = std::make_shared<int>();
    waiter.Start(waiter.All(counted));
    // Zero seconds still cost one frame. At 0.25 s a frame, half a second takes two: 4 to 6, then
    // 6 to 8. The fixed step falls in the ninth frame but before its OnUpdate, so the count still
    // says 8. Awaiting Part directly goes on at once, in frame 9. The started Part ends when frame
    // 10 is drawn, too late for its waiter, which goes on in 11, and an empty RoutineRef takes one
    // more frame.
    engine.Step(20, 0.25);
    EXPECT_EQ(waiter.log,
              "frame 1, until 4, seconds 6, real 8, fixed 8, end 9, drawn 9, part 9, drawn 10, routine 11, empty 12, ");
    EXPECT_EQ(counted.use_count(), 1);  // what waits captured and were passed is gone, and only once
}

class Doubter final : public Component {
public:
    Routine<> Doubt() {
        co_await Until([this] {
            // The host dies inside the test of its own wait. Though the test then says true, the
            // routine must count as stopped and not go on.
            GetObject().DestroyNow();
            return true;
        });
        wentOn = true;
    }
    bool wentOn = false;
};

TEST(Routine, ItsTestMayEndIt) {
    TestEngine engine;
    auto& doubter = SceneObject::Create("doubter").Add<Doubter>();
    const Pin pin(&doubter);
    const RoutineRef<> doubt = doubter.Start(doubter.Doubt());
    engine.Step(3);
    EXPECT_EQ(doubt.End(), RoutineEnd::Stopped);
    EXPECT_FALSE(doubter.wentOn);
}

class Painter final : public Component {
public:
    Routine<> Paint(OneSlot* brush, std::string* log, double seconds) {
        // The hold is a local of the coroutine, so the slot is freed when the routine ends and
        // also when it is stopped.
        const OneSlot::Hold hold = co_await brush->Enter();
        *log += Name() + "(";
        co_await Seconds(seconds);
        *log += ")";
    }
};

TEST(OneSlot, LetsThemInOneByOneAlsoWhenSomeGiveUp) {
    TestEngine engine;
    OneSlot brush;
    std::string log;
    RoutineRef<> painting[4];
    for (int i = 0; i < 4; ++i) {
        auto& painter = SceneObject::Create(std::to_string(i)).Add<Painter>();
        painting[i] = painter.Start(painter.Paint(&brush, &log, i == 0 ? 1 : 0));
    }
    engine.Step(2, 0.25);
    painting[1].Stop();  // while it waits
    // Half of its second has passed, so its bracket stays open in the log. The slot goes on to 2,
    // as 1 has given up its place.
    painting[0].Stop();  // inside
    engine.Step(8, 0.25);
    EXPECT_EQ(log, "0(2()3()");
    EXPECT_TRUE(brush.IsFree());
}

class Clerk final : public Component {
public:
    Routine<int> Count(int to) {
        for (int i = 0; i < to; ++i) co_await Frame();
        // For 0 the loop makes no wait, so this throws while Start is still running.
        if (to == 0) throw std::runtime_error("nothing to count");
        co_return to;
    }
    Routine<> Ask(RoutineRef<int> counting) {
        try {
            // Empty when the routine was stopped. An exception that ended it is thrown again here.
            const std::optional<int> result = co_await counting;
            answer = result ? std::to_string(*result) : "stopped";
        } catch (const std::exception& error) {
            answer = error.what();
        }
    }
    std::string answer;
};

TEST(Routine, HandsItsResultOrItsExceptionToWhoeverAwaitsIt) {
    TestEngine engine;
    auto& clerk = SceneObject::Create("clerk").Add<Clerk>();
    clerk.Start(clerk.Ask(clerk.Start(clerk.Count(2))));
    engine.Step(4);
    EXPECT_EQ(clerk.answer, "2");
    const RoutineRef<int> stopped = clerk.Start(clerk.Count(2));
    clerk.Start(clerk.Ask(stopped));
    stopped.Stop();
    engine.Step(2);
    EXPECT_EQ(clerk.answer, "stopped");
    EXPECT_EQ(engine.TakeLog(), "");
    const RoutineRef<int> failed = clerk.Start(clerk.Count(0));
    EXPECT_THAT(engine.TakeLog(), testing::HasSubstr("nothing to count"));  // nobody awaited it yet
    clerk.Start(clerk.Ask(failed));
    engine.Step(2);
    EXPECT_EQ(clerk.answer, "nothing to count");
}

}  // namespace
}  // namespace Engine
