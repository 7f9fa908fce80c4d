#pragma once

#include <string>
#include <vector>

#include "engine/input/PointerEvent.h"
#include "entities/windows/EntityWindowBase.h"
#include "gui/lists/GUIItem.h"
#include "gui/videos/SmartVideoButton.h"
#include "orders/boards/EntityDelivery.h"

namespace Engine {
class Image;
class Label;
class StateAnimator;
}  // namespace Engine

namespace Tolvar::SDK {

class GUIList;
class ModeSwitcher;
class UIOrderDetailPanel;
class UIQuestProgressBar;

/// The window of a board that sends each request by itself: a tile for each slot, and a panel for the selected one.
class UIOrdersInterface final : public EntityWindowBase, public IPriceProvider {
public:
    static void Describe(TypeBuilder<UIOrdersInterface>& type);

    static Ref<UIOrdersInterface> Instance;
    /// The board that is shown, or was shown last.
    static Ref<EntityDelivery> questManager;
    /// Raised when the last tile of a load has appeared.
    static StaticEvent<> OnAllItemsLoad;

    using EntityWindowBase::Open;
    bool Open(const Ref<EntityBase>& entity) override;

    /// Returns the index of the selected slot, or -1.
    int Selected() const { return selected; }
    /// Returns the slot that is selected by default: the first that can be filled, or else the first without a wait.
    int CurrentOrder() const;
    /// A negative index selects the default slot. An index past the last slot changes nothing.
    void SelectOrder(int index);
    void SelectOrder(const Shared<QuestInfo>& request) { SelectOrder(IndexOf(request)); }
    /// Reloads the tiles and selects `request`.
    void Refresh(const Shared<QuestInfo>& request);
    /// Returns the requested items of which the player holds too few.
    static ItemList GetNotContainItemForQuest(const Shared<QuestInfo>& request);
    /// Returns the target that gave `request`, or else the board's first one. Returns null if it has none.
    static const DeliveryTarget* GiverOf(const Shared<QuestInfo>& request);

    void OnRewarded() override;
    void OnCreate() override { Instance = this; }

private:
    using EntityWindowBase::TryOpen;
    bool TryOpen() override { return questManager && !questManager->IsWaitTakeReward(); }
    void OnOpen() override;
    void OnClose() override;

    static int IndexOf(const Shared<QuestInfo>& request);
    void HandleGenerate();
    void Load(int index);
    void FillEmptySlots();
    Routine<> RevealTiles();

    Ref<GUIList> orderList;
    Vec3 selectedScale{1, 1, 1};
    Ref<UIOrderDetailPanel> detailPanel;
    Ref<UIQuestProgressBar> timerPanel;
    Ref<ModeSwitcher> modeSwitcher;  // Mode 0 shows the detail panel, and mode 1 the timer panel.

    int selected = -1;
    std::vector<Shared<QuestInfo>> shownRequests;
    bool isFillingSlots = false;
    RoutineRef<> revealing;
};

/// The tile of one slot in the orders window.
class UIOrderItem final : public GUIItem, public IPointerClick {
public:
    static void Describe(TypeBuilder<UIOrderItem>& type);

    Vec3 DefaultScale{1, 1, 1};
    Quaternion DefaultRotation;  // a slight random tilt

    /// A null `request` gives an empty tile.
    void Set(const Shared<QuestInfo>& request, int slot);
    void OnSelected() const { ShowSelected(true); }
    void OnDeselected() const { ShowSelected(false); }
    /// Pauses the tile's animation at 0, and lets it run at 1.
    void SetAnimationSpeed(float speed) const;

    void OnPointerClick(PointerEvent&) override;
    void OnCreate() override;

private:
    void ShowSelected(bool isSelected) const;
    Routine<> CountDown(Shared<QuestInfo> request);

    // Mode 1 of each switcher means that there is an order, that it can be sent or has been, and that it is selected.
    Ref<ModeSwitcher> activityModeSwitcher, readyModeSwitcher, selectModeSwitcher;
    Ref<GUIList> rewardList;
    Ref<Image> portrait;  // optional
    Ref<Label> timeText;  // optional
    Ref<StateAnimator> anim;
    RoutineRef<> countdown;
};

}  // namespace Tolvar::SDK
