/*
 * Covers the map side of an entity: what its data saves, how odd saved numbers are mended, whether
 * it can be tapped, who hears the tap and which places lie around it. Several tests walk through
 * tables of cases and compare the saved JSON as text, so the order of keys and the way numbers are
 * written are part of what they expect. Saving leaves out what equals the default, so an untouched
 * object saves nothing.
 */
#include "entities/map/ComponentMapObject.h"

#include "entities/map/TestMapObjects.h"

namespace Tolvar::SDK {
namespace {

// Serialize returns null when nothing differs from the default, which becomes an empty string here
// so that it fits in the tables.
std::string Saved(const ComponentMapObjectData& data) {
    const Shared<JsonObject> saved = data.Serialize();
    return saved ? Json::Write(saved) : "";
}

TEST(ComponentMapObject, SavesWhatDiffersFromItsDefault) {
    struct Case {
        const char* name;
        // A plain function pointer, so the lambdas in the table can't capture anything and get the
        // house as an argument.
        void (*change)(ComponentMapObjectData& house);
        const char* saved;
    };
    for (const Case& c : {
             // Each case starts at (1.5, 0, 1), turned by 90 degrees and flipped. The house has 2
             // by 1 cells; flipped it is 1 wide and 2 deep, so its centre lies at a half in x and
             // a whole number in z. Flipped back, it needs the reverse, which is why that case
             // also saves px 2 and pz 1.5. A change of rotation saves all three angles, even those
             // that are equal.
             Case{"nothing", [](ComponentMapObjectData&) {}, ""},
             Case{"the place",
                  [](ComponentMapObjectData& house) { house.Entity()->SetViewObjectPosition({4, 0, 0.5f}); },
                  R"({"px":4,"pz":0.5})"},
             Case{"no rotation any more",
                  [](ComponentMapObjectData& house) { house.Entity()->SetViewObjectRotation({}); },
                  R"({"rx":0,"ry":0,"rz":0})"},
             Case{"the flip, which moves it into whole cells",
                  [](ComponentMapObjectData& house) { house.SetFlipped(false); }, R"({"px":2,"pz":1.5,"f":false})"},
             Case{"the size", [](ComponentMapObjectData& house) { house.SetMapSize({3, 2, 4}); },
                  R"({"x":3,"y":2,"z":4})"},
             Case{"its usual size again",
                  [](ComponentMapObjectData& house) {
                      house.SetMapSize({3, 2, 4});
                      house.SetMapSize({2, 3, 1});
                  },
                  ""},
             Case{"where it was taken from, while it is carried",
                  [](ComponentMapObjectData& house) {
                      Map::OnConfirmUIRequested.Add(&house, [](bool) {});
                      house.Entity()->ViewObjectCreate();
                      Map::Instance()->StartDrag(*house.GetMapObject());
                      // A position reached while dragging must not be saved. What counts is the
                      // place the house was taken from, here the default one, so nothing is
                      // written.
                      house.Entity()->SetViewObjectPosition({5, 0, 5});
                  },
                  ""},
         }) {
        SCOPED_TRACE(c.name);
        TestMapObjects town;
        const auto defaults = MakeShared<EntitiesData>();
        TestItems::Fill(*defaults, R"({"entities": [{"id": 1, "entity": "entities#house", "position": [1.5, 0, 1],
            "rotation": [0, 90, 0], "isFlipped": true}]})");
        // The defaults have to be in place before Load, which puts the house on the map from them.
        SceneData::Set("en", defaults);
        town.Load({});
        // Looks the house up on each call, because the same check is made again after the reload.
        const auto find = [&] { return town.Registry().GetEntity("house")->GetData<ComponentMapObjectData>(); };
        c.change(*find());
        EXPECT_EQ(Saved(*find()), c.saved);
        town.Reload();
        // The second comparison shows that what was written is read back to the same state and
        // saves alike.
        EXPECT_EQ(Saved(*find()), c.saved);
    }
}

TEST(ComponentMapObject, BringsBackWhatThePlayerBuilt) {
    TestMapObjects town;
    town.Put("house", {4, 0, 2.5f}).Entity()->SetViewObjectRotation({0, 90, 0});
    town.Reload();
    const Ref<EntityBase> house = town.Registry().GetEntity("house");
    EXPECT_EQ(house->ViewObjectPosition(), Vec3(4, 0, 2.5f));
    EXPECT_NEAR(house->ViewObjectRotation().y, 90, 0.001);
}

TEST(ComponentMapObject, MendsSavedNumbers) {
    struct Case {
        const char *saved, *mended;
    };
    // The map reaches from -10 to 10, and a house of 2 by 1 cells must lie within it: 500 becomes
    // 9, as 9 + 1 = 10, and -1e30 becomes -9.5. 1e300 doesn't fit in a float, and then both
    // coordinates go to 0. Sizes that are far too large or negative are dropped in favour of the
    // usual one.
    for (const Case& c : {Case{R"({"px":500,"pz":0.5})", R"({"px":9,"pz":0.5})"},
                          Case{R"({"px":4,"pz":-1e30})", R"({"px":4,"pz":-9.5})"},
                          Case{R"({"px":1e300,"pz":0.5})", R"({"px":0,"pz":0})"},
                          Case{R"({"px":4,"pz":0.5,"x":1e9,"z":1e9})", R"({"px":4,"pz":0.5})"},
                          Case{R"({"px":4,"pz":0.5,"x":-2,"z":1})", R"({"px":4,"pz":0.5})"}}) {
        SCOPED_TRACE(c.saved);
        TestMapObjects town;
        ComponentMapObjectData& house = town.Put("house", {});
        house.Deserialize(JsonObject::FromJson(c.saved));
        EXPECT_EQ(Saved(house), c.mended);
        // Mending must leave a trace in the log in each case.
        EXPECT_NE(town.TakeLog(), "");
    }
}

