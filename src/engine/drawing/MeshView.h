#pragma once

#include "engine/drawing/Drawable.h"
#include "engine/drawing/Mesh.h"

namespace Engine {

/// Shows a mesh at the place of its object. Its first part is painted with the view's material, the others with
/// materials of their own where they have one.
class MeshView final : public Drawable {
public:
    static void Describe(TypeBuilder<MeshView>& type);

    Ref<Mesh> GetMesh() const { return mesh; }
    void SetMesh(Ref<Mesh> newMesh);
    Color GetColor() const { return color; }
    void SetColor(Color newColor) { color = newColor; }
    /// For the parts from the second on.
    void SetOtherMaterials(std::vector<Ref<Material>> materials) { otherMaterials = std::move(materials); }

    Bounds WorldBounds() const override;
    void Draw(Gpu::Pass& pass, const Camera& camera) override;

private:
    Ref<Mesh> mesh;
    Color color;
    std::vector<Ref<Material>> otherMaterials;
};

}  // namespace Engine
