/*
 * Loads the scene that follows the active one in PlayerSceneManager's list, and updates the place
 * text whenever a load ends while the button is enabled.
 */
#include "game/travel/TravelButton.h"

#include "core/localisation/UILocale.h"
#include "player/scenes/PlayerSceneManager.h"

namespace Game {

using Tolvar::SDK::PlayerSceneManager;

void TravelButton::Describe(TypeBuilder<TravelButton>& type) {
    type.Base<Component>().Field("place", &TravelButton::place).Operation("Travel", &TravelButton::Travel);
}

void TravelButton::OnEnable() {
    PlayerSceneManager::OnLoadEnd.Add<&TravelButton::ShowPlace>(this);
    if (const auto* scene = PlayerSceneManager::ActiveSceneData()) ShowPlace(scene->Name);
}

void TravelButton::OnDisable() { PlayerSceneManager::OnLoadEnd.Remove<&TravelButton::ShowPlace>(this); }

void TravelButton::ShowPlace(const std::string& scene) { place->SetLocaleTag(scene); }

void TravelButton::Travel() {
    const auto& scenes = PlayerSceneManager::Instance()->Scenes();
    // The active scene is found by address, not by name. With three scenes and the last one
    // active, next is 2 and (2 + 1) % 3 gives 0, the first scene.
    size_t next = 0;
    while (next < scenes.size() && &scenes[next] != PlayerSceneManager::ActiveSceneData()) ++next;
    PlayerSceneManager::Load(scenes[(next + 1) % scenes.size()].Name);
}

}  // namespace Game
