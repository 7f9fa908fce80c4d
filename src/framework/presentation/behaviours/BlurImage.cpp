/*
 * Lets a secondary camera draw into a texture and hands that to the image's material, once on
 * creation and again whenever the operation is invoked.
 */
#include "presentation/behaviours/BlurImage.h"

#include "engine/drawing/Camera.h"
#include "engine/drawing/Material.h"
#include "engine/input/Screen.h"

namespace Tolvar::SDK {

void BlurImage::Describe(TypeBuilder<BlurImage>& type) {
    type.Base<Component>().Field("image", &BlurImage::image).Operation("SeturTexture", &BlurImage::SeturTexture);
}

void BlurImage::OnCreate() { SeturTexture(); }

void BlurImage::SeturTexture() {
    const Ref<SceneObject> holder = Camera::Main() ? Camera::Main()->GetObject().Child("RenderCamera") : nullptr;
    const Ref<Camera> camera = holder ? holder->Find<Camera>() : nullptr;
    if (!camera || !image) return;
    // Drops the fraction and then halves, so 1081 gives 540; the minimum of 1 avoids an empty
    // texture.
    const auto half = [](float pixels) { return std::max(1, static_cast<int>(pixels) / 2); };
    // Later calls redraw into the same texture, which keeps its first size even if the screen
    // changes.
    if (!texture) texture = MakeOwned<Texture>(Gpu::Texture(half(Screen::Size().x), half(Screen::Size().y)));
    camera->DrawInto(*texture);
    image->GetMaterial()->Values().Set(Gpu::ShaderValue::Name("_RenderTexture"), texture);
}

}  // namespace Tolvar::SDK
