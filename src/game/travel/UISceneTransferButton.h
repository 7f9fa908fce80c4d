#pragma once

#include "core/Core.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

/// Takes the player to one certain place.
class UISceneTransferButton final : public Component {
public:
    static void Describe(TypeBuilder<UISceneTransferButton>& type);

    /// Nothing happens when the player is there already.
    void SwapScene() const;

private:
    std::string targetScene;
};

}  // namespace Tolvar::SDK
