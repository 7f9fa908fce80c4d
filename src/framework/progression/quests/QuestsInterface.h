#pragma once

#include "gui/lists/GUIItem.h"
#include "gui/windows/WindowBase.h"
#include "progression/quests/QuestActionPutReward.h"
#include "world/queue/ExQueueConditions.h"

namespace Engine {
class Button;
class Image;
}  // namespace Engine

namespace Tolvar::SDK {

class GUIList;
class MobPrefabPool;
class UIVideoButton;

/// The quest window: the giver, the objectives and the reward of one running quest.
class QuestsInterface final : public WindowBase, public IQuestWindow {
public:
    static void Describe(TypeBuilder<QuestsInterface>& type);

    /// Opens the window as soon as the conditions hold.
    static void Show(const Ref<QuestActionsOrder>& order, Mode mode,
                     QueueConditions conditions = QueueConditions::Default);
    using WindowBase::Open;
    void Open(const Ref<QuestActionsOrder>& order, Mode mode) override;

    enum class Payment { Single, Double };
    /// Closes the window, and claims the reward if that is allowed and all objectives were met.
    void GetReward(Payment payment);
    void SetRewardItems(const ItemList& items);

private:
    void OnOpen() override;
    void LoadData(const Ref<QuestActionsOrder>& order, Mode mode);
    /// Returns whether all objectives are met.
    bool ListObjectives();

    Ref<Label> titleText, descText;
    Ref<GUIList> rewardsItem, questItem;
    Ref<Button> takeRewardButton, closeButton;
    Ref<UIVideoButton> doubleRewardButton;
    Ref<MobPrefabPool> mob;
    Ref<Image> picture;  // shows the quest's icon

    Ref<QuestActionsOrder> shown;
    bool canClaim = false;
};

/// One objective in the quest window.
class QuestLine final : public GUIItem {
public:
    static void Describe(TypeBuilder<QuestLine>& type);

    using GUIItem::Init;
    void Init(const QuestActions::Objective& objective);
    void SetActiveDivider(bool isShown);

private:
    Ref<Image> itemImage;
    Ref<Label> itemDescription, itemProgress;
    Ref<Button> infoButton;
    Ref<SceneObject> okImage, divider;
};

/// A stage that shows the window of its own quest, without the claim, and waits until the player closes it.
class QuestActionQuestWindow final : public TutorialAction {
public:
    static void Describe(TypeBuilder<QuestActionQuestWindow>& type);

private:
    void Begin() override;
    void End() override;
    void OpenWindow();
};

}  // namespace Tolvar::SDK
