#pragma once

#include "engine/assets/TestContent.h"
#include "engine/scene/SceneObject.h"
#include "engine/sound/SoundClip.h"
#include "engine/sound/SoundDevice.h"
#include "engine/sound/SoundListener.h"
#include "presentation/sound/AudioObject.h"
#include "presentation/sound/SoundDatabase.h"
#include "presentation/Types.h"

namespace Tolvar::SDK {

/// A fixture with an audio listener and sounds defined by the test. The clips "a", "b" and "c" are one second of
/// constant samples, so gaps and overlaps show in a recording.
class TestSounds {
public:
    explicit TestSounds(SoundDevice::Kind kind = SoundDevice::Kind::None) : device(kind) {
        RegisterPresentationTypes();
        content.Write("DataManager.json", R"({"type": "Tolvar.SDK.DataManager", "allAssets": ["sounds"]})");
        content.Write("voice.json", R"({"object": {"components": [{"type": "Tolvar.SDK.AudioObject"}]}})");
        for (const char* clip : {"a", "b", "c"}) {
            const std::vector<int16_t> samples(SoundClip::UsualRate, 8192);
            Assets::Add(clip, MakeOwned<SoundClip>(samples, 1)).SetName(clip);
        }
        listener = &SceneObject::Create("ear").Add<SoundListener>();
    }

    /// Writes the records of the effects and music folders. Each sound needs a unique "id".
    void Write(const std::string& effects, const std::string& music = "") const {
        content.Write("sounds.json", R"({"type": "Tolvar.SDK.SoundDatabase", "records": {
            "settings": {"AudioObjectPrefab": "voice"},
            "SFX/": {"settings": {"volume": 1})" +
                                         (effects.empty() ? "" : ", " + effects) + R"(},
            "Music/": {"settings": {"volume": 1})" +
                                         (music.empty() ? "" : ", " + music) + "}}}");
    }
    void Wait(double seconds) { content.engine.Step(static_cast<int>(std::lround(seconds * 64))); }

    SoundDevice device;
    TestContent content;
    Ref<SoundListener> listener;
};

/// Returns the name of the clip that `object` plays, or "-" if it is null.
inline std::string ClipOf(const Ref<AudioObject>& object) {
    return object ? object->primaryAudioSource().Clip()->Name() : "-";
}

}  // namespace Tolvar::SDK
