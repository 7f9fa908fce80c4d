#pragma once

#include "world/bubbles/Bubble.h"

namespace Engine {
class WorldLabel;
}

namespace Tolvar::SDK {

/// Says something.
class BubbleText final : public Bubble {
public:
    static void Describe(TypeBuilder<BubbleText>& type);

    void Set(std::string text);
    /// 0.25 shows as +25%.
    void SetBonus(float bonus);

private:
    Ref<WorldLabel> textMesh;
};

}  // namespace Tolvar::SDK
