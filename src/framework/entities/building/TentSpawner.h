#pragma once

#include <string>

#include "core/Core.h"
#include "engine/events/Event.h"
#include "engine/math/Math.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

class AnimatorEventReciever;
class TentViewController;

/// Covers a view with a tent during construction or repair.
class TentSpawner final : public Component {
public:
    static void Describe(TypeBuilder<TentSpawner>& type);

    /// The size of the next tent to be created, in cells.
    Vec3 size;

    bool IsWork() const { return static_cast<bool>(tent); }
    /// Creates a tent, replacing any existing one.
    void MakeTent();
    void CompleteTent();
    /// Plays the tent's opening animation and removes the tent once it is no longer visible.
    void FinishTent();
    void Clean();
    void Resize() { MakeTent(); }

    /// Forwards the tent's animation events by name.
    Event<const std::string&> onAnimatorEvent;
    Ref<AnimatorEventReciever> eventReciever() const;

private:
    void CheckAnimatorEvent(const std::string& name) { onAnimatorEvent.Raise(name); }

    Ref<TentViewController> tentPrefab;
    Ref<SceneObject> tentContainer;
    Ref<TentViewController> tent;
};

}  // namespace Tolvar::SDK
