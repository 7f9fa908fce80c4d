#pragma once

#include <string>

#include "core/Core.h"
#include "engine/events/Event.h"
#include "engine/math/Math.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

class AnimatorEventReciever;
class TentViewController;

/// Puts a tent over a view while it is built or repaired.
class TentSpawner final : public Component {
public:
    static void Describe(TypeBuilder<TentSpawner>& type);

    /// Of the next tent, in cells.
    Vec3 size;

    bool IsWork() const { return static_cast<bool>(tent); }
    /// In place of the old one.
    void MakeTent();
    void CompleteTent();
    /// It opens, and is taken away when nothing of it can be seen any more.
    void FinishTent();
    void Clean();
    void Resize() { MakeTent(); }

    /// What the tent's animation has to say.
    Event<const std::string&> onAnimatorEvent;
    Ref<AnimatorEventReciever> eventReciever() const;

private:
    void CheckAnimatorEvent(const std::string& name) { onAnimatorEvent.Raise(name); }

    Ref<TentViewController> tentPrefab;
    Ref<SceneObject> tentContainer;
    Ref<TentViewController> tent;
};

}  // namespace Tolvar::SDK
