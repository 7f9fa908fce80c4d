#pragma once

#include "engine/assets/Asset.h"

namespace Engine {

/// A shared volume control for several voices.
class SoundGroup final : public Asset {
public:
    static void Describe(TypeBuilder<SoundGroup>& type);

    float volume = 1;
};

}  // namespace Engine
