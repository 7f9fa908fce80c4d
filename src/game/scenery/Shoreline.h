#pragma once

#include "engine/drawing/Mesh.h"
#include "engine/drawing/Texture.h"
#include "engine/objects/Owned.h"
#include "engine/scene/Component.h"

namespace Engine {
class TileBase;
}

namespace Game {

using namespace Engine;

/// Turns the water cells of its tile map into a blurred mask, from which `shaders/shore.glsl` draws curved shores, and
/// into a mesh for the object's `MeshView`, which covers only the surroundings of the water.
///
/// The mask has one pixel for each cell. Its red channel is blurred over about one cell and places the water line. Its
/// green channel is blurred over several cells and gives the depth of the water and the width of beaches.
class Shoreline final : public Component {
public:
    static void Describe(TypeBuilder<Shoreline>& type);

    void OnStart() override;

private:
    Ref<TileBase> water;
    Owned<Texture> mask;
    Owned<Mesh> mesh;
};

}  // namespace Game
