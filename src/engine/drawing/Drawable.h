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

    /// None selects the default sprite material.
    Ref<Material> GetMaterial() const { return material; }
    void SetMaterial(Ref<Material> newMaterial);
    int Queue() const;
    /// Returns shader values for this drawable only. They override the material's values without changing it.
    ShaderValues& Values() { return values; }

    /// Returns the world bounds used for culling. Call SortAnew when they change.
    virtual Bounds WorldBounds() const = 0;
    virtual void Draw(Gpu::Pass& pass, const Camera& camera) = 0;

    void OnEnable() override;
    void OnDisable() override;

    /// Returns all enabled drawables, unordered.
    static std::span<Drawable* const> All() { return all; }

protected:
    /// Returns the paint for `texture`, combining the material with this drawable's own values.
    Gpu::Paint Paint(const Gpu::Texture* texture) const { return Paint(texture, material); }
    Gpu::Paint Paint(const Gpu::Texture* texture, Ref<Material> with) const;

private:
    static inline std::vector<Drawable*> all;

    Ref<Material> material;
    ShaderValues values;
    int index = -1;  // the position in `all` while enabled
};

}  // namespace Engine
