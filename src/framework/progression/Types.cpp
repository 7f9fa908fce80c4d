/*
 * Registers the types for tutorials, quests, town objectives and achievements with the type
 * system, and hooks up the static state that some of them keep. RegisterProgressionTypes is the
 * way in; it registers the item GUI types first and then calls one helper per subject. The helpers
 * hand functions to Hooks for the time before the first scene and for a reset, so registering a
 * type and connecting its events are separate steps. A class with static state or events needs its
 * hooks here as well as, or instead of, an entry in a list.
 */
#include "progression/Types.h"

#include "engine/frame/Hooks.h"
#include "itemgui/Types.h"
#include "progression/achievements/AchievementConditionKinds.h"
#include "progression/achievements/AchievementIndicators.h"
#include "progression/achievements/AchievementManager.h"
#include "progression/achievements/AchievementObserver.h"
#include "progression/achievements/AchievementStages.h"
#include "progression/achievements/UIAchievements.h"
#include "progression/objectives/ItemObjectives.h"
#include "progression/objectives/ProductionObjectives.h"
#include "progression/objectives/RepairObjectives.h"
#include "progression/objectives/TownObjectives.h"
#include "progression/quests/ConditionVisible.h"
#include "progression/quests/ObjectiveBubble.h"
#include "progression/quests/QuestManager.h"
#include "progression/quests/QuestsInterface.h"
#include "progression/quests/ScrollRectWithButtons.h"
#include "progression/quests/UIActiveQuest.h"
#include "progression/quests/UIQuestNotification.h"
#include "progression/stages/FlowStages.h"
#include "progression/stages/LockoutGuard.h"
#include "progression/stages/TargetSelectionStages.h"
#include "progression/stages/TargetStages.h"
#include "progression/stages/Tutorial.h"
#include "progression/stages/TutorialActionOpenLootbox.h"
#include "progression/stages/TutorialParallel.h"
#include "progression/stages/TutorialPrefab.h"
#include "progression/stages/Tutorials.h"

