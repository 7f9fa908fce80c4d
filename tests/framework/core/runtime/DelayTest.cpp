/*
 * Pins down how calls are put off: handed over to the next frame, timed by seconds and a key, or
 * queued by priority and conditions. Each test builds an Office, lets its notebook be written to
 * by the delayed calls, and steps the frames of the core by hand. The order of the letters on the
 * pages is therefore the order in which the calls ran. Failures inside a call are looked for in
 * the log, because they must not reach the test itself.
 */
#include "core/runtime/Delay.h"

#include <thread>

#include "core/TestCore.h"
#include "engine/frame/Application.h"

namespace Tolvar::SDK {
namespace {

class Notebook final : public Component {
public:
    void Write(std::string text) { pages += text; }
    void Fail() { throw std::runtime_error("no ink"); }
    // Empties the pages as it returns them, so each expectation sees only what was written since
    // the last one.
    std::string Take() { return std::exchange(pages, {}); }
    // The text becomes a std::string when the entry is made, not when it is written.
    Action<> Entry(const char* text) { return Bind<&Notebook::Write>(this, std::string(text)); }

private:
    std::string pages;
};

// The core stands first because members are initialised in this order, and the notebook's scene
// object is created in it.
struct Office {
    TestCore core;
    Notebook& book = SceneObject::Create("book").Add<Notebook>();
};

// Four calls wait for the first frame: a, the failing one, c and d. They run from the newest back
// to the oldest, which gives "dca" with the failure between c and a.
TEST(Delay, RunsHandedOverCallsInTheNextFrameNewestFirst) {
    Office office;
    Delay::Call(office.book.Entry("a"));
    Delay::Call(Bind<&Notebook::Fail>(&office.book));
    // The call comes from another thread. Joining at once makes certain that it is third in line,
    // so the expected text does not depend on timing.
    std::thread([&] { Delay::Call([&] { office.book.Write("c"); }); }).join();
    Delay::Call(Action(&office.book, [&] {
        office.book.Write("d");
        // Handed over while the calls of this frame are running, so it belongs to the next frame
        // and must not lengthen the current round.
        Delay::Call(office.book.Entry("later"));
    }));
    EXPECT_EQ(office.book.Take(), "");
    office.core.Step();
    EXPECT_EQ(office.book.Take(), "dca");
    // The exception ends in the log, and "a", which runs after it, is still written.
    EXPECT_THAT(office.core.TakeLog(), testing::HasSubstr("no ink"));
    office.core.Step();
    EXPECT_EQ(office.book.Take(), "later");
}

// A key holds one waiting call at most. "new" takes the place of "old", although one key is a
// literal and the other a std::string, so equal text is what counts. An object's address serves as
// a key too.
TEST(Delay, CallsInTimeAndReplacesTheCallOfAKey) {
    Office office;
    Delay::CallIn(office.book.Entry("now"), 0);
    Delay::CallIn(office.book.Entry("old"), 1, "key");
    Delay::CallIn(office.book.Entry("new"), 2, std::string("key"));
    Delay::CallIn(office.book.Entry("gone"), 1, &office.book);
    EXPECT_TRUE(Delay::CancelCallIn(&office.book));
    // An empty key finds nothing to cancel, even while calls are waiting.
    EXPECT_FALSE(Delay::CancelCallIn({}));
    office.core.Step();
    // Even a delay of 0 seconds does not run in the first frame; "now" is there after the second.
    EXPECT_EQ(office.book.Take(), "");
    office.core.Step();
    EXPECT_EQ(office.book.Take(), "now");
    EXPECT_TRUE(Delay::GotCallIn("key"));
    // Eight frames of 0.25 seconds make up the 2 seconds of "new". After them the key is free
    // again, and one more frame is stepped before the text is read.
    office.core.Step(8, 0.25);
    EXPECT_FALSE(Delay::GotCallIn("key"));
    office.core.Step();
    EXPECT_EQ(office.book.Take(), "new");
}

// Calls that a Delay already holds end with it, whether timed, handed over or queued. Handing over
// while there is none keeps the call for the next Delay, but queueing then only leaves a message
// in the log.
TEST(Delay, ForgetsAllWhenItsSceneEndsAndWorksForTheNextOne) {
    Office office;
    Delay::CallIn(office.book.Entry("timed"), 1, "key");
    Delay::Call(office.book.Entry("handed over"));
    Delay::Queue()->CallInQueue("owner", office.book.Entry("queued"));
    Delay::Queue()->GetObject().DestroyNow();
    EXPECT_FALSE(Delay::GotCallIn("key"));
    EXPECT_FALSE(Delay::Queue());
    Delay::CallInQueueLate(office.book.Entry("lost"));
    EXPECT_THAT(office.core.TakeLog(), testing::HasSubstr("Delay not loaded Yet"));
    Delay::Call(office.book.Entry("kept"));
    SceneObject::Create("next").Add<Delay>();
    // So many frames give the dropped calls every chance to show up, if one of them had survived.
    office.core.Step(200);
    EXPECT_EQ(office.book.Take(), "kept");
}

// Losing focus and being paused are two events for one departure, and the return has two as well.
// Listeners hear one "away" and one "back" for the four events.
TEST(Delay, TellsOnceThatTheGameWentToTheBackground) {
    Office office;
    Delay::OnPaused.Add(&office.book, [&](bool paused) { office.book.Write(paused ? "away " : "back "); });
    Application::OnFocus.Raise(false);
    Application::OnPause.Raise(true);
    Application::OnPause.Raise(false);
    Application::OnFocus.Raise(true);
    EXPECT_EQ(office.book.Take(), "away back ");
}

// A condition the tests can open and close. It counts subscriptions less unsubscriptions, and
// reports a change only while somebody is subscribed. Setting `isOpen` directly changes the answer
// without telling anybody.
class Door final : public Delay::Condition {
public:
    bool IsValid() const override { return isOpen; }
    void Subscribe() override { ++listeners; }
    void Unsubscribe() override { --listeners; }
    void Turn(bool open) {
        isOpen = open;
        if (listeners > 0) CallConditionModified();
    }

