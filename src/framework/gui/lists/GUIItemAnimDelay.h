#pragma once

#include <vector>

#include "core/Core.h"
#include "engine/scene/Component.h"

namespace Engine {
class StateAnimator;
}

namespace Tolvar::SDK {

class GUIItem;

/// Holds the animations of a list's items back, so that they appear one after the other.
class GUIItemAnimDelay final : public Component {
public:
    static void Describe(TypeBuilder<GUIItemAnimDelay>& type);

    /// In seconds. The steps get shorter, so that a long list doesn't keep one waiting.
    static double GetDelayForIndex(int index) { return 0.12 * index - 0.01 * index * index; }

    void OnEnable() override { Start(HoldBack()); }

private:
    Routine<> HoldBack();
    void SetSpeed(float speed) const;

    Ref<GUIItem> owner;  // none: the one above
    float multiplier = 1;
    std::vector<Ref<StateAnimator>> animators;
};

}  // namespace Tolvar::SDK