namespace Tolvar::SDK {

namespace {

// The types are listed alphabetically without regard to case, not by dependency, which is why
// Tutorials stands before TutorialStageClickEntity. The same order is kept in the other groups, so
// a missing or doubled entry is easy to spot.
void RegisterStageTypes() {
    Type::Register<Tutorial>();
    Type::Register<TutorialActionClearTarget>();
    Type::Register<TutorialActionCtrl>();
    Type::Register<TutorialActionDropSecondaryTargets>();
    Type::Register<TutorialActionDropUnclikable>();
    Type::Register<TutorialActionExecute>();
    Type::Register<TutorialActionExecuteOnEnd>();
    Type::Register<TutorialActionGoTo>();
    Type::Register<TutorialActionOpenLootbox>();
    Type::Register<TutorialActionPause>();
    Type::Register<TutorialActionSetTarget>();
    Type::Register<TutorialActionSetTargetDynamic>();
    Type::Register<TutorialActionSetUITarget>();
    Type::Register<TutorialActionSetWeak>();
    Type::Register<TutorialActionTargetsStore>();
    Type::Register<TutorialActionWait>();
    Type::Register<TutorialConditionPlayCount>();
    Type::Register<TutorialConditionTargetActive>();
    Type::Register<TutorialConditionTargetNumber>();
    Type::Register<TutorialOnCondition>();
    Type::Register<TutorialParallel>();
    Type::Register<TutorialPrefab>();
    Type::Register<Tutorials>();
    Type::Register<TutorialStageClickEntity>();

    // The functions are passed on here, not called. Tutorials and LockoutGuard appear in both sets
    // of hooks because they subscribe to events and also have state to reset, while
    // TutorialActionSetTarget only subscribes.
    Hooks::BeforeFirstScene(Tutorials::SubscribeEvents);
    Hooks::BeforeFirstScene(LockoutGuard::SubscribeEvents);
    Hooks::BeforeFirstScene(TutorialActionSetTarget::SubscribeEvents);
    // These classes supply a static Reset for state that belongs to no single object. LockoutGuard
    // and TutorialBase have hooks although they aren't in the list of types above, so the hooks
    // can't be derived from that list.
    Hooks::Reset(Tutorials::Reset);
    Hooks::Reset(LockoutGuard::Reset);
    Hooks::Reset(TutorialBase::Reset);
    Hooks::Reset(TutorialActionExecuteOnEnd::Reset);
    Hooks::Reset(TutorialActionTargetsStore::Reset);
}

// Types are grouped by subject rather than by base class. The tutorial and unlock conditions that
// ask about quests are therefore here and not with the stages, and the widgets that show quests
// are here too.
void RegisterQuestTypes() {
    Type::Register<CheckQuestData>();
    Type::Register<ConditionQuestBegin>();
    Type::Register<ConditionQuestComplete>();
    Type::Register<ConditionQuestPlaying>();
    Type::Register<ConditionQuestStage>();
    Type::Register<ConditionVisible>();
    Type::Register<ObjectiveBubble>();
    Type::Register<QuestActionPutReward>();
    Type::Register<QuestActionQuestWindow>();
    Type::Register<QuestActions>();
    Type::Register<QuestActionsOrder>();
    Type::Register<QuestData>();
    Type::Register<QuestDatabase>();
    Type::Register<QuestLine>();
    Type::Register<QuestList>();
    Type::Register<QuestLogicCollect>();
    Type::Register<QuestLogicCollectMoney>();
    Type::Register<QuestLogicDoJob>();
    Type::Register<QuestLogicGetDrop>();
    Type::Register<QuestLogicGetRandomDrop>();
    Type::Register<QuestLogicUseRecipe>();
    Type::Register<QuestManager>();
    Type::Register<QuestsInterface>();
    Type::Register<SceneQuests>();
    Type::Register<ScrollRectWithButtons>();
    Type::Register<TutorialConditionQuestComplete>();
    Type::Register<TutorialConditionQuestStarted>();
    Type::Register<UIActiveQuest>();
    Type::Register<UiActiveQuestButton>();
    Type::Register<UIQuestNotification>();
    Type::Register<UnlockConditionQuests>();
    Type::Register<UnlockConditionQuestStage>();

    // QuestManager is the one class of this group that subscribes to events in this way.
    Hooks::BeforeFirstScene(QuestManager::SubscribeEvents);
}

// Holds the quest logic concerned with building, deliveries, population and repairs, apart from
// the general kinds in RegisterQuestTypes. A new kind belongs in one of the two lists, not in
// both. This group needs no hooks.
void RegisterTownObjectiveTypes() {
    Type::Register<QuestLogicBuild>();
    Type::Register<QuestLogicDeliveryStart>();
    Type::Register<QuestLogicIncreasePopulation>();
    Type::Register<QuestLogicRepairEntity>();
    Type::Register<QuestLogicRepairEntitySecond>();
    Type::Register<UnlockConditionRepairingEntity>();
}

// Covers the records, the manager, the observer, the conditions, the actions and the widgets.
// AchievementCondition and WithEntityFilter have a Describe but aren't listed: their constructors
// are protected, and they serve as bases for other types. Achievement isn't listed either, as it
// is a counted object that saves itself as JSON and not a component.
void RegisterAchievementTypes() {
    Type::Register<AchievementBubble>();
    Type::Register<AchievementConditionBuild>();
    Type::Register<AchievementConditionBuy>();
    Type::Register<AchievementConditionBuyEntity>();
    Type::Register<AchievementConditionCollect>();
    Type::Register<AchievementConditionCollectFrom>();
    Type::Register<AchievementConditionEmpty>();
    Type::Register<AchievementConditionFulfill>();
    Type::Register<AchievementConditionNextDay>();
    Type::Register<AchievementConditionPopulation>();
    Type::Register<AchievementConditionSpent>();
    Type::Register<AchievementConditionStartProduce>();
    Type::Register<AchievementData>();
    Type::Register<AchievementDatabase>();
    Type::Register<AchievementLinear>();
    Type::Register<AchievementManager>();
    Type::Register<AchievementObserver>();
    Type::Register<DiscardAchievement>();
    Type::Register<IncrementAchievement>();
    Type::Register<SetAchievement>();
    Type::Register<TutorialActionAchievement>();
    Type::Register<TutorialActionAchievementSelect>();
    Type::Register<TutorialConditionAchievementState>();
    Type::Register<UIAchievementItem>();
    Type::Register<UIAchievementNotificationMarker>();
    Type::Register<UIAchievements>();
    Type::Register<UnlockAchievement>();
}

}  // namespace

// The helpers above are local to this file, so a new helper has no effect until it is called here.
void RegisterProgressionTypes() {
    RegisterItemGuiTypes();
    RegisterStageTypes();
    RegisterQuestTypes();
    RegisterTownObjectiveTypes();
    RegisterAchievementTypes();
}

}  // namespace Tolvar::SDK
