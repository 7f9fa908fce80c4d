#pragma once

#include "engine/drawing/ShaderValues.h"
#include "engine/drawing/Sortable.h"
#include "engine/gpu/Pass.h"
#include "engine/scene/SceneObject.h"

namespace Engine {

class Camera;
class Material;

/// Everything that cameras see: sprites, meshes, particles, tile maps, canvases. One order holds for all kinds: sorting
/// layer, order number, queue of the material, depth along the camera's sort axis, place in the tree.
class Drawable : public Sortable {
public:
    static void Describe(TypeBuilder<Drawable>& type);

    /// None: plain pictures.
    Ref<Material> GetMaterial() const { return material; }
    void SetMaterial(Ref<Material> newMaterial);
    int Queue() const;
    /// Values for this one alone; they win over those of the material, which stays as it is.
    ShaderValues& Values() { return values; }

    /// The box around it in the world; what lies beside the picture isn't drawn. When it has changed, call SortAnew.
    virtual Bounds WorldBounds() const = 0;
    virtual void Draw(Gpu::Pass& pass, const Camera& camera) = 0;

    void OnEnable() override;
    void OnDisable() override;

    /// All that are on, in no order.
    static std::span<Drawable* const> All() { return all; }

protected:
    /// How the material and the own values paint a texture.
    Gpu::Paint Paint(const Gpu::Texture* texture) const { return Paint(texture, material); }
    Gpu::Paint Paint(const Gpu::Texture* texture, Ref<Material> with) const;

private:
    static inline std::vector<Drawable*> all;

    Ref<Material> material;
    ShaderValues values;
    int index = -1;  // in `all`, while on
};

}  // namespace Engine
