#pragma once

#include <vector>

#include "core/Core.h"
#include "engine/math/Math.h"
#include "engine/scene/Component.h"

namespace Engine {
class Rect;
class StateAnimator;
}  // namespace Engine

namespace Tolvar::SDK {

class AnimatorEventReciever;
class TentTapeViewController;

/// A construction tent that can be resized to cover any building.
class TentViewController : public Component {
public:
    static void Describe(TypeBuilder<TentViewController>& type);

    /// Resizes the tent to `newSize`, in cells. A zero size selects `defaultSize`.
    void Init(Vec3 newSize);
    /// Rounds x and z up to whole cells, at least 1.
    static Vec3 WholeCells(Vec3 footprint);
    Vec3 DefaultSize() const { return defaultSize; }
    Vec3 Size() const { return size; }
    /// Switches the "ready to open" look on or off.
    void SetComplete(bool isComplete);
    /// Plays the animation in which the tent opens and disappears.
    void SetFinished();

    const Ref<AnimatorEventReciever>& EventReceiver() const { return eventReceiver; }

private:
    void Resize();

    Ref<SceneObject> scalable;                   // Scaled to the tent's size.
    Ref<Rect> resizable;                         // Resized to the tent's footprint.
    std::vector<Ref<SceneObject>> proportional;  // Children of `scalable` that are scaled uniformly.
    std::vector<Ref<TentTapeViewController>> tapes;
    Ref<StateAnimator> animator;  // Has the parameters "isComplete" and "isFinished".
    Vec3 defaultSize{1, 1, 1};
    Ref<AnimatorEventReciever> eventReceiver;

    Vec3 size;
};

}  // namespace Tolvar::SDK
