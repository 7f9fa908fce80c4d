#pragma once

#include "engine/scene/Component.h"
#include "player/profile/Player.h"

namespace Samples {

/// Sample: starts a new game, for scenes that need a loaded profile.
class NewProfile final : public Engine::Component {
public:
    static void Describe(Engine::TypeBuilder<NewProfile>& type) { type.Base<Engine::Component>(); }

    void OnStart() override { Tolvar::SDK::Player::Current()->LoadProfile({}); }
};

}  // namespace Samples
