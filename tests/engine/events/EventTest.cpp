/*
 * Pins down what an event promises while its handlers change the list, die, throw or vote. The
 * handlers append to a shared string, so one comparison checks who was called, with what number
 * and in which order. Further tests cover how a handler is found again for removal, and an action
 * that clears the field it is stored in.
 */
#include "engine/events/Event.h"

#include <memory>

#include "engine/TestEngine.h"

namespace Engine {
namespace {

// Writes its name and the number to a log shared with the other listeners. The pointers to event,
// owner and other stay null unless a test sets them, and the methods that change the list need
// them.
struct Listener : Object {
    explicit Listener(std::string* sharedLog, std::string listenerName) : log(sharedLog) {
        SetName(std::move(listenerName));
    }

    void Hear(int number) { *log += Name() + std::to_string(number) + " "; }
    void HearToo(int number) { *log += Name() + std::to_string(number) + " "; }  // an equal body on purpose
    void HearNothing() { *log += Name() + " "; }
    void HearWith(std::string greeting, int number) { *log += greeting + std::to_string(number) + " "; }
    void Throw(int) { throw std::runtime_error(Name() + " fell"); }
    void AddOther() { event->Add<&Listener::Hear>(other); }
    void RemoveOther() { event->Remove<&Listener::Hear>(other); }
    void KillOther() { other->DestroyNow(); }
    // Destroys the event in the middle of its own Raise.
    void KillEvent() { owner->reset(); }
    void RaiseAgain(int number) {
        // The limit ends the recursion: a raise with 1 nests raises with 2 and 3.
        if (number < 3) event->Raise(number + 1);
    }

