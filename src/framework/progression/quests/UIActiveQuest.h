#pragma once

#include <unordered_set>

#include "engine/events/Subscriptions.h"
#include "gui/lists/GUIItem.h"

namespace Engine {
class Button;
class ClipPlayer;
class Image;
}  // namespace Engine

namespace Tolvar::SDK {

class GUIList;
class QuestActions;
class QuestActionsOrder;
class QuestData;
class ResourceIndicator;

/// The list of running quests in the heads-up display.
class UIActiveQuest final : public Component {
public:
    static void Describe(TypeBuilder<UIActiveQuest>& type);

    /// Rebuilds the list, unless a button is playing its hide animation. That button rebuilds it when it ends.
    static void ResetList();
    /// Notes that the player has seen the quest.
    static void RemoveFromNew(const Ref<QuestData>& quest);

    void OnCreate() override;

private:
    void HandleBegin(QuestActionsOrder& order, bool isNew);
    /// Plays the hide animation of the quest's button. Without one, rebuilds the list.
    void Dismiss(const Ref<QuestData>& quest);

    static inline Ref<UIActiveQuest> instance;

    Ref<GUIList> questGuiList;
    std::unordered_set<Ref<QuestData>> newQuests;
};

/// A quest in the heads-up display. Its badges show that it is new, has made progress or is done.
class UiActiveQuestButton final : public GUIItem {
public:
    static void Describe(TypeBuilder<UiActiveQuestButton>& type);

    using GUIItem::Init;
    void Init(SDK::QuestActionsOrder& shownOrder, bool isNew);
    void Deinit() override;
    const Ref<SDK::QuestActionsOrder>& QuestActionsOrder() const { return order; }

    /// Starts the hide animation. Returns false if the button isn't shown.
    bool HideAnim();
    /// Called by the hide animation when it ends.
    void HideAnimEnd();
    bool IsHiding() const { return isPlayAnim; }

    void OnDisable() override { isPlayAnim = false; }

private:
    enum class Badge { None, New, Update, Done };

    void ShowBadge(Badge badge);
    void ShineIfReady();
    bool IsDone() const;
    void HandleTap();
    Routine<> FinishHidingLate();
    void FinishHiding();

    Ref<Image> image;
    Ref<Button> button;
    Ref<SceneObject> indicatorNew, shineAnimation;
    Ref<ResourceIndicator> indicatorUpdate, indicatorDone;
    Ref<ClipPlayer> anim;

    Ref<SDK::QuestActionsOrder> order;
    bool isPlayAnim = false;
    Subscriptions subscriptions;
};

}  // namespace Tolvar::SDK