    bool isOpen = false;
    int listeners = 0;
};

// Higher priorities run first, and equal ones in the order they were queued. The second call with
// the key "x" replaces the first and brings its own priority, so "c" runs as Normal after "a", and
// "old" is never written: d, b, a, c.
TEST(DelayQueue, RunsByPriorityWhenAllConditionsHold) {
    Office office;
    Delay& queue = *Delay::Queue();
    const auto door = MakeShared<Door>();
    using enum DelayPriority;
    queue.CallInQueue({}, office.book.Entry("a"), Normal);
    queue.CallInQueue("x", office.book.Entry("old"), High);
    queue.CallInQueue({}, office.book.Entry("b"), High);
    queue.CallInQueue("x", office.book.Entry("c"), Normal);
    queue.CallInQueue({}, office.book.Entry("d"), Maximum);
    queue.CallInQueue({}, office.book.Entry("e"), {door}, High);
    queue.CallInQueue({}, office.book.Entry("f"), {door}, Low);
    // Two calls wait for the same door, yet it is subscribed to once.
    EXPECT_EQ(door->listeners, 1);
    office.core.Step(10);
    EXPECT_EQ(office.book.Take(), "dbac");
    EXPECT_TRUE(queue.IsWaitingForCall());
    // The change is what wakes the queue. "e" goes before "f" by priority, and the subscription
    // ends when nobody needs the door any more.
    door->Turn(true);
    office.core.Step(10);
    EXPECT_EQ(office.book.Take(), "ef");
    EXPECT_EQ(door->listeners, 0);
    EXPECT_TRUE(queue.IsEmpty());
}

// Conditions are asked again before each action, not once for the whole round. The door is open
// when the round begins, but the High call shuts it, so "after" has to wait although it could have
// run a moment earlier.
TEST(DelayQueue, AsksAgainAfterEachActionAndSurvivesFailures) {
    Office office;
    Delay& queue = *Delay::Queue();
    const auto door = MakeShared<Door>();
    door->isOpen = true;
    class Broken final : public Delay::Condition {
        bool IsValid() const override { throw std::runtime_error("broken"); }
        void Subscribe() override {}
        void Unsubscribe() override {}
    };
    queue.CallInQueue({}, Bind<&Notebook::Fail>(&office.book), DelayPriority::Maximum);
    // A condition that throws counts as not met. Its call stays unwritten and does not hold back
    // those of lower priority behind it.
    queue.CallInQueue({}, office.book.Entry("never"), {MakeShared<Broken>()}, DelayPriority::Maximum);
    queue.CallInQueue({}, Bind<&Door::Turn>(door.Get(), false), {door}, DelayPriority::High);
    queue.CallInQueue({}, office.book.Entry("after"), {door});
    office.core.Step(10);
    EXPECT_EQ(office.book.Take(), "");
    door->Turn(true);
    office.core.Step(10);
    EXPECT_EQ(office.book.Take(), "after");
    EXPECT_THAT(office.core.TakeLog(), testing::AllOf(testing::HasSubstr("no ink"), testing::HasSubstr("broken")));
}

// The default conditions apply only if a call names neither a delay nor conditions. So "clock"
// ignores the door, "door" waits for it, "both" needs the door and the 5 seconds, and the
// explicitly empty conditions of "nothing" let it run at once.
TEST(DelayQueue, ADelayAloneWaitsForTheClockAlone) {
    Office office;
    const auto door = MakeShared<Door>();
    Delay::Defaults() = {door};
    Delay::CallInQueueLate(office.book.Entry("clock"), "a", 5);
    Delay::CallInQueueLate(office.book.Entry("door"), "b");
    Delay::CallInQueueLate(office.book.Entry("both"), "c", 5, Delay::Conditions{door});
    Delay::CallInQueueLate(office.book.Entry("nothing"), "d", 0, Delay::Conditions());
    office.core.PassTime(4);
    office.core.Step(10);
    EXPECT_EQ(office.book.Take(), "nothing");
    // Together with the 4 seconds before, this makes the 5 that "clock" and "both" wait for; the
    // shut door still holds "both".
    office.core.PassTime(1);
    office.core.Step(10);
    EXPECT_EQ(office.book.Take(), "clock");
    door->Turn(true);
    office.core.Step(10);
    EXPECT_EQ(office.book.Take(), "doorboth");
}

}  // namespace
}  // namespace Tolvar::SDK
