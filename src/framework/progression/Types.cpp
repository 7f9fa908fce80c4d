#include "progression/Types.h"

#include "engine/frame/Hooks.h"
#include "itemgui/Types.h"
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

}  // namespace

void RegisterProgressionTypes() {
    RegisterItemGuiTypes();
    RegisterStageTypes();
}

}  // namespace Tolvar::SDK
