#pragma once

#include <string>
#include <vector>

#include "entities/windows/EntityWindowBase.h"
#include "orders/boards/EntityDelivery.h"

namespace Engine {
class Button;
class Label;
}  // namespace Engine

namespace Tolvar::SDK {

class GUIList;
class ItemPrefab;
class ModeSwitcher;
class Slider;
class UIVideoButton;

/// The box of one slot in the desk's window.
class EntityDeskOrderItem final : public Component {
public:
    static void Describe(TypeBuilder<EntityDeskOrderItem>& type);

    /// The modes of the box. Mode 0 is the empty box.
    enum class ItemViewMode : uint8_t { Active = 1, Complete = 2 };

    Event<EntityDeskOrderItem&> OnSelected;

    bool IsActive() const { return hasOrder; }
    const Shared<QuestInfo>& Quest() const { return questInfo; }

    /// Does nothing for a null `order`.
    void Init(const Shared<QuestInfo>& order);
    void Deinit();
    void OnClick() { OnSelected.Raise(*this); }
    void ShowShine() const { shineRotate->SetActive(true); }
    void HideShine() const { shineRotate->SetActive(false); }

private:
    Ref<ItemPrefab> taskItem;
    Ref<SceneObject> shineRotate;
    Ref<ModeSwitcher> modeSwitcher;
    Shared<QuestInfo> questInfo;
    bool hasOrder = false;
};

/// The part of the desk's window that shows the selected order and sends it.
class EntityDeskDetailPanel final : public Component {
public:
    static void Describe(TypeBuilder<EntityDeskDetailPanel>& type);

    enum class DetailsDrawingMode : uint8_t { Active, Complete };

    Event<Shared<QuestInfo>> OnCompleteQuest;

    /// A null `reward` leaves the list empty.
    void DrawReward(const Shared<Item>& reward) const;
    void DrawDetails(const Shared<QuestInfo>& order);
    void OnCompleteQuestButtonDown();

    void OnEnable() override;
    void OnDisable() override { subscriptions.Clear(); }

private:
    Ref<Button> completeButton;
    Ref<GUIList> taskItems, rewardsList;
    Ref<ModeSwitcher> orderDetailsModeSwitcher, sendButtonModeSwitcher;
    Shared<QuestInfo> selectedQuest;
    Subscriptions subscriptions;
};

/// The window of a desk: a board whose orders ask for one item each and are handed over one by one. It serves the first
/// desk for which it is opened, for as long as that exists.
class UIEntityDeskOrder final : public EntityWindowBase {
public:
    static void Describe(TypeBuilder<UIEntityDeskOrder>& type);

    using EntityWindowBase::Open;
    /// If rewards wait, this pays them and renews the orders instead of opening. It does nothing while the vehicle is
    /// on its way.
    bool Open(const Ref<EntityBase>& entity) override;

    /// Ignores a null box, or one without an order.
    void SelectRequest(const Ref<EntityDeskOrderItem>& box);
    const Ref<EntityDeskOrderItem>& SelectedItem() const { return selectedItem; }

private:
    using EntityWindowBase::TryOpen;
    bool TryOpen() override { return HasDesk(); }
    void OnOpen() override;
    void OnClose() override;

    bool HasDesk() const { return entityDelivery && !entityDelivery->IsDestroyed(); }
    void TakeRewards();
    void CompleteRequest(Shared<QuestInfo> order);
    void UpdateRequests();
    void Redraw();
    void DrawTimer() const;
    void DrawBoxes() const;
    void DrawSlider() const;
    void DrawUpdateRequestsButton();
    void DrawAddNotExistItemForAdViewButton();
    Ref<EntityDeskOrderItem> GetRandomItemForSelect() const;
    Shared<Item> GetNotExistItem() const;

    Ref<Button> closeButton;  // optional
    Ref<Label> timerText;
    Ref<EntityDeskDetailPanel> detailPanel;
    Ref<UIVideoButton> addNotExistItemVideoButton, updateTasksVideoButton;  // optional
    Ref<Slider> progressBar;                                                // optional
    Ref<Label> sliderText;                                                  // optional
    std::vector<Ref<EntityDeskOrderItem>> items;                            // one for each slot
    // Notes for designers, which the window doesn't use.
    std::string lootBoxTag;
    Ref<EntityData> entityData;

    Ref<EntityDeskOrderItem> selectedItem;
    Ref<EntityDelivery> entityDelivery;
};

}  // namespace Tolvar::SDK