TEST(ComponentMapObject, CanBeTappedAsTheHighestVoteSays) {
    struct Vote {
        int blocker;
        bool isClickable;
        uint8_t priority;
    };
    struct Case {
        const char* name;
        std::vector<Vote> votes;
        bool isClickable;
    };
    TestMapObjects town;
    SceneObject* const blockers[] = {&SceneObject::Create("a"), &SceneObject::Create("b")};
    // Without votes the house can be tapped, and even a vote of priority 0 overrides that. A
    // blocker has one vote at a time: in the last case the second one's new vote replaces its old
    // one, so the first one's "no" of priority 1 wins. Had the old vote stayed, the later of two
    // equals would have said yes.
    for (const Case& c : {Case{"nobody cares", {}, true}, Case{"one of priority 0", {{0, false, 0}}, false},
                          Case{"the higher one", {{0, false, 1}, {1, true, 0}}, false},
                          Case{"the last of equal ones", {{0, false, 1}, {1, true, 1}}, true},
                          Case{"a changed mind", {{0, false, 1}, {1, true, 1}, {1, false, 0}}, false}}) {
        SCOPED_TRACE(c.name);
        ComponentMapObjectData& house = town.Put("house", {});
        for (const Vote& vote : c.votes) house.IsClickableSet(blockers[vote.blocker], vote.isClickable, vote.priority);
        EXPECT_EQ(house.IsClickable(), c.isClickable);
        EXPECT_EQ(house.GetMapObject()->IsClickable(), c.isClickable);
        // Resets both blockers, including those that never voted in this case.
        for (const SceneObject* blocker : blockers) house.IsClickableReset(blocker);
        EXPECT_TRUE(house.IsClickable());
        // Clears the spot for the next case, which puts its house at the same place.
        house.Entity()->Destroy();
    }
}

TEST(ComponentMapObject, AsksAllWhetherTheyTakeATapOver) {
    TestMapObjects town;
    ComponentMapObjectData& house = town.Put("house", {});
    std::string heard;
    bool isTaken = true;
    // Returning true takes the tap over, so OnSelectSecond stays silent. The global handler is
    // asked all the same, as the first expected string shows.
    house.OnSelectFirst.Add(&house, [&](bool) {
        heard += "site ";
        return isTaken;
    });
    ComponentMapObjectData::OnSelectFirstGlobal.Add(&house, [&](ComponentMapObjectData&, bool) {
        heard += "lesson ";
        return false;
    });
    house.OnSelectSecond.Add(&house, [&](bool isCurrent) { heard += isCurrent ? "window" : "stranger"; });
    house.GetMapObject()->OnTap();
    EXPECT_EQ(std::exchange(heard, ""), "site lesson ");
    isTaken = false;
    house.GetMapObject()->OnTap();
    EXPECT_EQ(std::exchange(heard, ""), "site lesson window");

    // A stone that a tap clears away has no window.
    ComponentMapObjectData::OnSelectSecondGlobal.Add(&town.Get(),
                                                     [&](const ComponentMapObjectData&) { heard += "global"; });
    // Runs after the handler that adds "window" and destroys the house in the middle of the event.
    // The global event must then not be raised for a house that is gone, so "global" is missing
    // from the text.
    house.OnSelectSecond.Add(&house, [&] { house.Entity()->Destroy(); });
    house.GetMapObject()->OnTap();
    EXPECT_EQ(heard, "site lesson window");
}

TEST(ComponentMapObject, KnowsThePlacesAroundIt) {
    TestMapObjects town;
    ComponentMapObjectData& house = town.Put("house", {1, 0, 0.5f});
    const Vec3 middle = house.Entity()->Position();
    // The places are random, so the bounds are checked on many of them.
    for (int i = 0; i < 50; ++i) {
        const Vec3 border = house.RandomBorderPosition(false, 0.5f) - middle,
                   inside = house.RandomInsidePosition() - middle;
        // Half the size is 1 by 0.5, and the distance of 0.5 widens that to 1.5 by 1. A point on
        // this border has a scaled maximum of exactly 1, while one inside stays within the
        // unwidened half size.
        EXPECT_FLOAT_EQ(std::max(std::abs(border.x) / 1.5f, std::abs(border.z)), 1);
        EXPECT_LE(std::max(std::abs(inside.x), std::abs(inside.z) * 2), 1);
    }
    EXPECT_EQ(house.GetAvailiableNodesAround().size(), 14u) << "two by one cells have ten around them, corners twice";
    town.Put("house", {3, 0, 0.5f});
    // The neighbour covers x from 2 to 4 and so takes one cell at the side of the house. That cell
    // isn't a corner and was counted once: 14 - 1 = 13.
    EXPECT_EQ(house.GetAvailiableNodesAround().size(), 13u);
    // Flipping swaps width and depth, so 2 by 4 becomes 4 by 2, and the result is the far upper
    // corner: 1 + 4, 0 + 3 and 1 + 2.
    EXPECT_EQ(ComponentMapObjectData::EntrancePosition({1, 0, 1}, {2, 3, 4}, true), Vec3(5, 3, 3));
}

}  // namespace
}  // namespace Tolvar::SDK
