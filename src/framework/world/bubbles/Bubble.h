#pragma once

#include "core/Core.h"
#include "engine/events/Event.h"
#include "engine/scene/SceneObject.h"

namespace Engine {
class StateAnimator;
}

namespace Tolvar::SDK {

class BubbleGroup;

/// A bubble's position in its group and its tilt to the right, in degrees.
struct BubblePlace {
    Vec2 position;
    float rotation = 0;
};

/// The keys under which bubble prefabs are listed. Games may define further values.
enum class BubbleType : int { Icon, Button, Zzz, Smile, Drop, Clock, Animal, Price, Premium };

/// A small marker that floats above an object on the map. It belongs to a BubbleGroup.
class Bubble : public Component {
public:
    static void Describe(TypeBuilder<Bubble>& type);

    Event<> OnShow, OnHide, OnRemove;

    const Ref<BubbleGroup>& Owner() const { return owner; }
    /// A hidden bubble stays hidden until it is shown explicitly, even when its group is shown again.
    bool IsHidden() const { return isHidden; }
    /// Returns whether the bubble is being removed from its group.
    bool IsLeaving() const { return isLeaving; }

    void Show();
    /// Hides the bubble. Returns the hide animation, or an empty handle if it has none or isn't visible.
    RoutineRef<> Hide();
    /// Removes the bubble from its group and destroys it.
    RoutineRef<> Remove(float delay = 0);

    float Rotation() const { return rotation; }
    /// Sets the tilt. Subclasses that can display a tilt override this.
    virtual void SetRotation(float degrees) { rotation = degrees; }
    void PutAt(const BubblePlace& place);
    /// Like PutAt, but animates the move over one second if the bubble is visible.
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

    Ref<StateAnimator> animations;  // its "Hide" trigger or state is the hide animation
    Ref<BubbleGroup> owner;
    bool isHidden = false;
    bool isLeaving = false;
    float rotation = 0;
    bool isMoving = false;
    BubblePlace goal;  // destination of MoveTo
    RoutineRef<> move;
};

}  // namespace Tolvar::SDK
