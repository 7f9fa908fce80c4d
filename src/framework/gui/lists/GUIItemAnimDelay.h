#pragma once

#include <vector>

#include "core/Core.h"
#include "engine/scene/Component.h"

namespace Engine {
class StateAnimator;
}

namespace Tolvar::SDK {

class GUIItem;

/// Delays a list item's animations according to its index, so that items appear one after another.
class GUIItemAnimDelay final : public Component {
public:
    static void Describe(TypeBuilder<GUIItemAnimDelay>& type);

    /// Returns the delay in seconds. The steps shrink with the index, so that long lists still appear quickly.
    static double GetDelayForIndex(int index) { return 0.12 * index - 0.01 * index * index; }

    void OnEnable() override { Start(HoldBack()); }

private:
    Routine<> HoldBack();
    void SetSpeed(float speed) const;

    Ref<GUIItem> owner;  // if null, the enclosing item
    float multiplier = 1;
    std::vector<Ref<StateAnimator>> animators;
};

}  // namespace Tolvar::SDK
