#pragma once

#include "core/Core.h"
#include "core/runtime/Delay.h"
#include "engine/events/Subscriptions.h"
#include "engine/scene/Component.h"

namespace Engine {
class AlphaTween;
class SpriteView;
}  // namespace Engine

namespace Tolvar::SDK {

class IMapObject;

/// A frame on the ground around the last tapped object or another place of interest. The next press hides it.
class SelectionHighlight final : public Component {
public:
    static void Describe(TypeBuilder<SelectionHighlight>& type);

    /// Returns the highlight of the current scene.
    static const Ref<SelectionHighlight>& Instance() { return instance; }
    /// Shows the frame around the map object to which `view` belongs. Does nothing if there is no frame or no such
    /// object.
    static void Mark(const Ref<SceneObject>& view);

    void ShowHighlight(IMapObject& object, bool follows);
    void ShowHighlight(SceneObject& target, Vec3 size, bool follows);
    /// Shows the frame around an area until Hide is called.
    void ShowHighlight(Vec3 center, Vec3 size);
    void Hide();
    /// Hides the frame if it is around an area. An object that the player has tapped meanwhile keeps it.
    static void HideArea();
    /// Returns the marked object, or null.
    const Ref<SceneObject>& Marked() const { return activeTransform; }

    void OnCreate() override;
    void OnDestroy() override;

private:
    void ShowTapped(IMapObject& object);
    void HideRemoved(IMapObject& object);
    void HideLater();
    void ForgetHiding();
    void FadeOut();
    void NoteFaded();
    Routine<> Show(Ref<SceneObject> target, Vec3 center, Vec3 size, bool follows);

    static constinit Ref<SelectionHighlight> instance;

    Ref<SceneObject> highlight;
    Ref<SpriteView> sprite;
    Ref<AlphaTween> alphaTweener;
    Vec2 scale{1, 1};
    Vec3 offset{0.15f, 0.1f, 0.15f};
    float padding = 0.1f;

    Subscriptions untilHidden;
    Delay::Conditions queueConditions;
    Ref<SceneObject> activeTransform;
    RoutineRef<> show;
};

}  // namespace Tolvar::SDK
