#pragma once

#include "core/Core.h"
#include "engine/graphs/GraphParameter.h"
#include "engine/graphs/GraphTask.h"

namespace Tolvar::SDK {

class AudioObject;

/// A graph action that plays a sound record at the agent's position. It succeeds even if there is no such record.
class SoundPlay final : public ActionTask {
public:
    static void Describe(TypeBuilder<SoundPlay>& type);

    std::string Info() const override;

private:
    void OnExecute() override;
    void OnUpdate() override;

    GraphParameter<int> soundId = 0;
    bool wait = false;  // The action runs until the sound has ended.

    Ref<AudioObject> audioPlaying;
};

}  // namespace Tolvar::SDK
