/*
 * Drives particle effects with frames of chosen length and checks how many particles live, where
 * they are and how fast they move. Effects are either stopped at once and fed by Emit, or left to
 * play at their own rate, some with settings read from JSON. Frames of zero, tiny or enormous
 * length show that the results hang on the time passed and not on the number of frames.
 */
#include "engine/particles/Particles.h"

#include "engine/TestEngine.h"
#include "engine/types/Fields.h"
#include "engine/values/Json.h"

namespace Engine {
namespace {

/// Nothing comes by itself.
Particles& PlaceQuiet(SceneObject* parent = nullptr) {
    Particles& particles = SceneObject::Create("particles", parent).Add<Particles>();
    // Stopped before the first step, so that later counts include only what a test emits itself.
    particles.Stop();
    return particles;
}

TEST(Particles, CountAtOnceAndAreGoneWhenTheirLifeIsOver) {
    TestEngine engine;
    Particles& particles = PlaceQuiet();
    int ended = 0;
    particles.OnEnded.Add(&particles, [&] { ++ended; });
    engine.Step();
    // The first step may already have reported an end for the empty effect, so counting starts
    // anew.
    ended = 0;

    particles.Emit(5);
    EXPECT_EQ(particles.LiveCount(), 5);
    float life = 0;
    // Gives the five particles lives of 1 to 5 seconds, so that one goes with each step of a
    // second below.
    for (Particles::Particle& particle : particles.Live()) particle.remaining = particle.life = ++life;
    // New particles do not age in their first frame. Otherwise these 600 seconds would remove them
    // before they were ever seen.
    engine.Step(1, 600);
    EXPECT_EQ(particles.LiveCount(), 5) << "what comes in a long frame is seen once";
    for (const int left : {5, 4, 3, 2, 1, 0}) {
        EXPECT_EQ(particles.LiveCount(), left);
        EXPECT_EQ(particles.IsAlive(), left > 0);
        EXPECT_EQ(ended, left == 0);
        engine.Step(1, 1);
    }
    particles.Emit(0);
    EXPECT_FALSE(particles.IsAlive());
    engine.Step();
    EXPECT_EQ(ended, 2) << "an effect without particles ends too";
}

TEST(Particles, NewOnesDontAgeInPlaceOfThoseBeforeThem) {
    TestEngine engine;
    Particles& particles = PlaceQuiet();
    // The count must be exactly 1: the new particle is spared the long frame, while one left from
    // an earlier call has to age and go.
    const auto isSeen = [&] {
        particles.Emit(1);
        engine.Step(1, 600);
        return particles.LiveCount() == 1;
    };
    EXPECT_TRUE(isSeen());
    particles.Clear();
    EXPECT_TRUE(isSeen()) << "after clearing";
    particles.SetEnabled(false);
    particles.SetEnabled(true);
    // Stopped again in case enabling sets the effect playing, which would add particles to the
    // count.
    particles.Stop();
    EXPECT_TRUE(isSeen()) << "after a time off";
}

TEST(Particles, MovedOnesStayWhereTheyWerePut) {
    TestEngine engine;
    Particles& particles = PlaceQuiet();
    particles.Emit(1, {1, 2, 3});
    particles.Emit(1);
    // Changes made through Live go to the particles themselves, and moving one must not disturb
    // the other.
    particles.Live()[1].position = {4, 5, 6};
    engine.Step(3);
    EXPECT_EQ(particles.Live()[0].position, (Vec3{1, 2, 3}));
    EXPECT_EQ(particles.Live()[1].position, (Vec3{4, 5, 6}));
}

TEST(Particles, ComeAtTheirRateWhateverTheFrames) {
    for (const int frames : {1, 3, 60, 1000}) {
        SCOPED_TRACE(frames);
        TestEngine engine;
        Particles& particles = SceneObject::Create("particles").Add<Particles>();
        particles.SetRate(20);
        engine.Step(1, 0);
        engine.Step(frames, 0.52 / frames);
        // At 20 a second, 0.52 seconds bring 10.4 particles, so 10 whole ones. The first came at
        // 0.05 and is 0.47 old, which leaves 0.53 of its life of one second, even if all came in a
        // single frame.
        EXPECT_EQ(particles.LiveCount(), 10);
        EXPECT_NEAR(particles.Live()[0].remaining, 0.53f, 1e-3f);
        engine.Step(frames, 10.0 / frames);
        // The effect does not loop, so after 10 more seconds it has finished and its last
        // particles are gone.
        EXPECT_EQ(particles.LiveCount(), 0);
        EXPECT_FALSE(particles.IsAlive());
    }
}

TEST(Particles, GoOnRoundAfterRound) {
    for (const int frames : {10, 100, 1000}) {
        SCOPED_TRACE(frames);
        TestEngine engine;
        Particles& particles = SceneObject::Create("particles").Add<Particles>();
        FieldContext context;
        ReadFields(particles, *Json::Read(R"({ "loop": true, "duration": 0.5, "rate": 20, "burst": 2 })").Map(),
                   context);
        engine.Step(1, 0);
        EXPECT_EQ(particles.LiveCount(), 2);
        engine.Step(frames, 10.25 / frames);
        // Rounds last 0.5 seconds, so at 10.25 the last second holds the bursts of 9.5 and 10: 20
        // from the rate and two bursts of 2 make 24.
        EXPECT_NEAR(particles.LiveCount(), 20 + 2 * 2, 1) << "what came within the last second, its life";
        // An hour in one frame must leave about as many particles as steady play does, not an
        // hour's worth.
        engine.Step(1, 3600);
        EXPECT_NEAR(particles.LiveCount(), 20 + 2 * 2, 3) << "after a pause";
    }
}

TEST(Particles, BurstIntoABallAndSlowDown) {
    TestEngine engine;
    Particles& particles = PlaceQuiet();
    FieldContext context;
    ReadFields(particles, *Json::Read(R"({ "outward": [2, 3], "drag": 0.75, "life": [9, 9] })").Map(), context);
    particles.Emit(200);
    Vec3 sum;
    for (const Particles::Particle& particle : particles.Live()) {
        // The speeds lie between 2 and 3; the slightly wider limits allow for float errors.
        EXPECT_THAT(particle.velocity.Length(), testing::AllOf(testing::Gt(1.999f), testing::Lt(3.001f)));
        sum += particle.velocity;
    }
    EXPECT_LT((sum / 200).Length(), 0.5f) << "no side is preferred";
    const float speed = particles.Live()[0].velocity.Length();
    // A frame of no length uses up the first frame, in which new particles do not age, so the next
    // ten count in full.
    engine.Step(1, 0);
    engine.Step(10, 0.1);
    // A drag of 0.75 leaves a quarter of the speed after one second, here made of ten steps.
    EXPECT_NEAR(particles.Live()[0].velocity.Length(), speed / 4, 0.01f);
}

TEST(Particles, PlayAndStopReachAllBelow) {
    TestEngine engine;
    Particles& top = PlaceQuiet();
    Particles& below = PlaceQuiet(&top.GetObject());
    below.GetObject().SetActive(false);
    engine.Step();
    top.Play();
    // Playing reaches the inactive child and is remembered, but it makes no particles until it is
    // activated.
    EXPECT_TRUE(below.IsPlaying()) << "an inactive one waits";
    engine.Step(2, 0.5);
    EXPECT_EQ(top.LiveCount(), 5);
    EXPECT_EQ(below.LiveCount(), 0);
    below.GetObject().SetActive(true);
    engine.Step(2, 0.5);
    EXPECT_EQ(below.LiveCount(), 5);
    top.Stop();
    engine.Step(1, 0.25);
    // Stopping ends only the supply; particles already there live out their time.
    EXPECT_TRUE(below.IsAlive() && !below.IsPlaying());
    // Switching off the top takes the whole tree with it, so the child's particles no longer count
    // as alive.
    top.GetObject().SetActive(false);
    EXPECT_FALSE(top.IsAnyAlive());
}

}  // namespace
}  // namespace Engine
