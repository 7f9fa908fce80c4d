/*
 * Registers the gathering classes with the type system and installs the feature's start-up and
 * reset hooks.
 */
#include "gathering/Types.h"

#include "engine/frame/Hooks.h"
#include "gathering/clickers/ClickerArea.h"
#include "gathering/clickers/ClickerManager.h"
#include "gathering/clickers/ClickerSavedata.h"
#include "gathering/clickers/ClickerStages.h"
#include "gathering/clickers/EntityClicker.h"
#include "gathering/clickers/ItemObject.h"
#include "gathering/collectables/CollectableStages.h"
#include "gathering/collectables/CollectableViews.h"
#include "gathering/collectables/DiggerEntities.h"
#include "gathering/collectables/EntityGarbage.h"
#include "gathering/collectables/SwipeCleanTarget.h"
#include "gathering/collectables/UIGarbageInterface.h"
#include "gathering/collectables/UIPlantsInterface.h"
#include "progression/Types.h"

namespace Tolvar::SDK {

void RegisterGatheringTypes() {
    // This call brings in the progression types as well, so the caller of this function gets both
    // sets.
    RegisterProgressionTypes();

    // The list is alphabetical. Plain data such as PrefabGroup or ClickerObjectInfo has a Describe
    // too, but no entry here; it is reached through the fields of the classes that hold it.
    Type::Register<AchievementConditionDestroy>();
    Type::Register<ClickerArea>();
    Type::Register<ClickerManager>();
    Type::Register<ClickerObject>();
    Type::Register<ClickerObjectAnimated>();
    Type::Register<ClickerObjectIcon>();
    Type::Register<ClickerSavedata>();
    Type::Register<DiggerDiscountCalculator>();
    Type::Register<EntityClicker>();
    Type::Register<EntityCollectableAnimations>();
    Type::Register<EntityCollectableView>();
    Type::Register<EntityDiggerGarbage>();
    Type::Register<EntityDiggerPlant>();
    Type::Register<EntityGarbage>();
    Type::Register<EntityMorphable>();
    Type::Register<EntityPlant>();
    Type::Register<ItemObject>();
    Type::Register<QuestLogicClearGarbage>();
    Type::Register<QuestLogicDestroyObject>();
    Type::Register<QuestLogicUseClicker>();
    Type::Register<SwipeCleanTarget>();
    Type::Register<TutorialActionSpawnItem>();
    Type::Register<TutorialConditionEntityCollected>();
    Type::Register<UIGarbageInterface>();
    Type::Register<UIPlantsInterface>();

    // The functions are handed over, not called, so nothing touches the save data during
    // registration.
    Hooks::BeforeFirstScene(ClickerSavedata::SubscribeEvents);
    Hooks::BeforeFirstScene(ItemObject::InitSave);
    // ItemObject needs both hooks: InitSave prepares it before the first scene, and Reset is left
    // for the reset hook to call.
    Hooks::Reset(ItemObject::Reset);
}

}  // namespace Tolvar::SDK
