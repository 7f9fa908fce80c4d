#pragma once

#include "engine/assets/Asset.h"

namespace Engine {

/// Turns many voices up and down together.
class SoundGroup final : public Asset {
public:
    static void Describe(TypeBuilder<SoundGroup>& type);

    float volume = 1;
};

}  // namespace Engine
