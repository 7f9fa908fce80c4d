#pragma once

#include "core/Core.h"
#include "engine/events/Event.h"
#include "engine/scene/SceneObject.h"

namespace Engine {
class StateAnimator;
}

namespace Tolvar::SDK {

class BubbleGroup;

/// Where a bubble belongs in its group, and how far it tilts to the right, in degrees.
struct BubblePlace {
    Vec2 position;
    float rotation = 0;
};

/// Under what the looks of bubbles are listed; games may number more of them.
enum class BubbleType : int { Icon, Button, Zzz, Smile, Drop, Clock, Animal, Price, Premium };

/// A small mark above something on the map, one of a group.
class Bubble : public Component {
public:
    static void Describe(TypeBuilder<Bubble>& type);

    Event<> OnShow, OnHide, OnRemove;

    const Ref<BubbleGroup>& Owner() const { return owner; }
    /// Stays off until it is shown again, also when its group comes back.
    bool IsHidden() const { return isHidden; }
    /// On its way out of the group, for good.
    bool IsLeaving() const { return isLeaving; }

    void Show();
    /// The way out, when there is one and it is seen; an empty handle otherwise.
    RoutineRef<> Hide();
    /// Out of its group, and gone.
    RoutineRef<> Remove(float delay = 0);

    float Rotation() const { return rotation; }
    /// Heirs that can tilt do.
    virtual void SetRotation(float degrees) { rotation = degrees; }
    void PutAt(const BubblePlace& place);
    /// The same in a swing of a second, if it is seen.
    void MoveTo(const BubblePlace& place);

    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override;

private:
    friend class BubbleGroup;

    Routine<> PlayHide(bool hasTrigger);
    Routine<> HideLater(float delay);
    Routine<> Move();
    void Leave();

    Ref<StateAnimator> animations;  // a trigger or a state "Hide" is its way out
    Ref<BubbleGroup> owner;
    bool isHidden = false;
    bool isLeaving = false;
    float rotation = 0;
    bool isMoving = false;
    BubblePlace goal;  // of the move
    RoutineRef<> move;
};

}  // namespace Tolvar::SDK
