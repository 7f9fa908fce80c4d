#pragma once

#include "engine/canvas/Label.h"
#include "engine/particles/Particles.h"
#include "engine/scene/Component.h"
#include "engine/sound/SoundClip.h"

namespace Game {

using namespace Engine;

/// Counts taps, with a sound and a puff for each.
class PuffButton final : public Component {
public:
    static void Describe(TypeBuilder<PuffButton>& type);

    void Puff();

private:
    Ref<Label> counter;
    Ref<Particles> puff;
    Ref<SoundClip> sound;
    int taps = 0;
};

}  // namespace Game
