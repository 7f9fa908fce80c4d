#pragma once

#include "core/data/StringHashed.h"
#include "core/localisation/StringLocale.h"
#include "gathering/collectables/UIToolPanel.h"

namespace Tolvar::SDK {

class QuestData;
class SwipeCleanTarget;
class UILocale;

/// The panel of garbage. The player drags the tool over the tapped object, and on over others that need the same tool.
/// An object with a SwipeCleanTarget is rubbed clean instead.
class UIGarbageInterface final : public UIToolPanel {
public:
    static void Describe(TypeBuilder<UIGarbageInterface>& type);

    using UIToolPanel::Open;
    /// Also returns false, and shows a message, while the required quest hasn't begun.
    bool Open(const Ref<EntityBase>& entity) override;

private:
    void SetTargets(const Ref<EntityBase>& entity) override;
    void SetUIInfo(FeedUIResult& info) override;
    void AfterInit() override;
    void InitReciept(const FeedUIResult& info) override;
    void OnRecipeDragStart(int recipeId) override;
    bool DragHandle(SceneObject& object, int recipeId) override;
    void OnRecipeDragEnd(int recipeId, bool isCanceled) override;

    Ref<EntityCollectable> Opened() const;
    bool UseSwapCleane() const;
    /// Returns the target at `object` if it hasn't been served yet and `itemId` can clear it.
    Ref<EntityCollectable> CheckGarbage(const SceneObject& object, int itemId) const;
    Routine<> SwapHandlerRoutine(int recipeId);
    void FinishSwipe(int recipeId);

    // Read from the data file.
    bool isQuestRequired = false;
    Ref<QuestData> questRequired;
    StringLocale onBlockedMessage;
    std::vector<StringHashed> possibleTargets;  // The categories that one sweep can reach.
    Ref<UILocale> tip;                          // Says what to do with the tool.

    Ref<SwipeCleanTarget> swiped;  // Set during a swipe.
};

}  // namespace Tolvar::SDK
