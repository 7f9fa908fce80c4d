/*
 * Raises the share of a Darkness step by step and counts how many of twenty lamps with a
 * NightLight have their sprite enabled. The lamps find the Darkness without being given it, and
 * they go off again once it is destroyed.
 */
#include "presentation/effects/NightLights.h"

#include "engine/drawing/SpriteView.h"
#include "engine/TestEngine.h"
#include "engine/types/Fields.h"

namespace Tolvar::SDK {
namespace {

TEST(NightLight, GoesOnInTheEveningAndOffWithTheNight) {
    TestEngine engine;
    std::vector<Ref<SpriteView>> lights;
    for (int i = 0; i < 20; ++i) {
        SceneObject& lamp = SceneObject::Create("lamp");
        lamp.SetPosition({static_cast<float>(i), 0, 2});
        lights.emplace_back(&lamp.Add<SpriteView>());
        lamp.Add<NightLight>();
    }
    const auto lit = [&] { return std::ranges::count_if(lights, &SpriteView::IsEnabled); };
    engine.Step();
    EXPECT_EQ(lit(), 0) << "it is day";

    Darkness& darkness = SceneObject::Create("evening").Add<Darkness>();
    FieldContext context;
    ptrdiff_t before = 0;
    for (const double share : {0.2, 0.5, 0.7, 1.0}) {
        ReadFields(darkness, {{"share", share}}, context);
        engine.Step();
        // The count may stay the same from one share to the next but must not fall, so no lamp
        // goes off while it gets darker.
        EXPECT_GE(lit(), before) << share;
        before = lit();
        // Halfway some lamps are on and some are not, which rules out a common threshold.
        if (share == 0.5) EXPECT_THAT(lit(), testing::AllOf(testing::Gt(0), testing::Lt(20))) << "one after another";
    }
    EXPECT_EQ(before, 20);
    EXPECT_EQ(lights[0]->GetColor().a, 1);

    // The share is still 1 here, so the lamps have to react to the loss of the object and not to a
    // falling value.
    darkness.GetObject().Destroy();
    engine.Step();
    EXPECT_EQ(lit(), 0) << "nothing is left of a night that was broken off";
}

}  // namespace
}  // namespace Tolvar::SDK
