#pragma once

#include "items/stacks/ItemLight.h"
#include "land/areas/Area.h"
#include "progression/achievements/AchievementCondition.h"
#include "progression/quests/QuestLogic.h"

namespace Tolvar::SDK {

/// The objective of opening one area.
class QuestLogicBuyArea final : public QuestLogic {
public:
    /// `Auto` picks the cheapest locked area whose level the player has passed.
    enum class SelectionKind { Manual, Auto };

    static void Describe(TypeBuilder<QuestLogicBuyArea>& type);

    Ref<Area> Target() const;

    std::optional<Info> GetObjectivesInfo() override;
    void Show() override;
    ItemList GetBonusReward() override;
    void InitObjectives(bool forced) override;
    bool ShouldAbandon() override { return !Target(); }
    Shared<JsonObject> Serialize() const override;
    void Deserialize(const Shared<JsonObject>& saved) override;

private:
    void SelectArea();
    bool IsBought() const;
    void OnQuestBegin() override;
    void OnObjectiveStart() override;

    SelectionKind kind = SelectionKind::Manual;
    int areaIndex = -1;
    std::vector<ItemLight> rewardPerCoin;
};

/// Counts the areas that the player opens. The count never stays below the number of open areas in the scene, because
/// older versions opened some without counting them.
class AchievementConditionBuyArea final : public AchievementCondition {
public:
    static void Describe(TypeBuilder<AchievementConditionBuyArea>& type);

private:
    void Begin() override;
};

/// Waits until an area is unlocked. It completes at once if there is no such area.
class TutorialConditionAreaUnlocked final : public TutorialCondition {
public:
    static void Describe(TypeBuilder<TutorialConditionAreaUnlocked>& type);

private:
    void Begin() override;

    int areaIndex = -1;
};

/// Opens an area without a price or a reward.
class TutorialActionOpenArea final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionOpenArea>& type);

private:
    void Begin() override;

    int areaIndex = 0;
};

/// Highlights the last entity target and the areas among the object targets, or hides both highlights.
class TutorialActionSetHighlight final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionSetHighlight>& type);

private:
    void Begin() override;
    void ShowHighlights();

    bool isHighlighted = true;
};

}  // namespace Tolvar::SDK
