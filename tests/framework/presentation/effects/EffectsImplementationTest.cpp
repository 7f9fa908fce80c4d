/*
 * Plays effects through the Effects interface after EffectsImplementation::Init and checks how
 * long a pooled copy stays active and what is logged when something is missing. The copy comes
 * from a Pool in the scene, on an object named "particles", and is switched off when its time is
 * over.
 */
#include "presentation/effects/EffectsImplementation.h"

#include "core/runtime/Effects.h"
#include "engine/assets/TestContent.h"
#include "engine/particles/Particles.h"

namespace Tolvar::SDK {
namespace {

TEST(EffectsImplementation, KeepsAnEffectAsLongAsItLasts) {
    struct Case {
        const char* longestLife;
        int seconds;
    };
    // Emission of 1 second and the longest life of 5 make 6. With 1.5 the sum is only 2.5, yet the
    // copy is kept for 4 seconds.
    for (const Case& c : {Case{"1.5", 4}, Case{"5", 6}}) {
        SCOPED_TRACE(c.longestLife);
        TestContent content;
        EffectsImplementation::Init();
        // What is off counts too.
        content.Write("puff.json", fmt::format(R"({{ "object": {{ "name": "Puff", "children": [ {{
            "name": "smoke", "active": false,
            "components": [ {{ "type": "Particles", "duration": 1, "life": [1, {}] }} ] }} ] }} }})",
                                               c.longestLife));
        content.Write("scenes/town.json", R"({ "object": { "children": [ {
            "name": "particles", "components": [ { "type": "Pool", "supplies": [ { "object": "puff" } ] } ] } ] } })");
        Scenes::Load("town");

        Effects::Play({1, 2, 3});
        const Ref<SceneObject> puff = Scenes::FindObject("particles/Puff");
        EXPECT_EQ(puff->Position(), (Vec3{1, 2, 3}));
        // The smoke is inactive in its file, so a search of active objects alone could miss it.
        EXPECT_TRUE(puff->FindBelow<Particles>(Search::All)->IsPlaying());
        // Two steps to a second, each shorter by a millionth, end just before the limit; the
        // single step after that crosses it.
        content.engine.Step(c.seconds * 2, 0.5 - 1e-6);
        EXPECT_TRUE(puff->IsActive());
        content.engine.Step();
        EXPECT_FALSE(puff->IsActive());
    }
}

TEST(EffectsImplementation, LogsWhatIsMissing) {
    TestEngine engine;
    EffectsImplementation::Init();
    EXPECT_FALSE(Effects::PlayPuff({}));
    EXPECT_EQ(engine.TakeLog(), "") << "a puff is optional in a scene without the pool";
    // An effect asked for by name is not optional, so its name has to be in the log.
    Effects::Play({}, "Stars");
    EXPECT_THAT(engine.TakeLog(), testing::HasSubstr("Stars"));
}

}  // namespace
}  // namespace Tolvar::SDK
