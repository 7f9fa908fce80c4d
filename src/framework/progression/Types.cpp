#include "progression/Types.h"

#include "engine/frame/Hooks.h"
#include "itemgui/Types.h"
#include "progression/objectives/ItemObjectives.h"
#include "progression/objectives/ProductionObjectives.h"
#include "progression/quests/ConditionVisible.h"
#include "progression/quests/ObjectiveBubble.h"
#include "progression/quests/QuestManager.h"
#include "progression/quests/QuestsInterface.h"
#include "progression/quests/ScrollRectWithButtons.h"
#include "progression/quests/UIActiveQuest.h"
#include "progression/quests/UIQuestNotification.h"
#include "progression/stages/FlowStages.h"
#include "progression/stages/TargetSelectionStages.h"
#include "progression/stages/TargetStages.h"
#include "progression/stages/Tutorial.h"
#include "progression/stages/TutorialActionOpenLootbox.h"
#include "progression/stages/TutorialParallel.h"
#include "progression/stages/TutorialPrefab.h"
#include "progression/stages/Tutorials.h"

namespace Tolvar::SDK {

namespace {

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

    Hooks::BeforeFirstScene(Tutorials::SubscribeEvents);
    Hooks::BeforeFirstScene(TutorialActionSetTarget::SubscribeEvents);
    Hooks::Reset(Tutorials::Reset);
    Hooks::Reset(TutorialBase::Reset);
    Hooks::Reset(TutorialActionExecuteOnEnd::Reset);
    Hooks::Reset(TutorialActionTargetsStore::Reset);
}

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

    Hooks::BeforeFirstScene(QuestManager::SubscribeEvents);
}

}  // namespace

void RegisterProgressionTypes() {
    RegisterItemGuiTypes();
    RegisterStageTypes();
    RegisterQuestTypes();
}

}  // namespace Tolvar::SDK
