/*
 * Plays clips of one constant level through voices and reads the result from a device that records
 * in memory, so timing shows as lengths of equal samples and loudness as plain numbers. Time moves
 * only when a test updates the device, which makes the expected clocks exact. Voices play on the
 * device made last, so a test that makes its own device must step that one. The tests cover
 * scheduling, pauses, loops, fades, position, too many voices at once, and the end of a clip or
 * device.
 */
#include "engine/sound/Voice.h"

#include <deque>

#include "engine/frame/Application.h"
#include "engine/sound/SoundDevice.h"
#include "engine/TestEngine.h"

namespace Engine {
namespace {

using testing::_;
using testing::ElementsAre;

constexpr double Frame = 1 / 60.0;

// Rounds to the nearest sample, as a product such as 0.35 times the rate may land just below a
// whole number.
int Samples(double seconds) { return static_cast<int>(std::lround(seconds * SoundClip::UsualRate)); }

// All samples alike: a missing, doubled or quieter one shows.
Owned<SoundClip> Steady(double seconds) {
    // 8192 is a quarter of the 16-bit range, which leaves room for the tests that play at three
    // times the volume or several sounds at once.
    return MakeOwned<SoundClip>(std::vector<int16_t>(static_cast<size_t>(Samples(seconds)), 8192), 1);
}

// A recording device that has a listener from the start; without one everything is silent.
struct HearingDevice : SoundDevice {
    HearingDevice() : SoundDevice(Kind::Memory) { listener.emplace(); }

