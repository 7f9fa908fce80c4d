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

/// A tent that fits over a building of any size.
class TentViewController final : public Component {
public:
    static void Describe(TypeBuilder<TentViewController>& type);

    /// In cells; none means the size for which it was drawn.
    void Init(Vec3 newSize);
    Vec3 Size() const { return size; }
    /// It looks as if it could be opened.
    void SetComplete(bool isComplete);
    /// It opens and vanishes.
    void SetFinished();

    const Ref<AnimatorEventReciever>& EventReceiver() const { return eventReceiver; }

private:
    void Resize();

    Ref<SceneObject> scalable;                   // takes on the size
    Ref<Rect> resizable;                         // the same on the ground
    std::vector<Ref<SceneObject>> proportional;  // below the scalable one: grow with it, but keep their shape
    std::vector<Ref<TentTapeViewController>> tapes;
    Ref<StateAnimator> animator;  // with "isComplete" and "isFinished"
    Vec3 defaultSize{1, 1, 1};
    Ref<AnimatorEventReciever> eventReceiver;

    Vec3 size;
};

}  // namespace Tolvar::SDK
