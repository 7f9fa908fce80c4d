#pragma once

#include "core/Core.h"
#include "engine/scene/Component.h"

namespace Engine {
class Rect;
}

namespace Tolvar::SDK {

/// Keeps rectangles off the rounded corners and cameras of the screen. Its own one covers the whole screen, and so do
/// the parents of the others.
class ScreenSafeAreaFitter final : public Component {
public:
    static void Describe(TypeBuilder<ScreenSafeAreaFitter>& type);

    void OnEnable() override;
    void OnDisable() override;

private:
    void ResizeWindows();

    std::vector<Ref<Rect>> rectTransformsToResize;
};

}  // namespace Tolvar::SDK
