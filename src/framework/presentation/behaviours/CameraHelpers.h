#pragma once

#include "core/Core.h"
#include "engine/drawing/Camera.h"
#include "engine/scene/SceneObject.h"

namespace Tolvar::SDK {

/// Gives one camera the orthographic size of another, after that has moved and zoomed.
class CameraResizer final : public Component {
public:
    static void Describe(TypeBuilder<CameraResizer>& type);

    void OnViewUpdate() override;

private:
    Ref<Camera> refCamera;     // is read
    Ref<Camera> sourceCamera;  // is resized
};

/// Sets how all cameras with a tag sort what they draw.
class TransparencySortModeFeature final : public Component {
public:
    /// Default sorts by depth along the view; CustomAxis by depth along `sortAxis`.
    enum class SortMode { Default, CustomAxis };
    static void Describe(TypeBuilder<TransparencySortModeFeature>& type);

    void OnViewUpdate() override;

private:
    SortMode sortMode = SortMode::Default;
    Vec3 sortAxis{0, 1, 0};
    std::string cameraTag = "MainCamera";
};

}  // namespace Tolvar::SDK
