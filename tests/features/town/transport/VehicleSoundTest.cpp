/*
 * Checks that a vehicle's sound is tied to one path. A depot is spawned with two routes and a van,
 * the van is started on each route in turn, and the horns playing right after each start are
 * looked up by their sound name.
 */
#include <gtest/gtest.h>

#include "engine/sound/SoundClip.h"
#include "engine/sound/SoundDevice.h"
#include "engine/sound/SoundListener.h"
#include "presentation/sound/AudioObject.h"
#include "town/TestTransport.h"
#include "units/vehicles/VehicleController.h"
#include "units/vehicles/VehiclePath.h"
#include "units/vehicles/VehicleViewController.h"

namespace Tolvar::SDK {

TEST(VehicleSound, PlaysOnlyForItsOwnRoute) {
    const SoundDevice device(SoundDevice::Kind::None);
    TestTransport town;
    Assets::Add("tone", MakeOwned<SoundClip>(std::vector<int16_t>(SoundClip::UsualRate, 8192), 1));
    town.Write("voice.json", R"({"object": {"components": [{"type": "AudioObject"}]}})");
    town.AddDatabase("sounds", R"({"type": "SoundDatabase", "records": {"settings": {"AudioObjectPrefab": "voice"},
        "SFX/": {"settings": {"volume": 1}, "horn": {"id": 0, "SubItems": [{"Clip": "tone"}]}}}})");
    SceneObject::Create("ear").Add<SoundListener>();
    // Both routes join the same two points in opposite directions, but VehicleSound refers only to
    // "#out".
    town.Write("depot.json", R"({"object": {"children": [{"key": "home"}, {"key": "far", "position": [0, 0, 4]},
        {"name": "in", "components": [{"type": "VehiclePath", "points": [{"target": "#far"}, {"target": "#home"}]}]},
        {"name": "out", "components": [
            {"type": "VehiclePath", "key": "out", "points": [{"target": "#home"}, {"target": "#far"}]},
            {"type": "VehicleSound", "path": "#out", "audioClip": "horn", "volume": 0.5}]},
        {"name": "van", "components": [{"type": "VehicleViewController"}]}]}})");
    const SceneObject& depot = Assets::Get<Template>("depot")->Spawn();
    town.Step();
    const auto start = [&](const char* route) {
        VehicleController::StartPath(*depot.Child("van")->Find<VehicleViewController>(),
                                     *depot.Child(route)->Find<VehiclePath>());
        return Sound::GetPlayingSoundObjects("horn");
    };
    // The silent route has to go first, as a horn left over from the other one could still be in
    // the list.
    EXPECT_TRUE(start("in").empty());
    const Sound::AudioObjects horns = start("out");
    ASSERT_EQ(horns.size(), 1u);
    // The group of the horn has volume 1, so the expected 0.5 is the volume set on the component.
    EXPECT_FLOAT_EQ(horns[0]->volume(), 0.5f);
}

}  // namespace Tolvar::SDK
