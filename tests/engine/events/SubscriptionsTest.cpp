/*
 * Checks that a Subscriptions object ends the handlers added through it, and no others, when it is
 * cleared or destroyed. Counters on the subscriber show which handlers ran in each raise. The
 * cases include doubled subscriptions, an event that dies first, a copied holder and clearing in
 * the middle of a raise.
 */
#include "engine/events/Subscriptions.h"

#include <gtest/gtest.h>
#include <memory>

#include "engine/objects/Shared.h"

namespace Engine {

namespace {

struct Subscriber : Counted {
    void Note(int number) { sum += number; }
    void Count() { ++calls; }
    bool Refuse() const { return false; }
    int sum = 0, calls = 0;
};

TEST(Subscriptions, EndTogetherAndLeaveOtherHandlersAlone) {
    const auto subscriber = MakeShared<Subscriber>();
    static constinit StaticEvent<int> numbers;
    Event<bool()> veto;
    // Added directly and not through the holder, so it must survive Clear and count both raises.
    numbers.Add<&Subscriber::Count>(subscriber.Get());
    Subscriptions held;
    held.Add<&Subscriber::Note>(numbers, subscriber.Get());
    held.Add<&Subscriber::Refuse>(veto, subscriber.Get());
    held.Add(numbers, subscriber.Get(), [&] { subscriber->sum += 100; });
    numbers.Raise(5);
    EXPECT_FALSE(veto.AllOr(true));

    held.Clear();
    numbers.Raise(5);
    EXPECT_TRUE(veto.AllOr(true));
    // Only the first raise counts: 5 from Note and 100 from the lambda.
    EXPECT_EQ(subscriber->sum, 105);
    EXPECT_EQ(subscriber->calls, 2);
    // The static event outlasts the test, so its remaining handler is taken off here.
    StaticEventLink::ClearAll();
}

TEST(Subscriptions, AMethodIsSubscribedOncePerEventAndObject) {
    const auto a = MakeShared<Subscriber>(), b = MakeShared<Subscriber>();
    Event<int> first, second;
    Subscriptions held;
    for (int i = 0; i < 2; ++i) {
        held.Add<&Subscriber::Note>(first, a.Get());
        held.Add<&Subscriber::Note>(first, b.Get());
        held.Add<&Subscriber::Note>(second, a.Get());
        held.Add<&Subscriber::Count>(first, a.Get());
    }
    first.Raise(1);
    held.Remove<&Subscriber::Note>(first, a.Get());
    first.Raise(10);
    second.Raise(100);
    // a hears 1 from the first event and 100 from the second; the 10 comes after its removal.
    // Doubled subscriptions would give twice as much.
    EXPECT_EQ(a->sum, 101);
    EXPECT_EQ(b->sum, 11);
    EXPECT_EQ(a->calls, 2);
}

TEST(Subscriptions, SurviveTheirEventAndEndWithTheHolderButNotWithItsCopy) {
    const auto subscriber = MakeShared<Subscriber>();
    Event<> lasting;
    {
        Subscriptions held;
        // This event is gone at the end of the statement, while the holder still has its
        // subscription.
        held.Add<&Subscriber::Count>(*std::make_unique<Event<>>(), subscriber.Get());
        held.Add<&Subscriber::Count>(lasting, subscriber.Get());
        // Clearing a copy must leave the original's subscriptions running, so the raise below
        // still counts.
        Subscriptions(held).Clear();
        lasting.Raise();
    }
    lasting.Raise();
    EXPECT_EQ(subscriber->calls, 1);
}

TEST(Subscriptions, ClearingDuringARaiseSkipsTheRemainingHandlers) {
    const auto subscriber = MakeShared<Subscriber>();
    Event<> event;
    Subscriptions held;
    // Unlike a plain Remove during a raise, clearing the holder takes effect at once for handlers
    // not yet reached.
    held.Add(event, subscriber.Get(), [&] { held.Clear(); });
    held.Add<&Subscriber::Count>(event, subscriber.Get());
    event.Raise();
    EXPECT_EQ(subscriber->calls, 0);
}

}  // namespace

}  // namespace Engine
