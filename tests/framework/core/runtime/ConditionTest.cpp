/*
 * Checks conditions, what is built from them and the triggers that fire by time. A Flag is the
 * condition that tests turn by hand; composites receive it through ReadFields, and a Watcher notes
 * the changes they announce. Conditions report changes between Init and DeInit, while their saved
 * state can be written and read outside that span. Later tests cover an object switched by a
 * condition, unlocks that remember their answer and a periodic trigger.
 */
#include "core/runtime/Condition.h"

#include "core/runtime/ActionTrigger.h"
#include "core/runtime/ConditionComposites.h"
#include "core/runtime/OnCondition.h"
#include "core/runtime/UnlockCondition.h"
#include "core/TestCore.h"
#include "engine/types/Fields.h"

namespace Tolvar::SDK {
namespace {

class Flag final : public ConditionSerializable {
public:
    static void Describe(TypeBuilder<Flag>& type) { type.Name("Flag").Field("value", &Flag::value); }
    // Stores the value as well as announcing it, so that Serialize and a later OnInit see the same
    // state.
    void Turn(bool newValue) { SetTrue(value = newValue); }
    Shared<JsonObject> Serialize() const override {
        auto saved = MakeShared<JsonObject>();
        saved->Set("v", value);
        return saved;
    }
    // Nothing is announced here; OnInit does that later. A null save gives false.
    void Deserialize(const Shared<JsonObject>& saved) override { value = saved && saved->Get("v").To<bool>(); }

private:
    void OnInit() override { SetTrue(value); }
    void OnDeInit() override {}
    bool value = false;
};

// Writes down how a condition turns.
struct Watcher : Object {
    void Hear(ICondition& condition) { heard += condition.IsTrue() ? "+" : "-"; }
    std::string heard;
};

template<class T>
Shared<T> Make(std::initializer_list<ValueMap::Member> fields) {
    Type::Of<Flag>();
    auto made = MakeShared<T>();
    FieldContext context;
    ReadFields(*made, ValueMap(fields), context);
    return made;
}

TEST(Condition, CompositesFollowTheirChildren) {
    struct Case {
        const char* what;
        // A plain function pointer, so the lambdas in the table cannot capture anything.
        Shared<ICondition> (*make)(Shared<Flag>, Shared<Flag>);
        const char* heard;  // while both turn on and off again
    };
    const auto list = [](const Shared<Flag>& a, const Shared<Flag>& b) {
        return Value(MakeShared<JsonArray>(std::initializer_list<Value>{a, b}));
    };
    // Being static, it can be used in the lambdas below without a capture.
    static const auto makeList = list;
    // A plus or minus is a change to true or false. "All" turns on with b and off with a, "any" on
    // with a and off with b, so both read "+-". "Not" is already true at Init, hence "+-+". An
    // empty list is true from the start, and a negation without a child never reports anything.
    const Case cases[] = {
        {"all",
         [](Shared<Flag> a, Shared<Flag> b) -> Shared<ICondition> {
             return Make<ConditionList>({{"conditions", makeList(a, b)}});
         },
         "+-"},
        {"any",
         [](Shared<Flag> a, Shared<Flag> b) -> Shared<ICondition> {
             return Make<ConditionList>({{"conditions", makeList(a, b)}, {"any", true}});
         },
         "+-"},
        {"not",
         [](Shared<Flag> a, Shared<Flag>) -> Shared<ICondition> { return Make<ConditionNot>({{"condition", a}}); },
         "+-+"},
        {"empty list", [](Shared<Flag>, Shared<Flag>) -> Shared<ICondition> { return MakeShared<ConditionList>(); },
         "+"},
        {"not of nothing", [](Shared<Flag>, Shared<Flag>) -> Shared<ICondition> { return MakeShared<ConditionNot>(); },
         ""},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        TestCore core;
        const auto a = MakeShared<Flag>(), b = MakeShared<Flag>();
        const Shared<ICondition> condition = c.make(a, b);
        Owned<Watcher> watcher(new Watcher);
        condition->OnChanged().Add<&Watcher::Hear>(watcher.Get());
        condition->Init();
        for (const bool value : {true, false}) {
            a->Turn(value);
            b->Turn(value);
            // Repeating the same value must not be announced a second time.
            b->Turn(value);
        }
        condition->DeInit();
        a->Turn(true);  // nobody listens any more
        EXPECT_EQ(watcher->heard, c.heard);
    }
}

TEST(Condition, DelayFollowsLaterAndNotAtAllWhenItsChildTurnsBack) {
    TestCore core;
    const auto flag = MakeShared<Flag>();
    auto delayed = Make<ConditionDelay>({{"condition", flag}, {"DelayTrue", 2}});
    delayed->Init();
    flag->Turn(true);
    // Four steps of 0.25 make one second, less than the delay of two, so turning the flag back
    // cancels the change. The twelve steps further down make three seconds, which is enough.
    core.Step(4, 0.25);
    flag->Turn(false);
    core.Step(12, 0.25);
    EXPECT_FALSE(delayed->IsTrue());
    flag->Turn(true);
    core.Step(12, 0.25);
    EXPECT_TRUE(delayed->IsTrue());
    flag->Turn(false);
    delayed->DeInit();
    delayed = nullptr;  // the pending change must not touch it
    core.Step(4);
}

TEST(Condition, ListsSaveTheProgressOfTheirChildrenByIndex) {
    TestCore core;
    const auto a = MakeShared<Flag>(), b = MakeShared<Flag>();
    const auto makeList = [&] {
        // The negation in the middle has no child and saves nothing, hence two entries. Since
        // entries go by index, b is still found at 2 and does not move up to 1.
        return Make<ConditionList>(
            {{"conditions", MakeShared<JsonArray>(std::initializer_list<Value>{a, MakeShared<ConditionNot>(), b})}});
    };
    b->Turn(true);
    const Shared<JsonObject> saved = makeList()->Serialize();
    EXPECT_EQ(saved->Count(), 2u);
    a->Turn(true);
    // A new list around the same two flags reads the state back: a returns to false, b stays true.
    makeList()->Deserialize(saved);
    EXPECT_FALSE(a->Serialize()->Get("v").To<bool>());
    EXPECT_TRUE(b->Serialize()->Get("v").To<bool>());
    EXPECT_FALSE(MakeShared<ConditionList>()->Serialize());
}

TEST(OnCondition, SwitchesItsObjectAlsoBackOn) {
    TestCore core;
    const auto flag = MakeShared<Flag>();
    SceneObject& lamp = SceneObject::Create("lamp");
    // Switched off while the component is added, so that it has its condition by the time the
    // object becomes active.
    lamp.SetActive(false);
    FieldContext context;
    ReadFields(lamp.Add<OnCondition>(), {{"condition", flag}}, context);
    lamp.SetActive(true);
    // The false condition switches the object off again at once. The component must keep listening
    // on an inactive object, or nothing could bring it back.
    EXPECT_FALSE(lamp.IsActive());
    flag->Turn(true);
    EXPECT_TRUE(lamp.IsActive());
}

class Level final : public UnlockCondition {
public:
    bool isHigh = false, isDynamic = false;
    int asked = 0;

private:
    bool IsDynamicCondition() const override { return isDynamic; }
    // Counts how often the answer is really worked out, which tells a remembered yes from a new
    // check.
    bool CheckUnlocked(bool) override { return ++asked, isHigh; }
};

TEST(UnlockCondition, KeepsAYesUnlessItIsDynamic) {
    for (const bool isDynamic : {false, true}) {
        TestCore core;
        const auto level = MakeShared<Level>();
        level->isDynamic = isDynamic;
        EXPECT_FALSE(level->IsUnlocked());
        level->isHigh = true;
        EXPECT_TRUE(level->IsUnlocked());
        level->isHigh = false;
        EXPECT_EQ(level->IsUnlocked(), !isDynamic);
        // The first no is not kept, so both kinds ask twice. The third call asks again only if the
        // condition is dynamic; otherwise the yes is remembered.
        EXPECT_EQ(level->asked, isDynamic ? 3 : 2);
    }
}

TEST(ActionTrigger, FiresOncePerPeriodAndRemembersWhen) {
    TestCore core;
    struct Bell : Object {
        void Ring() { ++rings; }
        int rings = 0;
    };
    Owned<Bell> bell(new Bell);
    const auto trigger = Make<ActionTriggerTimePeriod>({{"triggerEverySeconds", 60}});
    trigger->OnTriggered().Add<&Bell::Ring>(bell.Get());
    trigger->Init();
    EXPECT_EQ(bell->rings, 1);
    // The first ring came with Init. 59 seconds are too few and one more completes the minute. A
    // gap of 1000 seconds rings once, not once for each missed period. Setting the clock back by
    // 5000 seconds keeps the 59 already waited, so a single second more rings again.
    for (const auto& [seconds, rings] : {std::pair(59, 1), {1, 2}, {1000, 3}, {59, 3}, {-5000, 3}, {1, 4}}) {
        core.PassTime(seconds);
        core.Step();
        EXPECT_EQ(bell->rings, rings) << seconds;
    }
    const Shared<JsonObject> saved = trigger->Serialize();
    trigger->DeInit();
    // Must come before Init, which would otherwise ring at once as it did the first time. The
    // saved state tells it that the current period has already had its ring.
    trigger->Deserialize(saved);
    trigger->Init();
    EXPECT_EQ(bell->rings, 4);
    trigger->DeInit();
}

}  // namespace
}  // namespace Tolvar::SDK