    void Step(double seconds) {
        // Stops within half a frame of the end, so that rounding in the summed clock neither adds
        // nor drops a frame: 0.1 seconds are always 6 updates.
        for (const double end = Clock() + seconds; Clock() < end - Frame / 2;) Update(Frame);
    }
    /// The last samples of both sides.
    Vec2 Now() const { return {recording[recording.size() - 2], recording[recording.size() - 1]}; }
    // Adds both sides, which works as a measure because the steady clips have no negative samples.
    // Something must have been recorded before.
    float Loudness() const { return Now().x + Now().y; }
    /// How many samples in a row were alike, again and again.
    std::vector<int> Runs() const {
        // Looks at the left side only, every second value. Left samples 0 0 5 5 5 give the runs 2
        // and 3.
        std::vector<int> runs;
        for (size_t i = 0; i < recording.size(); i += 2) {
            // The test for i == 0 must come first, as there is no earlier sample to compare with.
            if (i == 0 || recording[i] != recording[i - 2]) runs.push_back(0);
            ++runs.back();
        }
        return runs;
    }
};

class VoiceTest : public testing::Test {
protected:
    // Stands before the device, so it is made first and destroyed last.
    TestEngine engine;
    HearingDevice device;
};

// Two voices alternate for six turns, each told to start at the clock at which the other ends. A
// perfect handover gives just three runs: silence, one unbroken sound, silence.
TEST_F(VoiceTest, TakingTurnsLeavesNoGap) {
    struct Case {
        const char* name;
        double from;
        float pitch;
    };
    for (const Case& c : {Case{"whole clips", 0, 1}, Case{"from the middle", 0.1, 1}, Case{"an octave higher", 0, 2}}) {
        SCOPED_TRACE(c.name);
        HearingDevice ears;
        const auto clip = Steady(0.35);
        Voice voices[2];
        // Falls between two updates (7.4 frames), so the start has to be placed to the sample
        // within an update.
        double end = 0.1234;
        for (int i = 0; i < 6; i++) {
            // Each voice is used again only after its own last turn is over; meanwhile the other
            // one is sounding.
            Voice& next = voices[i % 2];
            while (next.IsPlaying()) ears.Update(Frame);
            next.SetClip(clip.Get());
            next.pitch = c.pitch;
            next.SetTime(c.from);
            next.PlayAt(end);
            // Takes the starting point and the pitch into account: a turn lasts 0.35 seconds, 0.25
            // from the middle, or 0.175 an octave higher.
            end = next.ClockAt(clip->Length());
        }
        // Long enough to play out the turns still scheduled and to record the silence after them.
        ears.Step(2.5);
        EXPECT_THAT(ears.Runs(), ElementsAre(Samples(0.1234), Samples(6 * (0.35 - c.from) / c.pitch), _));
    }
}

TEST_F(VoiceTest, StandsStillWhileTheGameIsInTheBackgroundAndFadesInAgain) {
    const auto clip = Steady(9);
    Voice voice;
    voice.SetClip(clip.Get());
    voice.Play();
    device.Step(1);
    const float loudness = device.Loudness();
    const size_t heard = device.recording.size();
    const double time = voice.Time();

    Application::TellPause(true);
    // Five seconds of updates, in which nothing may be recorded and the voice may not move on.
    for (int i = 0; i < 300; ++i) device.Update(Frame);
    EXPECT_EQ(device.recording.size(), heard);
    EXPECT_EQ(voice.Time(), time);

    Application::TellPause(false);
    // The fade is slower than 0.2 seconds: the sound is back but still below 60 percent, and full
    // a second later.
    device.Step(0.2);
    EXPECT_GT(device.Loudness(), 0);
    EXPECT_LT(device.Loudness(), loudness * 0.6f);
    device.Step(1);
    EXPECT_NEAR(device.Loudness(), loudness, 1e-4f);
    EXPECT_NEAR(voice.Time(), time + 1.2, 0.05);
}

// Runs on a recording device and on one of Kind::None, since voices must keep the same time on
// both.
TEST_F(VoiceTest, PlaysThroughItsWaitButNotThroughAPause) {
    for (const SoundDevice::Kind kind : {SoundDevice::Kind::Memory, SoundDevice::Kind::None}) {
        SoundDevice other(kind);
        const auto step = [&](double seconds) {
            for (int i = 0; i < 10; i++) other.Update(seconds / 10);
        };
        const auto clip = Steady(1);
        Voice voice;
        voice.Play();
        EXPECT_FALSE(voice.IsPlaying()) << "without a clip";

        voice.SetClip(clip.Get());
        // The wait counts as playing and stops during a pause: 0.3 of the 0.5 seconds pass before
        // it and 0.1 after it. The next 0.5 seconds spend the last 0.1 waiting and play 0.4.
        voice.Play(0.5);
        step(0.3);
        EXPECT_TRUE(voice.IsPlaying());
        voice.Pause();
        step(5);
        EXPECT_FALSE(voice.IsPlaying());
        voice.Resume();
        step(0.1);
        EXPECT_TRUE(voice.IsPlaying());
        EXPECT_EQ(voice.Time(), 0) << "0.1 seconds still to wait";
        step(0.5);
        EXPECT_NEAR(voice.Time(), 0.4, 1e-6);

        voice.Pause();
        step(5);
        EXPECT_NEAR(voice.Time(), 0.4, 1e-6);
        voice.Resume();
        // From 0.4 to 0.9 of a one second clip; the next 0.1 reaches its end, which also sets the
        // time back to 0.
        step(0.5);
        EXPECT_TRUE(voice.IsPlaying());
        step(0.1);
        EXPECT_FALSE(voice.IsPlaying());
        EXPECT_EQ(voice.Time(), 0);

        // A start so far off that it won't come by itself; MoveStart brings it to one second from
        // now, so 1.5 seconds later 0.5 have been played.
        voice.PlayAt(other.Clock() + 9e9);
        step(5);
        voice.MoveStart(other.Clock() + 1);
        step(1.5);
        EXPECT_NEAR(voice.Time(), 0.5, 1e-6);
    }
}

TEST_F(VoiceTest, ALoopEndsWithTheLapInWhichItIsTurnedOff) {
    const auto clip = Steady(0.3);
    Voice voice;
    voice.SetClip(clip.Get());
    voice.loop = true;
    voice.Play(0.1);
    // After the wait of 0.1 the clip has run for 1.0 second: three laps of 0.3 and a third of the
    // fourth. That lap is still finished, which makes 1.2 seconds of sound.
    device.Step(1.1);
    voice.loop = false;
    device.Step(1);
    EXPECT_FALSE(voice.IsPlaying());
    EXPECT_THAT(device.Runs(), ElementsAre(Samples(0.1), Samples(1.2), _));
}

TEST_F(VoiceTest, EndsSoftlyWhenItIsStopped) {
    const auto clip = Steady(1);
    {
        // The voice is destroyed at the end of this block while it plays, which has to fade like a
        // stop.
        Voice voice;
        voice.SetClip(clip.Get());
        voice.Play();
        device.Step(0.1);
    }
    EXPECT_GT(device.Now().x, 0.1f);
    const size_t stop = device.recording.size();
    device.Step(0.1);
    EXPECT_EQ(device.Now().x, 0);
    // Compares each sample with the one before it on the same side. At 0.001 a step, falling from
    // above 0.1 takes at least 100 samples, so no click is heard.
    for (size_t i = stop; i < device.recording.size(); i++)
        ASSERT_NEAR(device.recording[i], device.recording[i - 2], 0.001f);
}

// Each case is measured against a plain voice on the same device. Loudness is the ratio of the
// two, and side is (right - left) / (right + left).
TEST_F(VoiceTest, IsHeardByItsSettings) {
    struct Case {
        const char* name;
        VoiceSettings settings;
        float loudness;  // beside the plain sound
        float side;      // -1, 0 or 1
    };
    const auto quietGroup = MakeOwned<SoundGroup>();
    quietGroup->volume = 0.5f;
    // Both places are 20 units from the origin, the distance behind the expected numbers below.
    const Vec3 ahead{0, 0, 20}, left{-20, 0, 0};
    // Usually loudness is minDistance / distance: 10 / 20 = 0.5. From maxDistance on it stays the
    // same: 2 / 4 = 0.5. The linear 0.5 is a straight fall from 1 at distance 1 to 0 at 39: 19 /
    // 38. Half a spatialShare mixes both: 0.5 * 1 + 0.5 * 0.5 = 0.75. Wholly on one side, that
    // side rises from 0.5 to 0.84 of the usual sum.
    for (const Case& c : {
             Case{"plain", {}, 1, 0},
             Case{"louder than 1", {.volume = 3}, 3, 0},
             Case{"in a group", {.group = quietGroup.Get()}, 0.5f, 0},
             Case{"to the right", {.pan = 1}, 0.84f, 1},
             Case{"its place doesn't count", {.position = left}, 1, 0},
             Case{"near enough", {.spatialShare = 1, .position = ahead, .minDistance = 20}, 1, 0},
             Case{"half as loud twice as far", {.spatialShare = 1, .position = ahead, .minDistance = 10}, 0.5f, 0},
             Case{"no quieter from the maximum on",
                  {.spatialShare = 1, .position = ahead, .minDistance = 2, .maxDistance = 4},
                  0.5f,
                  0},
             Case{"linear",
                  {.spatialShare = 1, .position = ahead, .maxDistance = 39, .rollOff = RollOff::Linear},
                  0.5f,
                  0},
             Case{"half by its place", {.spatialShare = 0.5f, .position = ahead, .minDistance = 10}, 0.75f, 0},
             Case{"on the left", {.spatialShare = 1, .position = left, .minDistance = 20}, 0.84f, -1},
         }) {
        SCOPED_TRACE(c.name);
        const auto clip = Steady(1);
        Voice plain, voice;
        plain.SetClip(clip.Get());
        plain.Play();
        device.Step(0.1);
        const float usual = device.Loudness();
        plain.Stop();
        // Lets the plain voice fade out, so that the next one is measured alone.
        device.Step(0.1);

        // Assigns only the settings part of the voice; its clip and its playing state stay
        // untouched.
        static_cast<VoiceSettings&>(voice) = c.settings;
        voice.SetClip(clip.Get());
        voice.Play();
        device.Step(0.1);
        EXPECT_NEAR(device.Loudness() / usual, c.loudness, 0.01f);
        EXPECT_NEAR((device.Now().y - device.Now().x) / device.Loudness(), c.side, 0.01f);

        device.listener->rotation = Quaternion::AxisAngle(Up, 180);
        device.Step(0.1);
        // Turning round mirrors what comes from the place, not the pan. On the left: 0 - (-1 - 0)
        // = 1, now right. Panned right: 1 - (1 - 1) = 1, still right.
        EXPECT_NEAR((device.Now().y - device.Now().x) / device.Loudness(), c.settings.pan - (c.side - c.settings.pan),
                    0.01f)
            << "turned round";
        device.listener.reset();
        device.Step(0.1);
        EXPECT_EQ(device.Loudness(), 0);
        // Without a listener the voice is silent but goes on: three steps of 0.1 seconds since
        // Play.
        EXPECT_NEAR(voice.Time(), 0.3, 1e-6);
        device.listener.emplace();
    }
}

TEST_F(VoiceTest, TheLoudestAreHeardWhenThereAreTooMany) {
    const auto clip = Steady(2);
    std::deque<Voice> quiet(500);
    for (Voice& voice : quiet) {
        voice.SetClip(clip.Get());
        // All 500 together reach at most 0.05 of one voice at full volume, so the loud one stands
        // out clearly.
        voice.volume = 0.0001f;
        voice.Play();
    }
    device.Step(0.5);
    const float background = device.Loudness();
    Voice loud;
    loud.SetClip(clip.Get());
    loud.Play();
    // A single update has to be enough for the loud voice to get its place.
    device.Update(Frame);
    EXPECT_GT(device.Loudness(), background + 0.1f);

    // Those that weren't heard come in where they would be by now.
    loud.Stop();
    for (size_t i = 0; i < 490; i++) quiet[i].Stop();
    device.Step(0.5);
    EXPECT_GT(device.Loudness(), 0);
    // The time runs on whether or not a voice was heard: 0.5 seconds, one frame, and 0.5 again.
    EXPECT_NEAR(quiet.back().Time(), 1 + Frame, 1e-6);
}

TEST_F(VoiceTest, EndsWithItsClipAndWithItsDevice) {
    Voice voice;
    auto clip = Steady(1);
    voice.SetClip(clip.Get());
    voice.Play();
    device.Step(0.1);
    // Destroys the clip under a playing voice, which must end instead of reading samples that are
    // gone.
    clip = {};
    device.Step(0.1);
    EXPECT_FALSE(voice.IsPlaying());
    EXPECT_EQ(device.Loudness(), 0);

    clip = Steady(1);
    voice.SetClip(clip.Get());
    {
        // Made later than the fixture's device, so the voice plays here and ends when this device
        // is destroyed.
        HearingDevice other;
        voice.Play();
        other.Step(0.1);
    }
    EXPECT_FALSE(voice.IsPlaying());
}

TEST_F(VoiceTest, PlaysOnceBesideItself) {
    const auto music = Steady(1), tap = Steady(0.1);
    Voice voice;
    voice.SetClip(music.Get());
    voice.Play();
    device.Step(0.1);
    const float alone = device.Loudness();
    // Two taps at half volume add up to one more voice at full volume, hence twice the loudness.
    // They last 0.1 seconds and leave the clip and time of the voice itself alone.
    voice.PlayOnce(tap.Get(), 0.5f);
    voice.PlayOnce(tap.Get(), 0.5f);
    device.Step(0.05);
    EXPECT_NEAR(device.Loudness(), 2 * alone, 0.001f);
    device.Step(0.1);
    EXPECT_NEAR(device.Loudness(), alone, 0.001f);
    EXPECT_NEAR(voice.Time(), 0.25, 1e-6);
}

}  // namespace
}  // namespace Engine
