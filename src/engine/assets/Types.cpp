/*
 * Registers the asset types, then ties the .txt extension to TextAsset.
 */
#include "engine/assets/Types.h"

#include "engine/assets/Assets.h"
#include "engine/assets/Template.h"
#include "engine/assets/TextAsset.h"

namespace Engine {

void RegisterAssetTypes() {
    Type::Register<Template>();
    Type::Register<TextAsset>();
    Assets::RegisterFiles<TextAsset>({".txt"});
}

}  // namespace Engine
