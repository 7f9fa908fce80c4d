#pragma once

#include "engine/input/PointerEvent.h"
#include "world/bubbles/Bubble.h"
#include "world/map/IMapObject.h"

namespace Tolvar::SDK {

class QuestLogic;

/// Marks the object on the map that an objective is about.
class ObjectiveBubble final : public Bubble, public IPointerClick, public IClickable {
public:
    static void Describe(TypeBuilder<ObjectiveBubble>& type);

    /// Moves the camera to the marked object.
    static void OnTapDefault(ObjectiveBubble& bubble);

    /// Returns the marked object.
    const Ref<SceneObject>& Root() const { return root; }
    /// An empty action selects OnTapDefault.
    void SetTapAction(Action<ObjectiveBubble&> action) { onTapAction = std::move(action); }

    void OnTap() override;
    void OnPointerClick(PointerEvent& event) override;
    void OnEnable() override;
    void OnDestroy() override;

private:
    Ref<SceneObject> root;
    Action<ObjectiveBubble&> onTapAction;
};

class ObjectiveBubbleUtilities {
public:
    /// Shows or hides the bubble of `logic` above `target`. Without `onTap`, a tap calls the logic's Show.
    static void SetIndicator(QuestLogic& logic, const Ref<SceneObject>& target, bool isShown,
                             Action<ObjectiveBubble&> onTap = {});
};

}  // namespace Tolvar::SDK
