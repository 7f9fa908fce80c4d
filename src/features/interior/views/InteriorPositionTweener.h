#pragma once

#include "engine/events/Subscriptions.h"
#include "interior/rooms/IRoom.h"

namespace Engine {
class Rect;
class ScrollView;
}  // namespace Engine

namespace Tolvar::SDK {

class InteriorBubbles;
class InteriorView;
class TweenAnchor;

/// Brings the part of the room that the player works on into view, by sliding the room or by scrolling it.
class InteriorPositionTweener final : public Component {
public:
    static void Describe(TypeBuilder<InteriorPositionTweener>& type);

    static constexpr Vec2 defaultAnchor{0.5f, 0.5f};

    void OnRoomLoad();
    void OnOfferVariantSelect(IRoom& room, const RoomStage& stage);
    /// Moves to a point of the room's unit square or, in scroller mode, to a normalised scroll position.
    void RepositionCamera(Vec2 point);
    void DelayResetPosition();
    /// Slides back to the centre.
    void ResetPosition();
    /// Centres the room at once.
    void HardResetPosition();

    /// Returns the scroll position that centres `node`. It is 0.5 on an axis on which the room can't scroll.
    static Vec2 ScrollTarget(Vec2 node, Vec2 roomSize, Vec2 visibleSize);

    void OnEnable() override;
    void OnDisable() override { subscriptions.Clear(); }

private:
    Routine<> ScrollTo(Vec2 target);

    Ref<Rect> referenceRect;
    Ref<TweenAnchor> tweener;
    Ref<ScrollView> scroller;
    Ref<InteriorView> interiorView;
    Ref<InteriorBubbles> bubbles;

    bool useScrollerMode = false;
    RoutineRef<> scrolling;
    Subscriptions subscriptions;
};

}  // namespace Tolvar::SDK
