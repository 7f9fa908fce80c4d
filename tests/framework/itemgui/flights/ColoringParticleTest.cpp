/*
 * Tints two particle systems through one ColoringParticle and checks the scale its object gets at
 * three view sizes. The colour is set before Emit, so the new particles start out with it.
 */
#include "itemgui/flights/ColoringParticle.h"

#include "engine/particles/Particles.h"
#include "itemgui/TestItemGui.h"

namespace Tolvar::SDK {
namespace {

TEST(ColoringParticle, TintsEverySystemNearlyOpaqueAndGrowsWithTheViewUpToFullSize) {
    TestItemGui game;
    const std::vector systems{&game.Part<Particles>("#sparks"), &game.Part<Particles>("#smoke")};
    auto& coloring = game.Add<ColoringParticle>(R"({"particles": ["#sparks", "#smoke"]})");
    for (const auto& [viewSize, scale] : {std::pair{1.25f, 0.4f}, {5.0f, 1.0f}, {40.0f, 1.0f}}) {
        Camera::Main()->SetSize(viewSize);
        // The requested alpha is only 0.1, yet the particles below must have at least 0.75, so a
        // faint colour still shows.
        coloring.SetColor({0, 1, 0, 0.1f});
        EXPECT_NEAR(coloring.GetObject().LocalScale().y, scale, 1e-5) << viewSize;
    }
    for (Particles* system : systems) {
        system->Emit(20);
        ASSERT_EQ(system->LiveCount(), 20);
        for (const Particles::Particle& particle : system->Live()) {
            EXPECT_EQ(ToColor8(particle.color.WithAlpha(1)), (Color8{0, 255, 0, 255}));
            EXPECT_GE(particle.color.a, 0.75f);
        }
    }
}

}  // namespace
}  // namespace Tolvar::SDK
