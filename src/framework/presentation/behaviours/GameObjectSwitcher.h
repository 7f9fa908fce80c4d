#pragma once

#include "core/Core.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

/// Shows one child of its object and hides the others. A clip chooses it by a number with room between the steps, so
/// that a smooth curve switches only where it has its keys.
class GameObjectSwitcher final : public Component {
public:
    static void Describe(TypeBuilder<GameObjectSwitcher>& type);

    /// What a clip sets for a child: 150, 600, 1350 and so on; 0 for none (-1).
    static float ConvertToSerialization(int index);

    int ObjectIndex() const { return objectIndex; }
    void SetObjectIndex(int index);

    void OnEnable() override;
    void OnLateUpdate() override;

private:
    void ShowOnly(int index);

    int objectIndex = -1;
    float objectIndexSerialized = 0;
};

}  // namespace Tolvar::SDK
