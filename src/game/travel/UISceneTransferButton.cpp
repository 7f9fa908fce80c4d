/*
 * Loads a fixed scene through the SwapScene operation, unless the active scene already has that
 * name.
 */
#include "game/travel/UISceneTransferButton.h"

#include "player/scenes/PlayerSceneManager.h"

namespace Tolvar::SDK {

void UISceneTransferButton::Describe(TypeBuilder<UISceneTransferButton>& type) {
    type.Name("UISceneTransferButton")
        .Base<Component>()
        .Field("targetScene", &UISceneTransferButton::targetScene)
        .Operation("SwapScene", &UISceneTransferButton::SwapScene);
}

void UISceneTransferButton::SwapScene() const {
    const Ref<Scene> active = PlayerSceneManager::ActiveScene();
    // With no active scene there is no name to compare, so the load goes ahead.
    if (!active || active->Name() != targetScene) PlayerSceneManager::Load(targetScene);
}

}  // namespace Tolvar::SDK
