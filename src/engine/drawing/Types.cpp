#include "engine/drawing/Types.h"

#include "engine/assets/Assets.h"
#include "engine/drawing/Atlas.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Material.h"
#include "engine/drawing/MeshView.h"
#include "engine/drawing/SortGroup.h"
#include "engine/drawing/SpriteView.h"

namespace Engine {

// Registers the concrete drawing assets and components with Type, and assigns files ending in
// .pixels, .png or .jpg to Texture. The abstract base Drawable isn't registered here.
void RegisterDrawingTypes() {
    Type::Register<Texture>();
    Assets::RegisterFiles<Texture>({".pixels", ".png", ".jpg"});
    Type::Register<Sprite>();
    Type::Register<Atlas>();
    Type::Register<Material>();
    Type::Register<Mesh>();
    Type::Register<Camera>();
    Type::Register<SpriteView>();
    Type::Register<MeshView>();
    Type::Register<SortGroup>();
}

}  // namespace Engine
