/*
 * Maintains the list of enabled drawables and builds the paint they are drawn with. Each drawable
 * stores its own position in the list, or a negative index while it is outside.
 */
#include "engine/drawing/Drawable.h"

#include "engine/drawing/Material.h"

namespace Engine {

void Drawable::Describe(TypeBuilder<Drawable>& type) { type.Base<Sortable>().Field("material", &Drawable::material); }

void Drawable::SetMaterial(Ref<Material> newMaterial) {
    material = newMaterial;
    SortAnew();
}

int Drawable::Queue() const { return material ? material->Queue() : 0; }

void Drawable::OnEnable() {
    Sortable::OnEnable();
    index = static_cast<int>(all.size());
    all.push_back(this);
}

void Drawable::OnDisable() {
    if (index < 0) return;
    // The last drawable fills the gap, so removal needs no search or shifting. If this one is
    // itself the last, the index written here is overwritten by -1 below.
    all.back()->index = index;
    all[static_cast<size_t>(index)] = all.back();
    all.pop_back();
    index = -1;
    SortAnew();
}

Gpu::Paint Drawable::Paint(const Gpu::Texture* texture, Ref<Material> with) const {
    Gpu::Paint paint;
    if (with) {
        paint = with->Paint(texture);
    } else {
        paint.texture = texture;
    }
    paint.ownValues = values.ForCard();
    paint.isSlanted = GetSortingLayer() < SortingLayer::Objects;
    return paint;
}

}  // namespace Engine
