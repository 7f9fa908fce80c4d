#pragma once

#include "engine/events/Action.h"
#include "items/tasks/QuestInfo.h"
#include "orders/boards/Chests.h"

namespace Engine {
class SpriteView;
}  // namespace Engine

namespace Tolvar::SDK {

class ItemProgressBubble;

/// A box on the map that shows one request of a board.
class ITaskChest {
public:
    virtual ~ITaskChest() = default;

    using TapAction = Action<Shared<QuestInfo>>;

    /// A null `request` hides the box.
    virtual void Init(Shared<QuestInfo> request, TapAction onTap) = 0;
    /// A locked box keeps its look, whatever happens to its request, and shows no bubble.
    virtual void SetLock(bool isLocked) = 0;
    virtual void Hide(ChestChange how) = 0;
};

/// Follows a request: an open box with a bubble while it waits for items, a closed one once they are in, and a ready
/// one while the reward waits. A `BubbleNode` among the children marks the place of the bubble.
class TaskChestViewController : public Component, public IClickable, public ITaskChest {
public:
    static void Describe(TypeBuilder<TaskChestViewController>& type);

    /// The events that the chest's clips raise.
    enum class ChestEvent : uint8_t { OnOpen, OnClose, OnShow, OnHide };

    const Shared<QuestInfo>& Task() const { return task; }
    QuestState state() const { return task ? task->State() : QuestState::None; }
    bool TaskIsDeactive() const { return state() == QuestState::None; }
    bool TaskIsActive() const { return state() == QuestState::Active; }
    bool TaskIsPending() const { return state() == QuestState::Pending; }
    bool TaskIsComplete() const { return state() == QuestState::Complete; }
    virtual bool Lock() const { return isLocked; }

    void Init(Shared<QuestInfo> request, TapAction onTap) override;
    void SetLock(bool locked) override;
    void Hide(ChestChange how) override { ChestController::Hide(*chest, how); }
    virtual void Show(ChestChange how) { ChestController::Show(*chest, how); }
    void OnTap() override;

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override { tapAction = {}; }

private:
    void ShowRewardIcon() const;
    void FollowState();
    void UpdateLook();
    void ShowActive();
    void ShowPending();
    void ShowComplete();
    void LoadCargo();
    void Unload();
    void PlayReward();
    void HandleAnimationEvent(const std::string& eventName);

    Ref<ChestViewController> chest;
    Ref<AnimatorEventReciever> animatorEventReciever;
    bool showForTake = true;      // A delivered request shows the ready look.
    bool openBeforeTake = false;  // A delivered request shows the box open.
    bool closeAfterPut = true, hideAfterPut = false;
    int delayAfterPut = 2;  // seconds
    DisplayType displayTypeReward = DisplayType::Fountain, displayTypeCargo = DisplayType::Drop;
    Ref<SpriteView> rewardIcon;  // optional
    bool onlyHomeTap = true;

    Shared<QuestInfo> task;
    QuestState previousState = QuestState::None, currentState = QuestState::None;
    bool isLocked = false;
    TapAction tapAction;
    Ref<ItemProgressBubble> bubble;
    Subscriptions subscriptions;
};

}  // namespace Tolvar::SDK
