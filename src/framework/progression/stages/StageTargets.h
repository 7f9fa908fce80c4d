#pragma once

#include <array>

#include "world/camera/GameCamera.h"

namespace Tolvar::SDK {

class EntityBase;

/// The entities and interface objects that stages point the player at. The camera's input permissions follow the lists.
class StageTargets {
public:
    enum class Kinds { None = 0, Entities = 1, UI = 2, Both = 3 };

    std::vector<Ref<EntityBase>> Entities;
    std::vector<Ref<SceneObject>> UI;

    /// Sets `owner`'s camera permission: `permissions` are lifted, and the targets of `kinds` may always be touched.
    void Allow(const GameCamera::Owner& owner, Restrictions permissions, Kinds kinds);
    /// Passes the current lists to the camera. Call it after changing them.
    void UpdateRestrictions();

private:
    void Fill(Kinds kinds);

    std::array<Shared<GameCamera::Allowed>, 4> allowed;  // indexed by Kinds; each is created on first use
};

}  // namespace Tolvar::SDK
