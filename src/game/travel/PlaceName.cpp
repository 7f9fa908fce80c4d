/*
 * Sets the place text from the active scene's data when enabled and after each later load.
 */
#include "game/travel/PlaceName.h"

#include "core/localisation/UILocale.h"
#include "player/scenes/PlayerSceneManager.h"

namespace Game {

using Tolvar::SDK::PlayerSceneManager;

void PlaceName::Describe(TypeBuilder<PlaceName>& type) { type.Base<Component>().Field("place", &PlaceName::place); }

void PlaceName::OnEnable() {
    PlayerSceneManager::OnLoadEnd.Add<&PlaceName::Show>(this);
    Show();
}

void PlaceName::OnDisable() { PlayerSceneManager::OnLoadEnd.Remove<&PlaceName::Show>(this); }

void PlaceName::Show() {
    // Without an active scene the text stays as it was.
    if (const auto* scene = PlayerSceneManager::ActiveSceneData()) place->SetLocaleTag(scene->Name);
}

}  // namespace Game
