/*
 * Looks up shared sprites by icon in the table of the listed IconManager asset.
 */
#include "core/config/IconManager.h"

#include "core/extensions/ExDictionary.h"
#include "engine/drawing/Sprite.h"

namespace Tolvar::SDK {

void IconManager::Describe(TypeBuilder<IconManager>& type) {
    type.Name("Tolvar.SDK.IconManager").Base<Asset>().Field("icons", &IconManager::icons);
}

Ref<Sprite> IconManager::Get(Icons icon) {
    const Ref<IconManager> manager = Instance();
    // A missing manager gives none too, so callers must check the result.
    return manager ? ExDictionary::GetOrDefault(manager->icons, icon) : nullptr;
}

}  // namespace Tolvar::SDK
