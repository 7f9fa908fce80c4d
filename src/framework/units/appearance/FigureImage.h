#pragma once

#include "core/Core.h"
#include "engine/canvas/Image.h"

namespace Engine {
class SpriteView;
}

namespace Tolvar::SDK {

/// Draws a `SpriteView` in its place while the figure is on a canvas. The figure then fades, is clipped and is covered
/// by other windows like the rest of its window, and its animations work unchanged.
class FigureImage final : public Image {
public:
    static void Describe(TypeBuilder<FigureImage>& type);

    /// Makes the sprites of `figure` part of the canvas around it, or hands them back if there is none.
    static void Adapt(SceneObject& figure);

    void OnEnable() override;
    void OnLateUpdate() override { Follow(); }

private:
    void Follow();

    Ref<SpriteView> source;
};

}  // namespace Tolvar::SDK
