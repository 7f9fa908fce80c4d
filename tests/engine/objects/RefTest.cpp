/*
 * Checks how references behave when their object dies, above all while its own code is still
 * running. Components destroy themselves inside calls and routines and then go on using their
 * members, and the tests read the results from strings that outlive them. Further tests cover
 * references as map keys, access through an empty reference, and shared objects that drop their
 * last holder.
 */
#include "engine/objects/Ref.h"

#include <unordered_map>

#include "engine/TestEngine.h"

namespace Engine {
namespace {

// An interface with no tie to the engine's object classes, used to check that a reference to it
// notices the death of the component behind it.
struct Named {
    virtual ~Named() = default;
    virtual std::string Answer() const = 0;
};

class Fragile final : public Component, public Named {
public:
    Event<> OnBroken;
    std::string Answer() const override { return answer; }

    // Destroys its own object and works on.
    void Break() {
        GetObject().DestroyNow();
        answer = "broken";
        // Raising an event that is a member of the dead component works only while its memory is
        // still there.
        OnBroken.Raise();
        answer += " " + GetObject().Name();
        *seen = answer;
    }
    Routine<> BreakLater() {
        co_await Frame();
        Break();
        *seen += " later";
    }
    void OnDisable() override { *seen += "off "; }

    std::string* seen = nullptr;

private:
    std::string answer = "whole";
};

TEST(Ref, AnObjectIsSafeToTheEndOfTheCallThatDestroysIt) {
    TestEngine engine;
    for (const bool byRoutine : {false, true}) {
        std::string seen;
        auto& fragile = SceneObject::Create("vase").Add<Fragile>();
        fragile.seen = &seen;
        const Ref<Fragile> ref = &fragile;
        const Ref<Named> asInterface = ref;
        if (byRoutine) {
            // The routine runs on the very component it destroys, and has to reach its last line
            // after that.
            fragile.Start(fragile.BreakLater());
            engine.Step(2);
        } else {
            fragile.OnBroken.Add<&Fragile::OnDisable>(&fragile);  // dead by then: passed over
            fragile.Break();
        }
        EXPECT_EQ(seen, byRoutine ? "broken vase later" : "broken vase");
        EXPECT_FALSE(ref);
        EXPECT_TRUE(asInterface == nullptr);
        EXPECT_TRUE(asInterface == ref);  // the same one, dead or not
    }
}

// A new object may get the address of a dead one. A key must therefore stand for more than the
// address, or the lookup would find an older entry.
TEST(Ref, ANewObjectNeverMatchesTheKeyOfADeadOne) {
    TestEngine engine;
    std::unordered_map<Ref<Object>, int> ages;
    std::vector<Ref<Object>> keys;
    for (int i = 0; i < 100; ++i) {
        auto& object = SceneObject::Create("lamb");
        EXPECT_FALSE(ages.contains(&object));
        ages[&object] = i;
        keys.emplace_back(&object);
        object.DestroyNow();
        // The step gives the engine a chance to free the dead object, so that its memory can be
        // used again.
        engine.Step();
    }
    // Keys of dead objects must keep their hash and equality, or their entries could be neither
    // found nor erased.
    for (int i = 0; i < 100; ++i) EXPECT_EQ(ages.at(keys[static_cast<size_t>(i)]), i);
    for (const Ref<Object>& key : keys) ages.erase(key);
    EXPECT_TRUE(ages.empty());
}

class Reaching final : public Component {
public:
    // The test leaves the neighbour empty, so this access throws.
    void OnUpdate() override { (void)neighbour->Name(); }
    Ref<Object> neighbour;
};

class Counting final : public Component {
public:
    void OnUpdate() override { ++updates; }
    int updates = 0;
};

TEST(Ref, ReachingThroughNoneEndsOneStepOnly) {
    TestEngine engine;
    auto& object = SceneObject::Create("yard");
    object.Add<Reaching>();
    // Added after the failing component on the same object, so its count shows that the rest of
    // the frame goes on.
    auto& next = object.Add<Counting>();
    engine.Step();
    EXPECT_THAT(engine.TakeLog(), testing::HasSubstr("There is no Engine::Object"));
    EXPECT_EQ(next.updates, 1);
}

class Errand final : public Component {
public:
    Routine<> Run(std::string* log) {
        co_await Frame();
        co_await Frame();
        *log += "done by " + Name() + ", " + (IsDead() ? "dead" : "alive");
    }
};

// The routine and the action run on; what they touch must still be there, and go when they are through.
TEST(Ref, ADeadObjectStaysInMemoryWhileSomethingMayCallIntoIt) {
    TestEngine engine;
    std::string log;
    auto& host = SceneObject::Create("host").Add<Counting>();
    auto& errand = SceneObject::Create("boy").Add<Errand>();
    // The host runs the routine, so the death of the errand does not end it; the routine then
    // reads the name of a dead component.
    host.Start(errand.Run(&log));
    // The action captures the errand by reference, and must itself keep that memory until it is
    // dropped.
    Action<> answer = Action(&errand, [&log, &errand] { log += "; answer to " + errand.Name(); });
    errand.GetObject().Destroy();
    engine.Step(3);
    answer();
    EXPECT_EQ(log, "done by boy, dead; answer to boy");
    // Counted while the action is the last hold. Once it is dropped, the next step must free two
    // tracked objects.
    const int withAction = Tracked::Count();
    answer = nullptr;
    engine.Step();
    EXPECT_EQ(Tracked::Count(), withAction - 2);
}

// The pocket points back at the holder without owning the coin, so no cycle keeps it in memory.
struct Coin : Counted {
    Shared<Coin>* pocket = nullptr;
    int value = 5;
    int Spend() {
        *pocket = nullptr;  // the last hold on this one
        // Reads a member after the last hold is gone, which works only if the call through the
        // holder keeps the coin until it returns.
        return value;
    }
};

TEST(Shared, MayBeDroppedInsideItsOwnCall) {
    TestEngine engine;
    Shared<Coin> pocket = MakeShared<Coin>();
    const Ref<Coin> ref = pocket;
    pocket->pocket = &pocket;
    EXPECT_EQ(pocket->Spend(), 5);
    EXPECT_FALSE(ref);
}

}  // namespace
}  // namespace Engine
