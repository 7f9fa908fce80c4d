#pragma once

#include "core/Core.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

/// A button that travels to `targetScene`.
class UISceneTransferButton final : public Component {
public:
    static void Describe(TypeBuilder<UISceneTransferButton>& type);

    /// Does nothing if the player is already in that scene.
    void SwapScene() const;

private:
    std::string targetScene;
};

}  // namespace Tolvar::SDK
