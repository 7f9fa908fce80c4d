#pragma once

#include "core/data/Expression.h"
#include "engine/canvas/Label.h"
#include "engine/particles/Particles.h"
#include "engine/scene/Component.h"
#include "engine/sound/SoundClip.h"

namespace Game {

using namespace Engine;

/// Pays for taps, with a sound and a puff for each.
class PuffButton final : public Component {
public:
    static void Describe(TypeBuilder<PuffButton>& type);

    void Puff();

private:
    Ref<Label> counter;
    Ref<Particles> puff;
    Ref<SoundClip> sound;
    Tolvar::SDK::Expression shown = "TAPS";
    int taps = 0;
};

}  // namespace Game
