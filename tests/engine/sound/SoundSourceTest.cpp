/*
 * Sets up a sounding object from field data, as a scene would, and compares how loud the recording
 * is without a listener, with one near, with one further off, and after the object is turned off.
 */
#include "engine/sound/SoundSource.h"

#include "engine/sound/SoundDevice.h"
#include "engine/sound/SoundListener.h"
#include "engine/TestEngine.h"
#include "engine/types/Fields.h"

namespace Engine {
namespace {

// The largest distance from zero on either side of it; 0 for an empty recording.
float Loudest(const std::vector<float>& samples) {
    float loudest = 0;
    for (const float sample : samples) loudest = std::max(loudest, std::abs(sample));
    return loudest;
}

TEST(SoundSource, IsHeardFromItsPlaceWhileItIsOnAndSomebodyListens) {
    TestEngine engine;
    SoundDevice device(SoundDevice::Kind::Memory);
    // One second of a constant level, looped below, so loudness doesn't depend on the moment of
    // measuring.
    const Owned<SoundClip> clip(new SoundClip(std::vector<int16_t>(SoundClip::UsualRate, 8000), 1));
    SceneObject& bell = SceneObject::Create("bell");
    bell.SetActive(false);
    FieldContext context;
    ReadFields(bell.Add<SoundSource>(),
               {{"clip", Ref(clip.Get())},
                {"sound", MakeShared<ValueMap>(std::initializer_list<ValueMap::Member>{
                              {"spatialShare", 1}, {"maxDistance", 10}, {"rollOff", "Linear"}, {"loop", true}})}},
               context);
    // Steps twice and measures only the second stretch, when fades from the last change are over.
    const auto hear = [&] {
        device.recording.clear();
        engine.Step(8);
        device.recording.clear();  // what faded in or out
        engine.Step(4);
        return Loudest(device.recording);
    };
    bell.SetActive(true);
    EXPECT_EQ(hear(), 0);
    SceneObject& ear = SceneObject::Create("ear");
    ear.Add<SoundListener>();
    const float near = hear();
    EXPECT_GT(near, 0);
    // 8 is still inside the maxDistance of 10: quieter, but not silent.
    ear.SetPosition({8, 0, 0});
    const float far = hear();
    EXPECT_GT(far, 0);
    EXPECT_LT(far, near);
    bell.SetActive(false);
    EXPECT_EQ(hear(), 0);
}

}  // namespace
}  // namespace Engine
