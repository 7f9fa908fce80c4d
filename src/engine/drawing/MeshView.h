#pragma once

#include "engine/drawing/Drawable.h"
#include "engine/drawing/Mesh.h"

namespace Engine {

/// Draws a mesh. The first part uses the view's material; later parts use their own materials if they have any.
class MeshView final : public Drawable {
public:
    static void Describe(TypeBuilder<MeshView>& type);

    Ref<Mesh> GetMesh() const { return mesh; }
    void SetMesh(Ref<Mesh> newMesh);
    Color GetColor() const { return color; }
    void SetColor(Color newColor) { color = newColor; }
    /// Sets the materials of the second and later parts.
    void SetOtherMaterials(std::vector<Ref<Material>> materials) { otherMaterials = std::move(materials); }

    Bounds WorldBounds() const override;
    void Draw(Gpu::Pass& pass, const Camera& camera) override;

private:
    Ref<Mesh> mesh;
    Color color;
    std::vector<Ref<Material>> otherMaterials;
};

}  // namespace Engine
