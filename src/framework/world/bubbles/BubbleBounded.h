#pragma once

#include "world/bubbles/BubbleIcon.h"
#include "world/map/IMapObject.h"

namespace Tolvar::SDK {

/// An icon bubble that stays at the edge of the screen while its place is outside, and points towards its object.
class BubbleBounded final : public BubbleIcon, public IClickable {
public:
    static void Describe(TypeBuilder<BubbleBounded>& type);

    void Init(const Ref<Sprite>& picture, Action<> action);
    /// Also takes the bubble's current position as its place, because its group calls this after each move.
    void SetRotation(float degrees) override;
    void OnTap() override;

    void OnCreate() override;
    void OnViewUpdate() override;
    void OnDestroy() override;

private:
    void StickToEdge(Vec3 anchor, Vec2 screenPoint, Vec2 edgePoint, float share);
    void TurnArrow(Quaternion goal, float share) const;

    Ref<SceneObject> rotationTarget;  // an arrow that points to the right when it isn't rotated
    float padding = 32;               // the distance from the screen's edge, in canvas units
    float angleOffset = 0;
    float offscreenSize = 1;  // the world scale far outside the screen

    Vec3 basePosition, baseScale{1, 1, 1};
    Quaternion baseRotation;
    Action<> onTap;
};

}  // namespace Tolvar::SDK
