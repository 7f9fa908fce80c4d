/*
 * Passes each listed template to the pool once, as soon as it is enabled.
 */
#include "game/boot/PreloadCharactersController.h"

#include "engine/assets/Template.h"
#include "units/appearance/MobPrefabPool.h"

namespace Tolvar::SDK {

void PreloadCharactersController::Describe(TypeBuilder<PreloadCharactersController>& type) {
    type.Name("PreloadCharactersController")
        .Base<Component>()
        .Field("pool", &PreloadCharactersController::pool)
        .Field("list", &PreloadCharactersController::list);
}

void PreloadCharactersController::OnEnable() {
    for (const Ref<Template>& prefab : list) pool->Init(prefab);
    if (pool) pool->Deinit();
    // Both the object and the component are switched off, so activating the object again isn't
    // enough to repeat the work.
    GetObject().SetActive(false);
    SetEnabled(false);
}

}  // namespace Tolvar::SDK
