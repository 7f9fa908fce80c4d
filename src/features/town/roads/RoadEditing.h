#pragma once

#include "gui/windows/WindowBase.h"
#include "itemgui/shop/ShoppingController.h"

namespace Engine {
class Image;
class Label;
class Sprite;
}  // namespace Engine

namespace Tolvar::SDK {

class BubbleNode;
class RoadBase;

/// A marker on the newest cell of a road that is being edited. Dragging it lays cells under the pointer.
class RoadFlag final : public Component {
public:
    static void Describe(TypeBuilder<RoadFlag>& type);

    /// Puts the flag above the centre of the road's current cell.
    void MoveToCenter();
    /// Like MoveToCenter, but offset by `defaultPosition`.
    void MoveToDefault();

    void OnEnable() override;
    void OnDisable() override;

private:
    void BeginDrag();
    static Routine<> Drag(Ref<RoadFlag> flag);

    Vec3 defaultPosition;
    Ref<RoadBase> road;  // By default the road among the flag's parents.
    RoutineRef<> drag;
};

/// Shows the price of a road edit while it grows, and keeps all other windows from opening. Closing it in any way
/// other than by Confirm cancels the edit.
class UIRoadEdit final : public WindowBase {
public:
    static void Describe(TypeBuilder<UIRoadEdit>& type);

    /// Sets the road of the open window. The window closes before either callback runs.
    void Init(RoadBase& road, Action<> onConfirm, Action<> onCancel);
    void RefreshPrice();
    void Confirm();
    void Cancel() { CloseForced(); }
    /// Closes the window without running a callback.
    void Dismiss();

    void OnDestroy() override { confirm = cancel = {}; }

private:
    bool TryClose() override { return !Has(WindowSettings::ManualCloseOnly); }
    void OnOpen() override;
    void OnClose() override;

    Ref<Image> priceImage;
    Ref<Label> priceText;

    Ref<RoadBase> roadBase;
    Action<> confirm, cancel;
};

/// The parent of a scene's roads. It starts an edit when a road's entity is dropped from the shop, and offers to delete
/// a tapped run of cells.
class RoadsBuildingController final : public Component {
public:
    static void Describe(TypeBuilder<RoadsBuildingController>& type);

    /// Returns whether one of the roads has taken over the purchase.
    bool StartEditMode(const ShoppingController::BuildRequest& request);

    void OnCreate() override;
    void OnDestroy() override { subscriptions.Clear(); }

private:
    void DeleteModeActivated(RoadBase& road);
    void AskToDelete();
    void DeleteModeOff();
    bool OnClickBeginCharge();
    void HideOffer();

    std::string deleteRoadTag = "delete_road";
    Ref<Sprite> deleteSprite;
    Ref<BubbleNode> bubbleNode;

    std::vector<Ref<RoadBase>> roads;
    Ref<RoadBase> deletedRoad;
    Ref<SceneObject> deleteButton;
    bool isDeleteMode = false;  // The question is open.
    Subscriptions subscriptions;
};

}  // namespace Tolvar::SDK
