/*
 * Draws each part of a mesh that has indices with its own call, all from one GPU copy that holds
 * the parts' indices end to end.
 */
#include "engine/drawing/MeshView.h"

#include "engine/drawing/Material.h"

namespace Engine {

void MeshView::Describe(TypeBuilder<MeshView>& type) {
    type.Name("MeshView")
        .Base<Drawable>()
        .Field("mesh", &MeshView::mesh)
        .Field("color", &MeshView::color)
        .Field("otherMaterials", &MeshView::otherMaterials);
}

void MeshView::SetMesh(Ref<Mesh> newMesh) {
    mesh = newMesh;
    SortAnew();
}

Bounds MeshView::WorldBounds() const { return (mesh ? mesh->GetBounds() : Bounds{}).Through(GetObject().ToWorld()); }

void MeshView::Draw(Gpu::Pass& pass, const Camera&) {
    if (!mesh) return;
    int first = 0;
    for (size_t i = 0; i < mesh->Parts().size(); ++i) {
        // The list starts at the second part, so i = 2 takes entry 1. A missing or empty entry
        // falls back to the view's own material.
        const bool hasOther = i > 0 && i <= otherMaterials.size() && otherMaterials[i - 1];
        Gpu::Paint paint = Paint(nullptr, hasOther ? otherMaterials[i - 1] : GetMaterial());
        paint.color = color;
        const int count = static_cast<int>(mesh->Parts()[i].size());
        if (count > 0) pass.Draw(paint, mesh->OnCard(), GetObject().ToWorld(), first, count);
        // Parts of 6, 0 and 3 indices start at 0, 6 and 6.
        first += count;
    }
}

}  // namespace Engine
