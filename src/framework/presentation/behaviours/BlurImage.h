#pragma once

#include "core/Core.h"
#include "engine/canvas/Image.h"
#include "engine/drawing/Texture.h"
#include "engine/scene/SceneObject.h"

namespace Tolvar::SDK {

/// Takes one half-size snapshot of the game view for a window's background. The image's material does the blurring.
class BlurImage final : public Component {
public:
    static void Describe(TypeBuilder<BlurImage>& type);

    /// Renders the main camera's child "RenderCamera" and gives the result to the material as "_RenderTexture".
    void SeturTexture();

    void OnCreate() override;
    void OnDestroy() override { texture = {}; }

private:
    Ref<Image> image;
    Owned<Texture> texture;
};

}  // namespace Tolvar::SDK
