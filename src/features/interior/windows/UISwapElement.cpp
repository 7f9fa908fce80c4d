/*
 * Lets the player buy a room stage by swiping its picture. DraggableIcon moves the picture with
 * the pointer, puts it back on release and reports whether the swipe was too short. UISwapElement
 * places the picture in the room, highlights the target during the drag, and passes the report on
 * with its meaning reversed, as true for a purchase. Show adds subscriptions without clearing
 * earlier ones, so Hide belongs between two calls of it.
 */
#include "interior/windows/UISwapElement.h"

#include <algorithm>
#include <cmath>

#include "core/data/NumberShortener.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/Rect.h"
#include "engine/input/Input.h"
#include "presentation/modes/ModeSwitcher.h"
#include "presentation/sound/Sound.h"

namespace Tolvar::SDK {

void DraggableIcon::Describe(TypeBuilder<DraggableIcon>& type) {
    type.Base<Component>().Field("DragParent", &DraggableIcon::DragParent).Field("image", &DraggableIcon::image);
}

void DraggableIcon::Init(Ref<Sprite> sprite) {
    image->SetSprite(sprite);
    image->GetObject().SetLocalPosition({});
}

void DraggableIcon::OnDrag(PointerEvent& event) {
    // A local position is relative to the parent, so the pointer is converted to the parent's
    // space first.
    const Vec2 point = event.PositionOn(*image->GetObject().Parent());
    image->GetObject().SetLocalPosition({point.x, point.y, 0});
    OnDragInProcess.Raise();
}

void DraggableIcon::OnEndDrag(PointerEvent* event) {
    image->GetObject().SetLocalPosition({});
    // Without an event, the way is zero, which is below the limit and so counts as cancelled.
    const Vec2 way = event != nullptr ? event->position - event->pressPosition : Vec2();
    // In a small window, the room is scaled down, and its ring is closer than that.
    const float scale = std::min(1.0f, GetObject().Scale().x);
    // At scale 0.5 the limit is 32, so a swipe of 40 counts, while at scale 1 it is cancelled.
    // Scales above 1 keep the limit of 64, and a swipe of exactly the limit counts.
    OnDragEnd.Raise(std::hypot(way.x, way.y) < ShortestDrag * scale);
}

void UISwapElement::Describe(TypeBuilder<UISwapElement>& type) {
    type.Base<Component>()
        .Field("priceIcon", &UISwapElement::priceIcon)
        .Field("priceText", &UISwapElement::priceText)
        .Field("elementIcon", &UISwapElement::elementIcon)
        .Field("movableRoot", &UISwapElement::movableRoot)
        .Field("roomTransform", &UISwapElement::roomTransform)
        .Field("offsetRoot", &UISwapElement::offsetRoot)
        .Field("positionMode", &UISwapElement::positionMode)
        .Field("targetCircle", &UISwapElement::targetCircle)
        .Field("fillEffectSwitcher", &UISwapElement::fillEffectSwitcher);
}

void UISwapElement::Show(const IRoom& room, const RoomStage& stage) {
    // This keeps a pointer and no copy, so the stage must outlive its use through CurrentStep.
    step = &stage;
    if (!stage.price.empty()) {
        priceIcon->SetSprite(stage.price.front()->Icon());
        priceText->SetText(ToStringShortened(stage.price.front()->Count()));
    }
    const RoomItemGroup& group = *room.Data()->GetGroup(stage.name);
    // Levels count from 1 and the vector from 0, so level 1 takes entry 0. A level outside the
    // list makes `at` throw.
    elementIcon->Init(group.levels.at(stage.level - 1).icon);
    subscriptions.Add<&UISwapElement::DragEnd>(elementIcon->OnDragEnd, this);
    subscriptions.Add<&UISwapElement::CheckCrossingBoards>(elementIcon->OnDragInProcess, this);

    movableRoot->SetAnchoredPosition(group.bubbleNode);
    offsetRoot->SetAnchors(roomTransform->LowerAnchor(), roomTransform->UpperAnchor());
    offsetRoot->SetPivot(roomTransform->Pivot());
    if (positionMode) positionMode->SetMode(group.cameraNode.y < 1 ? 0 : 1);
}

void UISwapElement::Hide() {
    // The step is kept, so CurrentStep still returns the last stage after hiding.
    subscriptions.Clear();
    fillEffectSwitcher->SetMode(0);
}

void UISwapElement::CheckCrossingBoards() {
    const bool isOver = std::ranges::count(Canvas::HitsAt(Input::Position()), targetCircle, &Canvas::Hit::object) > 0;
    // The old mode tells whether the pointer has just entered the target. The check must precede
    // SetMode, or the sound would not play.
    if (isOver && fillEffectSwitcher->Mode() == 0) Sound::Play("swipe");
    fillEffectSwitcher->SetMode(isOver ? 1 : 0);
}

void UISwapElement::DragEnd(bool wasCancelled) {
    fillEffectSwitcher->SetMode(0);
    OnDragEnd.Raise(!wasCancelled);
}

}  // namespace Tolvar::SDK
