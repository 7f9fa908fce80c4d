#pragma once

#include "engine/events/Subscriptions.h"
#include "engine/input/PointerEvent.h"
#include "interior/rooms/IRoom.h"

namespace Engine {
class Image;
class Label;
class Rect;
}  // namespace Engine

namespace Tolvar::SDK {

class ModeSwitcher;

/// A picture that follows the finger, and jumps back when it is released.
class DraggableIcon final : public Component, public IPointerDrag {
public:
    static void Describe(TypeBuilder<DraggableIcon>& type);

    /// A drag that ends closer than this to its start is cancelled.
    static constexpr float ShortestDrag = 64;

    /// Passes whether the drag was cancelled.
    Event<bool> OnDragEnd;
    Event<> OnDragInProcess;

    void Init(Ref<Sprite> sprite);

    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent* event) override;

private:
    Ref<SceneObject> DragParent;  // for authoring tools
    Ref<Image> image;
};

/// Shows the picture and the first price item of a stage at its place in the room. A swipe of the picture buys it.
class UISwapElement final : public Component {
public:
    static void Describe(TypeBuilder<UISwapElement>& type);

    /// Passes whether the swipe counts as a purchase. That depends on its length, not on hitting the target.
    Event<bool> OnDragEnd;

    void Show(const IRoom& room, const RoomStage& stage);
    void Hide();
    const RoomStage* CurrentStep() const { return step; }

private:
    void DragEnd(bool wasCancelled);
    void CheckCrossingBoards();

    Ref<Image> priceIcon;
    Ref<Label> priceText;
    Ref<DraggableIcon> elementIcon;
    Ref<Rect> movableRoot, roomTransform, offsetRoot;
    Ref<ModeSwitcher> positionMode;  // 1 if the group's camera node is at the top edge
    Ref<SceneObject> targetCircle;
    Ref<ModeSwitcher> fillEffectSwitcher;  // 1 while the pointer is over the target

    const RoomStage* step = nullptr;
    Subscriptions subscriptions;
};

}  // namespace Tolvar::SDK
