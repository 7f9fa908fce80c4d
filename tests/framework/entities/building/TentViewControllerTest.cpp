/*
 * Checks how a tent is fitted over a building of a given size, and that an opened tent is taken
 * away after a while. The components are built by hand and get their fields from JSON, in which
 * "#name" references are looked up in a map of objects made by the test.
 */
#include "entities/building/TentViewController.h"

#include "core/TestCore.h"
#include "engine/types/Fields.h"
#include "engine/values/Json.h"
#include "entities/building/TentSpawner.h"
#include "entities/building/TentTapeViewController.h"

namespace Tolvar::SDK {
namespace {

// Resolves references for ReadFields without owning the objects. A reference that isn't in the map
// makes at() throw, so a misspelt name ends the test instead of leaving a field empty.
struct Parts final : FieldContext {
    explicit Parts(std::map<std::string, Object*> known) : objects(std::move(known)) {}
    Object* Find(std::string_view reference, const Type&) override { return objects.at(std::string(reference)); }
    std::map<std::string, Object*> objects;
};

void Fill(Tracked& object, const std::string& fields, Parts& parts) {
    ReadFields(object, *Json::Read(fields).Map(), parts);
}

TEST(TentViewController, FitsOverWholeCells) {
    const TestCore core;
    SceneObject& ground = SceneObject::Create("ground");
    SceneObject& frame = SceneObject::Create("frame", &ground);
    auto& tape = SceneObject::Create("tape", &ground).Add<TentTapeViewController>();
    auto& tent = SceneObject::Create("tent").Add<TentViewController>();
    Parts parts({{"#ground", &ground}, {"#frame", &frame}, {"#tape", &tape}});
    Fill(tape, R"({"fixScale": true})", parts);
    Fill(tent, R"({"scalable": "#ground", "proportional": ["#frame"], "tapes": ["#tape"], "defaultSize": [2, 1, 2]})",
         parts);
    // The size is rounded up to whole cells in x and z, while the height stays: 2.3 by 0.4 becomes
    // 3 by 1. The frame keeps an even scale that equals the mean of both, (3 + 1) / 2 = 2. The
    // tape's y scale is the default width over the new one, 2 / 3.
    struct Case {
        Vec3 size, whole;
        float width, tape;
    };
    // The last case has no size, so defaultSize steps in.
    for (const Case& c : {Case{{2.3f, 1.5f, 0.4f}, {3, 1.5f, 1}, 2, 2.0f / 3}, Case{{4, 1, 2}, {4, 1, 2}, 3, 0.5f},
                          Case{{}, {2, 1, 2}, 2, 1}}) {
        SCOPED_TRACE(c.size.x);
        tent.Init(c.size);
        EXPECT_EQ(tent.Size(), c.whole);
        EXPECT_NEAR(Distance(frame.Scale(), {c.width, c.width, c.width}), 0, 1e-5);
        EXPECT_FLOAT_EQ(tape.GetObject().LocalScale().y, c.tape);
    }
}

TEST(TentSpawner, TakesAnOpenedTentAway) {
    TestCore core;
    SceneObject& drawn = SceneObject::Create("tent");
    drawn.Add<TentViewController>();
    SceneObject& view = SceneObject::Create("view");
    auto& spawner = view.Add<TentSpawner>();
    Parts parts({{"#tent", &drawn}, {"#view", &view}});
    Fill(spawner, R"({"tentPrefab": "#tent", "tentContainer": "#view"})", parts);
    spawner.MakeTent();
    spawner.FinishTent();
    // Three frames of one second each aren't enough for the removal, three more are.
    core.Step(3, 1);
    EXPECT_TRUE(spawner.IsWork());
    core.Step(3, 1);
    EXPECT_FALSE(spawner.IsWork());
    EXPECT_TRUE(view.Children().empty());

    // The next one isn't meant by that.
    spawner.MakeTent();
    spawner.FinishTent();
    // Made while the removal of the tent before it is still pending. Six seconds would complete
    // that removal, which must not take this tent along.
    spawner.MakeTent();
    core.Step(6, 1);
    EXPECT_TRUE(spawner.IsWork());
}

}  // namespace
}  // namespace Tolvar::SDK
