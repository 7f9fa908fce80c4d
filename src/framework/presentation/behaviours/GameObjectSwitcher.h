#pragma once

#include "core/Core.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

/// Shows one child and hides the others. Clips select the child through a number with wide gaps between its steps, so
/// that an interpolated curve switches only at its keys.
class GameObjectSwitcher final : public Component {
public:
    static void Describe(TypeBuilder<GameObjectSwitcher>& type);

    /// Returns the number that a clip must set to select a child: 150, 600, 1350 and so on, or 0 for index -1.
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
