/*
 * Keeps a graphic's mesh and tells the canvas and layout when it changes. Setters only mark the
 * mesh; the canvas later calls Rebuild, which builds it and lets the mesh effects on the same
 * object edit it.
 */
#include "engine/canvas/Graphic.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Layout.h"
#include "engine/canvas/MeshEffect.h"
#include "engine/drawing/Material.h"

namespace Engine {

namespace {

// The holder is never deleted, so no destructor runs at program exit. Reset empties it, and
// DefaultMaterial fills it again on demand.
Owned<Material>& SharedMaterial() {
    static auto* material = new Owned<Material>;
    return *material;
}

}  // namespace

void Graphic::Describe(TypeBuilder<Graphic>& type) {
    type.Base<Component>()
        .Companion<Rect>()
        .Field("color", &Graphic::color)
        .Field("material", &Graphic::material)
        .Field("takesTouches", &Graphic::takesTouches);
}

Ref<Material> Graphic::DefaultMaterial() {
    Owned<Material>& material = SharedMaterial();
    if (!material) material = MakeOwned<Material>();
    return material;
}

void Graphic::Reset() { SharedMaterial() = {}; }

Ref<Material> Graphic::GetMaterial() const { return material ? material : DefaultMaterial(); }

// Needs no mark, since the canvas asks for the material at each draw.
void Graphic::SetMaterial(Ref<Material> newMaterial) { material = newMaterial; }

void Graphic::SetColor(Color newColor) {
    if (color == newColor) return;
    color = newColor;
    MarkMesh();
}

const Gpu::Texture& Graphic::Picture() const { return Gpu::Texture::White(); }

void Graphic::MarkMesh() {
    meshIsOld = true;
    Canvas::NoteLookChange();
}

void Graphic::Rebuild(const Rectangle& area) {
    // Cleared before building, so a MarkMesh call during the build still leads to another one.
    meshIsOld = false;
    builtFor = area;
    ++builds;
    mesh.Clear();
    Build(mesh, area);
    for (Component* component : GetObject().Components()) {
        if (!component->IsEnabled() || mesh.indices.empty()) continue;
        // Effects run in component order, each on the result of the one before.
        if (auto* effect = Type::Cast<MeshEffect>(component)) effect->EditMesh(mesh);
    }
    // Measured after the effects, so that shadows count as part of the graphic.
    extent = mesh.Extent();
}

void Graphic::OnFilled() {
    MarkMesh();
    Layout::Mark(GetObject());
}

void Graphic::OnEnable() {
    Canvas::NoteTreeChange();
    Layout::Mark(GetObject());
}

void Graphic::OnDisable() {
    Canvas::NoteTreeChange();
    if (GetObject().IsActiveInScene()) Layout::Mark(GetObject());
}

}  // namespace Engine
