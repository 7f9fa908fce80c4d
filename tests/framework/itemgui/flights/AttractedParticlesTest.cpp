/*
 * Checks how AttractedParticles turns an amount of bread into flying pieces and how it reports
 * their arrival. AddFlight builds a fresh effect with known curves, and the tests start it with
 * Play or Set and step the game until the pieces land. The number of pieces in the air is shared
 * between effects, so one flight thins out the next.
 */
#include "itemgui/flights/AttractedParticles.h"

#include "engine/particles/Particles.h"
#include "gui/indicators/ResourceIndicator.h"
#include "itemgui/TestItemGui.h"

namespace Tolvar::SDK {
namespace {

class AttractedParticlesTest : public testing::Test, public TestItemGui {
protected:
    AttractedParticles& AddFlight() {
        SceneObject& object = SceneObject::Create("flight");
        // The object stays inactive until both components have their settings, so that enabling it
        // sees the final values.
        object.SetActive(false);
        Fill(object.Add<Particles>(), R"({"playOnEnable": false, "inWorld": true, "life": [1, 1]})");
        auto& flight = object.Add<AttractedParticles>();
        Fill(flight, R"({"attractionPowerCurve": [[0.1, 0], [1.1, 1]], "amountToParticleCount": [[0, 10], [1, 40]]})");
        object.SetActive(true);
        return flight;
    }
    SceneObject& start = SceneObject::Create("start");
    SceneObject& end = SceneObject::Create("end");
};

TEST_F(AttractedParticlesTest, ManyAreFewer) {
    AttractedParticles& flight = AddFlight();
    const auto pieces = [&](double amount) { return flight.Play(Record("bread"), amount, &start, &end, {}); };
    // Half a loaf launches nothing, while a loss of 10 still launches 10. An amount of 1000 gives
    // 25, midway on the curve from 10 to 40, and 5000 reaches its end.
    EXPECT_EQ(pieces(0.5), 0);
    EXPECT_EQ(pieces(-10), 10);
    EXPECT_EQ(pieces(1000), 25);
    EXPECT_EQ(pieces(5000), 40);
    // As 40 are in the air, others are thinned out: 15 of 55.
    EXPECT_EQ(AddFlight().Play(Record("bread"), 5000, &start, &end, {}), 11);
    // Switching off the first flight takes its 40 pieces out of the shared total, which leaves the
    // 11 of the second.
    flight.GetObject().SetActive(false);
    EXPECT_EQ(AttractedParticles::TotalParticles(), 11);
}

TEST_F(AttractedParticlesTest, EachPieceArrivesAndCounts) {
    Part<Image>("#icon");
    auto& counter = Add<ResourceIndicator>(R"({"icon": "#icon"})");
    counter.GetObject().SetActive(true);
    end.SetPosition({50, 20, 0});
    Own("bread", 4);
    AttractedParticles& flight = AddFlight();
    std::string hits;
    AttractedParticles::OnAnimationHit.Add(&flight,
                                           [&](AttractedParticles&, bool isLast) { hits += isLast ? "!" : "."; });
    flight.Play(Record("bread"), 4, DisplayType::Normal, &start, &end, &counter);
    Step(60);
    const auto pieces = flight.GetObject().Find<Particles>()->Live();
    ASSERT_EQ(pieces.size(), 4u);
    EXPECT_LT((pieces[0].position - end.Position()).Length(), 1);
    // After 60 steps the first piece is within one unit of the target, but no hit has been
    // reported yet.
    EXPECT_EQ(hits, "");
    Step(10);
    EXPECT_EQ(hits, "...!");
    EXPECT_EQ(counter.VisualValue(), 4);
}

TEST_F(AttractedParticlesTest, ReportsTheLastHitOnceEvenIfNothingFlies) {
    struct Case {
        double amount;
        const char* hits;
    };
    for (const Case& c : {Case{3, "..!"}, Case{0.5, "!"}}) {
        SCOPED_TRACE(c.amount);
        std::string hits;
        const auto note = [&](char mark) { return Action<>(&start, [&hits, mark] { hits += mark; }); };
        AttractedParticles& flight = AddFlight();
        // An amount of 3 gives two ordinary hits and one last hit, so the last piece doesn't raise
        // both callbacks. An amount of 0.5 launches nothing, yet the last hit must come, or a
        // caller waiting for it would wait forever.
        flight.Set(Record("bread")->ID(), c.amount,
                   {.targetPosition = {5, 2, 0}, .onParticleHit = note('.'), .onLastParticleHit = note('!')});
        Step(80);
        EXPECT_EQ(hits, c.hits);
    }
}

}  // namespace
}  // namespace Tolvar::SDK