    std::string* log;
    Event<int>* event = nullptr;
    std::unique_ptr<Event<int>>* owner = nullptr;
    Listener* other = nullptr;
};

TEST(Event, WalksTheListAsItWasWhenTheRaiseBegan) {
    struct Case {
        const char* what;
        Action<int> (*act)(Listener&);
        bool otherListens;
        const char* firstRaise;
        const char* secondRaise;
    };
    // A handler added during a raise waits for the next one, and a removed one is still called
    // this time, but a destroyed listener is skipped at once. A nested raise runs to its end
    // first, hence 3 before 2 before 1.
    const Case cases[] = {
        {"adds", [](Listener& a) -> Action<int> { return Bind<&Listener::AddOther>(&a); }, false, "c1 ", "c2 b2 "},
        {"removes", [](Listener& a) -> Action<int> { return Bind<&Listener::RemoveOther>(&a); }, true, "b1 c1 ", "c2 "},
        {"kills a listener", [](Listener& a) -> Action<int> { return Bind<&Listener::KillOther>(&a); }, true, "c1 ",
         "c2 "},
        {"kills the event", [](Listener& a) -> Action<int> { return Bind<&Listener::KillEvent>(&a); }, true, "b1 c1 ",
         ""},
        {"raises again", [](Listener& a) -> Action<int> { return Bind<&Listener::RaiseAgain>(&a); }, true,
         "b3 c3 b2 c2 b1 c1 ", "b3 c3 b2 c2 "},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        TestEngine engine;
        std::string log;
        auto event = std::make_unique<Event<int>>();
        Owned<Listener> a(new Listener(&log, "a")), b(new Listener(&log, "b")), third(new Listener(&log, "c"));
        a->event = event.get();
        a->owner = &event;
        a->other = b.Get();
        // The acting handler comes first, so the list changes before the others have had their
        // turn.
        event->Add(c.act(*a));
        if (c.otherListens) event->Add<&Listener::Hear>(b.Get());
        event->Add<&Listener::Hear>(third.Get());
        event->Raise(1);
        EXPECT_EQ(std::exchange(log, {}), c.firstRaise);
        // One case has reset the pointer by now.
        if (event) event->Raise(2);
        EXPECT_EQ(log, c.secondRaise);
    }
}

TEST(Event, FindsHandlersByMethodObjectAndBoundArgument) {
    TestEngine engine;
    std::string log;
    Owned<Listener> a(new Listener(&log, "a")), b(new Listener(&log, "b"));
    Event<int> event;
    event.Add<&Listener::Hear>(a.Get());
    event.Add<&Listener::HearToo>(a.Get());
    event.Add<&Listener::Hear>(b.Get());
    event.Add<&Listener::HearWith>(a.Get(), std::string("hello"));
    event.Add<&Listener::HearWith>(a.Get(), std::string("bye"));
    event.Add<&Listener::HearNothing>(a.Get());

    event.Remove<&Listener::HearToo>(b.Get());  // nobody's: harmless
    event.Remove<&Listener::HearToo>(a.Get());
    // The bound argument is part of what identifies a handler, so the one with "bye" stays.
    event.Remove<&Listener::HearWith>(a.Get(), std::string("hello"));
    event.Raise(1);
    // b1 shows that removing HearToo for b left Hear alone, although the two bodies are equal and
    // a linker may merge them into one address.
    EXPECT_EQ(std::exchange(log, {}), "a1 b1 bye1 a ");

    event.Clear();
    // A lambda can't be named for removal as a method can, so its token ends it.
    Token token = event.Add(a.Get(), [&log](int number) { log += "lambda" + std::to_string(number) + " "; });
    event.Raise(2);
    token.End();
    event.Raise(3);
    EXPECT_EQ(log, "lambda2 ");
    EXPECT_TRUE(event.IsEmpty());
}

TEST(Event, KnowsAMethodAlsoFromTheBaseOrAnHeir) {
    struct Heir : Listener {
        using Listener::Listener;
        void Subscribe(Event<int>& event) { event.Add<&Heir::Hear>(this); }
    };
    TestEngine engine;
    std::string log;
    Owned<Heir> heir(new Heir(&log, "h"));
    Event<int> event;
    heir->Subscribe(event);
    // Added through Heir and removed through Listener: it is the same inherited method on the same
    // object, so the two must match.
    event.Remove<&Listener::Hear>(static_cast<Listener*>(heir.Get()));
    EXPECT_TRUE(event.IsEmpty());
}

TEST(Action, MayEmptyTheFieldThatItStandsIn) {
    struct Door : Object {
        Action<> onClose;
        std::string log;
    };
    TestEngine engine;
    Owned<Door> door(new Door);
    // The text is too long for the usual in-place storage of short strings, so it lives on the
    // heap with the captured copy.
    door->onClose = Action(door.Get(), [&door = *door, said = std::string("shut, and that was a long sentence")] {
        // This clears the action that is running, yet the next line still reads a capture. The
        // call has to keep the callable alive until it returns.
        door.onClose = nullptr;
        door.log = said;
    });
    door->onClose();
    EXPECT_EQ(door->log, "shut, and that was a long sentence");
}

TEST(Event, AThrowReachesTheRaiserOrIsCollected) {
    TestEngine engine;
    std::string log;
    Owned<Listener> a(new Listener(&log, "a")), b(new Listener(&log, "b"));
    Event<int> event;
    EXPECT_EQ(event.TryExecute(1), "");
    event.Add<&Listener::Throw>(a.Get());
    event.Add<&Listener::Hear>(b.Get());
    event.Add<&Listener::Throw>(b.Get());
    // Raise lets the first exception through and calls nobody after it, so b hears nothing.
    EXPECT_THROW(event.Raise(1), std::runtime_error);
    EXPECT_EQ(log, "");
    // TryExecute goes on after a throw and returns one line of type and message for each failure,
    // in calling order. An empty string means that none failed.
    EXPECT_EQ(event.TryExecute(2), "std::runtime_error: a fell\nstd::runtime_error: b fell");
    EXPECT_EQ(log, "b2 ");
}

TEST(Event, AsksEveryHandlerExceptUntilTheFirstNo) {
    TestEngine engine;
    struct Voter : Object {
        bool Vote(int& asked) {
            ++asked;
            return answer;
        }
        bool answer = true;
    };
    Owned<Voter> yes(new Voter), no(new Voter), last(new Voter);
    no->answer = false;
    Event<bool(int&)> event;
    int asked = 0;
    // Without handlers All says no, AllOr gives the passed default and FirstNo says yes.
    EXPECT_FALSE(event.All(asked));
    EXPECT_TRUE(event.AllOr(true, asked));
    EXPECT_TRUE(event.FirstNo(asked));
    for (Voter* voter : {yes.Get(), no.Get(), last.Get()}) event.Add<&Voter::Vote>(voter);
    // All and Any ask each of the three even when the answer is settled early; the counter, passed
    // by reference, shows it.
    EXPECT_FALSE(event.All(asked));
    EXPECT_EQ(std::exchange(asked, 0), 3);
    EXPECT_TRUE(event.Any(asked));
    EXPECT_EQ(std::exchange(asked, 0), 3);
    // FirstNo stops at the second voter, who refuses.
    EXPECT_FALSE(event.FirstNo(asked));
    EXPECT_EQ(std::exchange(asked, 0), 2);
    // The last voter's yes counts here, whatever the one before said.
    EXPECT_TRUE(event.Last(false, asked));
    // A destroyed voter loses its vote, which leaves two that agree.
    no = {};
    EXPECT_TRUE(event.All(asked));
}

}  // namespace
}  // namespace Engine
