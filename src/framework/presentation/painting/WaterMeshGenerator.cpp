/*
 * Puts the provider's texture on the object's MeshView as a shader value. Enabling subscribes to
 * the texture-changed event and sends the texture once; later events about that same texture send
 * it again and call UpdateMesh, which logs an error.
 */
#include "presentation/painting/WaterMeshGenerator.h"

#include "engine/drawing/MeshView.h"
#include "engine/log/Log.h"
#include "presentation/painting/TexturePainterUtilities.h"

namespace Tolvar::SDK {

void WaterMeshGenerator::Describe(TypeBuilder<WaterMeshGenerator>& type) {
    type.Name("Tolvar.SDK.TexturePainter.WaterMeshGenerator")
        .Base<Component>()
        .Companion<MeshView>()
        .Field("textureProvider", &WaterMeshGenerator::textureProvider)
        .Field("autoUpdate", &WaterMeshGenerator::autoUpdate);
}

void WaterMeshGenerator::SendToShader() {
    static const int control = Gpu::ShaderValue::Name("_Control");
    const Ref<Texture> texture = GetTexture();
    const Ref<MeshView> view = Find<MeshView>();
    if (!texture || !view) return;
    // Drops all values of the view, so any that other code has set there must be set again after
    // each call.
    view->Values().Clear();
    view->Values().Set(control, texture);
}

void WaterMeshGenerator::UpdateMesh() { Log::Error("Mesh generation is editor-only"); }

void WaterMeshGenerator::OnEnable() {
    TexturePainterUtilities::OnTextureChanged.Add<&WaterMeshGenerator::UpdateIfUsed>(this);
    SendToShader();
}

void WaterMeshGenerator::OnDisable() {
    TexturePainterUtilities::OnTextureChanged.Remove<&WaterMeshGenerator::UpdateIfUsed>(this);
}

void WaterMeshGenerator::UpdateIfUsed(Ref<Texture> changed) {
    // The flag is read for each event, so the subscription stays in place while auto-update is
    // off.
    if (!autoUpdate || !changed || changed != GetTexture()) return;
    SendToShader();  // the texture may have been replaced by a new one
    UpdateMesh();
}

}  // namespace Tolvar::SDK
