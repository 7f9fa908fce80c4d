#pragma once

#include <vector>

#include "engine/input/PointerEvent.h"
#include "entities/windows/EntityWindowBase.h"
#include "gui/binding/BDItem.h"
#include "gui/binding/BDValues.h"
#include "gui/lists/GUIItem.h"
#include "gui/lists/IBindableViewModel.h"
#include "gui/videos/SmartVideoButton.h"
#include "orders/boards/EntityDelivery.h"

namespace Tolvar::SDK {

class GUIList;

/// The window of a board with a `CCDeliveryTaskRow`: a row of numbered steps with their rewards, and the requests that
/// still wait for items.
class UIRowOrders final : public EntityWindowBase, public IPriceProvider, public IViewModel {
public:
    static void Describe(TypeBuilder<UIRowOrders>& type);

    /// The time until the vehicle leaves.
    BDString WaitTimer;

    using EntityWindowBase::Open;
    bool Open(const Ref<EntityBase>& entity) override;
    void OnRewarded() override { AnnounceMissingItem(); }

private:
    using EntityWindowBase::TryOpen;
    bool TryOpen() override { return static_cast<bool>(rowDelivery); }
    /// If the board isn't ready yet, the opening is tried again in each frame.
    bool TryOpen(const Ref<EntityBase>& entity) override;
    void OnOpen() override;

    void UpdateTimer();
    void BuildLater();
    void Build();
    void AnnounceMissingItem();
    void ShowHint(SceneObject& step, const ItemList& rewards);

    Ref<GUIList> ordersList, itemsList, bubbleList;
    Ref<SceneObject> bubble;
    uint8_t maxDiplayedOrders = 3;

    Ref<EntityDelivery> rowDelivery, retriedBoard;
    std::vector<Shared<QuestInfo>> displayedRequests;
    bool isBuildPending = false;
    double hintShownAt = -1;  // game time
};

/// One step of the row. Step n stands for n requests handed over.
class UIRowOrderView final : public GUIItem, public IPointerPress, public IViewModel {
public:
    static void Describe(TypeBuilder<UIRowOrderView>& type);

    enum class ElementState : uint8_t { Pending, InProgress };  // `Pending` means that the step has been reached.
    enum class ElementRewardableState : uint8_t { Regular, Rewardable };
    enum class ElementRewardState : uint8_t { Normal, Final };

    BDEnum<ElementState> State;
    BDEnum<ElementRewardableState> RewardableState;
    BDEnum<ElementRewardState> RewardState;
    BDString Number;

    /// Raised by a press on a step that has rewards, with those that aren't hidden.
    Event<SceneObject&, const ItemList&> OnHintRequest;

    using GUIItem::Init;
    void Init(const EntityDelivery& board);
    void OnPointerDown(PointerEvent&) override;
    void OnPointerUp(PointerEvent&) override {}

private:
    std::optional<ItemList> additionalRewards;
};

/// One request that waits for items.
class UIRowOrderItem final : public GUIItem, public IViewModel {
public:
    static void Describe(TypeBuilder<UIRowOrderItem>& type);

    enum class ElementState : uint8_t { HasResources, NotEnough };

    BDAction GiveAction;
    BDEnum<ElementState> State;
    /// The gem price of the missing items.
    BDItem CostItem;

    Color GetBadColor() const;

    using GUIItem::Init;
    void Init(EntityDelivery& board, Shared<QuestInfo> request);
    void Deinit() override;

private:
    void Give();
    void Redraw();

    Ref<GUIList> requestsList;        // Its items' mask receives a colour, the owned count and the needed count.
    Ref<UIVideoButton> updateButton;  // optional; its video replaces the request
    bool badColorOnNotEnough = false;

    Shared<QuestInfo> questInfo;
    Ref<EntityDelivery> delivery;
    Subscriptions subscriptions;
};

}  // namespace Tolvar::SDK
