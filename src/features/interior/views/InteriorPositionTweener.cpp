/*
 * Moves the view to the point of the room that matters, either by playing an anchor tween or by
 * running a scroll routine. A loaded room or a selected stage supplies the point, and
 * RepositionCamera carries out the move. OnRoomLoad stores which of the two ways applies, so it
 * has to handle a new room before RepositionCamera is used for it. When the bubbles show, the
 * tween is sent back after a short delay.
 */
#include "interior/views/InteriorPositionTweener.h"

#include <cmath>

#include "core/runtime/Delay.h"
#include "engine/canvas/Rect.h"
#include "engine/canvas/widgets/ScrollView.h"
#include "gui/windows/GUIManager.h"
#include "interior/rooms/InteriorViewController.h"
#include "interior/views/InteriorView.h"
#include "interior/windows/InteriorBubbles.h"
#include "presentation/tweeners/TweenAnchor.h"

namespace Tolvar::SDK {

namespace {
bool AreAnchorsWithin(Vec2 a, Vec2 b, float distance) { return std::hypot(a.x - b.x, a.y - b.y) <= distance; }
constexpr float SameAnchor = 1e-5f;
}  // namespace

void InteriorPositionTweener::Describe(TypeBuilder<InteriorPositionTweener>& type) {
    type.Base<Component>()
        .Field("referenceRect", &InteriorPositionTweener::referenceRect)
        .Field("tweener", &InteriorPositionTweener::tweener)
        .Field("scroller", &InteriorPositionTweener::scroller)
        .Field("interiorView", &InteriorPositionTweener::interiorView)
        .Field("bubbles", &InteriorPositionTweener::bubbles);
}

void InteriorPositionTweener::OnEnable() {
    if (!bubbles || !interiorView) return;
    subscriptions.Add<&InteriorPositionTweener::OnOfferVariantSelect>(bubbles->OnOfferVariantSelect, this);
    subscriptions.Add<&InteriorPositionTweener::OnOfferVariantSelect>(InteriorViewController::OnStageComplete, this);
    subscriptions.Add<&InteriorPositionTweener::DelayResetPosition>(bubbles->OnBubblesShow, this);
    subscriptions.Add<&InteriorPositionTweener::OnRoomLoad>(interiorView->OnRoomLoad, this);
}

void InteriorPositionTweener::OnRoomLoad() {
    const Shared<IRoom> room = interiorView->CurrentLoadRoom();
    useScrollerMode = room && room->Data()->Settings().useScrollerMode;
    const Ref<Rect> rect = Find<Rect>();
    if (!useScrollerMode || !rect) return;
    rect->SetSize(interiorView->SizeRoom());
    const IRoom::Stages next = room->GetNextSteps();
    if (!next.empty()) RepositionCamera(room->Data()->GetGroup(next.front()->name)->cameraNode);
}

Vec2 InteriorPositionTweener::ScrollTarget(Vec2 node, Vec2 roomSize, Vec2 visibleSize) {
    Vec2 target = defaultAnchor;
    for (float Vec2::* axis : {&Vec2::x, &Vec2::y}) {
        const float range = roomSize.*axis - visibleSize.*axis;
        // With a room 2000 wide and 1000 visible, a node at 1200 gives (1200 - 500) / 1000 = 0.7.
        // The result isn't clamped: a node at 200 gives -0.3.
        if (std::abs(range) > 0.001f) target.*axis = (node.*axis - visibleSize.*axis / 2) / range;
    }
    return target;
}

void InteriorPositionTweener::OnOfferVariantSelect(IRoom& room, const RoomStage& stage) {
    const RoomItemGroup* group = room.Data()->GetGroup(stage.name);
    if (group == nullptr) return;
    // The camera node is passed on as it is, whereas the bubble node is in the room's units and
    // has to be converted by ScrollTarget.
    if (!room.Data()->Settings().useScrollerMode) return RepositionCamera(group->cameraNode);
    Ref<Rect> visible = referenceRect;
    if (!visible && GUIManager::Instance()) visible = GUIManager::Instance()->Find<Rect>();
    RepositionCamera(ScrollTarget(group->bubbleNode, interiorView->SizeRoom(), visible ? visible->Size() : Vec2()));
}

void InteriorPositionTweener::RepositionCamera(Vec2 point) {
    scrolling.Stop();
    if (useScrollerMode) {
        if (scroller) scrolling = Start(ScrollTo(point));
        return;
    }
    // Halts a running tween before its value is compared. Only `to` is changed below, so `from`
    // stays the place to which ResetPosition plays back.
    tweener->SetEnabled(false);
    if (AreAnchorsWithin(tweener->Value(), point, SameAnchor)) return;
    tweener->to = point;
    tweener->PlayForward();
}

Routine<> InteriorPositionTweener::ScrollTo(Vec2 target) {
    // Starting with `previous` at the target skips the loop if the scroller is already there.
    // After that, two successive positions are compared, so the routine ends once a step is no
    // longer than 0.001. At a speed of 0.2 this leaves at most about 0.004 to the target.
    Vec2 previous = target, current = scroller->Position();
    while (!AreAnchorsWithin(current, previous, 0.001f)) {
        previous = current;
        current = Lerp(previous, target, Clamp01(interiorView->ScrollSpeed()));
        scroller->SetPosition(current);
        co_await Frame();
    }
}

void InteriorPositionTweener::DelayResetPosition() {
    Delay::CallIn(Bind<&InteriorPositionTweener::ResetPosition>(this), 0.1);
}

// Affects the tween alone; a scroller keeps its position.
void InteriorPositionTweener::ResetPosition() {
    if (!tweener) return;
    tweener->SetEnabled(false);
    if (!AreAnchorsWithin(tweener->Value(), defaultAnchor, SameAnchor)) tweener->PlayReverse();
}

void InteriorPositionTweener::HardResetPosition() {
    if (tweener) {
        tweener->SetEnabled(false);
        // Sets `from` as well, so that a later PlayReverse ends at the centre.
        tweener->from = defaultAnchor;
        tweener->SetValue(defaultAnchor);
    }
    if (scroller) scroller->SetPosition(defaultAnchor);
}

}  // namespace Tolvar::SDK
