#pragma once

#include "world/bubbles/Bubble.h"

namespace Engine {
class WorldLabel;
}

namespace Tolvar::SDK {

/// A bubble that shows text.
class BubbleText final : public Bubble {
public:
    static void Describe(TypeBuilder<BubbleText>& type);

    void Set(std::string text);
    /// Shows `bonus` as a percentage: 0.25 becomes "+25%".
    void SetBonus(float bonus);

private:
    Ref<WorldLabel> textMesh;
};

}  // namespace Tolvar::SDK
