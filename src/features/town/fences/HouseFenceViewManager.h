#pragma once

#include "core/data/StringHashed.h"
#include "engine/events/Subscriptions.h"
#include "itemgui/shop/ShoppingController.h"
#include "town/fences/HouseFence.h"

namespace Tolvar::SDK {

class BubbleButton;
class Item;
class UIConfirmAction;

/// Turns a fence kind that is dropped on a house into a fence, once the player has confirmed and paid it. It also
/// offers to delete a tapped fence.
class HouseFenceViewManager : public Component {
public:
    static void Describe(TypeBuilder<HouseFenceViewManager>& type);

    /// Lays a preview and asks for confirmation. Returns false unless a fence kind was dropped on a house.
    bool StartBuild(const ShoppingController::BuildRequest& request);
    /// Returns the shop's price, or no coins if the player has this kind in storage.
    virtual Shared<Item> GetPrice(const EntityData& kind) const;

    void OnCreate() override;
    void OnDestroy() override;

private:
    bool IsFence(const Ref<EntityBase>& entity) const;
    Ref<EntityBase> HouseOn(const Node* node) const;
    bool MapOnIsNodeAvailable(const IMapObject& object, const Node& node) const;

    /// Opens the confirmation window. Returns null if it refuses to open.
    static Ref<UIConfirmAction> OpenQuestion();
    void NoteQuestionClosed();
    void Pay();
    void UndoAsked();

    void OnClick(FenceView& piece);
    void GameCameraOnPreClick();
    void HideOffer();
    void AskToDelete();
    void NoteDeletionAnswered();
    void ShowDeleteButton(bool isShown) const;

    StringHashed fenceCategory = "fences", houseCategory = "homes";
    Ref<BubbleButton> deleteButton;
    std::string deleteTag = "delete_fence", buildTag = "confirm";

    Ref<HouseFence> asked;  // The preview whose question has not been answered yet.
    Subscriptions subscriptions, questionSubscriptions;
};

}  // namespace Tolvar::SDK
