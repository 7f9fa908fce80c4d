/*
 * Makes the tutorial's classes known to the type system and hands its static functions to the
 * engine's hooks. The progression types are registered first, then the tutorial's own actions,
 * conditions, dialogs and interface classes. The hooks come last and merely receive functions to
 * run later: subscriptions for the time before the first scene, and resets. No tutorial is started
 * here.
 */
#include "tutorial/Types.h"

#include "engine/frame/Hooks.h"
#include "engine/types/Type.h"
#include "progression/Types.h"
#include "tutorial/lessons/AnimationHelpers.h"
#include "tutorial/lessons/TutorialPrefabBuyItem.h"
#include "tutorial/lessons/TutorialPrefabJobAction.h"
#include "tutorial/lessons/TutorialPrefabSpeedup.h"
#include "tutorial/lessons/UITraningAnimation.h"
#include "tutorial/speech/BubbleDialog.h"
#include "tutorial/speech/DialogStages.h"
#include "tutorial/speech/UITutorialController.h"
#include "tutorial/stages/AnimationStages.h"
#include "tutorial/stages/CameraStages.h"
#include "tutorial/stages/CutsceneStages.h"
#include "tutorial/stages/EntityConditions.h"
#include "tutorial/stages/EventConditions.h"
#include "tutorial/stages/ExperienceStages.h"
#include "tutorial/stages/ItemStages.h"
#include "tutorial/stages/JobStages.h"
#include "tutorial/stages/MapObjectStages.h"
#include "tutorial/stages/PointerStages.h"
#include "tutorial/stages/PresentationStages.h"
#include "tutorial/stages/RootStages.h"
#include "tutorial/stages/SoundStages.h"
#include "tutorial/stages/TownStages.h"
#include "tutorial/stages/TutorialActionSpawn.h"
#include "tutorial/stages/WindowStages.h"

namespace Tolvar::SDK {

void RegisterTutorialTypes() {
    // The progression types are registered through this call, before the tutorial's own, so
    // whoever calls this function need not add them for the tutorial.
    RegisterProgressionTypes();
    // The list is sorted by name with capitals before small letters, which is why
    // TutorialActionSFX stands before TutorialActionSave. Keeping the order makes a missing or
    // doubled entry easy to spot.
    Type::Register<AnimationEventPasser>();
    Type::Register<BubbleDialog>();
    Type::Register<BubbleDialogShowController>();
    Type::Register<DelayAnimation>();
    Type::Register<EffectsEventHandler>();
    Type::Register<EventGotCondition>();
    // This class lives in the namespace Game and is sorted by that prefix.
    // TutorialActionPlayEffect further down is a different class with the same short name, so both
    // lines are needed and the qualifier must stay.
    Type::Register<Game::TutorialActionPlayEffect>();
    Type::Register<QuestActionsArrowsEnable>();
    Type::Register<StageClickTrigger>();
    Type::Register<TimerInAnimation>();
    Type::Register<TutorialActionAbandon>();
    Type::Register<TutorialActionAnimatedListArrow>();
    Type::Register<TutorialActionArrow>();
    Type::Register<TutorialActionBlockAnim>();
    Type::Register<TutorialActionBlockEntity>();
    Type::Register<TutorialActionBlockWindow>();
    Type::Register<TutorialActionCameraMove>();
    Type::Register<TutorialActionCameraMoveAt>();
    Type::Register<TutorialActionCameraPath>();
    Type::Register<TutorialActionCameraStopFollow>();
    Type::Register<TutorialActionCameraZoom>();
    Type::Register<TutorialActionChangeMusic>();
    Type::Register<TutorialActionChangeState>();
    Type::Register<TutorialActionConditionsEnd>();
    Type::Register<TutorialActionDestroy>();
    Type::Register<TutorialActionEntityDailyToggle>();
    Type::Register<TutorialActionGiveExp>();
    Type::Register<TutorialActionGiveItem>();
    // This class also needs its two hooks at the end of the function, one to subscribe its events
    // and one to reset it. Registering the type does not mention either.
    Type::Register<TutorialActionInterlock>();
    Type::Register<TutorialActionJobAdd>();
    Type::Register<TutorialActionJobComplete>();
    Type::Register<TutorialActionJobDrop>();
    Type::Register<TutorialActionMainUI>();
    Type::Register<TutorialActionModifyText>();
    Type::Register<TutorialActionOpenShop>();
    Type::Register<TutorialActionPartialSpeedup>();
    Type::Register<TutorialActionPlayAnim>();
    Type::Register<TutorialActionPlayCutscene>();
    Type::Register<TutorialActionPlayCutsceneAtTarget>();
    Type::Register<TutorialActionPlayEffect>();
    Type::Register<TutorialActionPlayFireworks>();
    Type::Register<TutorialActionPlaySound>();
    Type::Register<TutorialActionSFX>();
    Type::Register<TutorialActionSave>();
    // Like TutorialActionInterlock, this one appears again below with both a subscription and a
    // reset. TutorialActionSave, just above, has neither.
    Type::Register<TutorialActionSaveAllow>();
    Type::Register<TutorialActionSelectBubbleNode>();
    Type::Register<TutorialActionSelectReceipe>();
    Type::Register<TutorialActionSendStatisticEvent>();
    Type::Register<TutorialActionSetAnimSpeed>();
    Type::Register<TutorialActionSetClickable>();
    Type::Register<TutorialActionSetPosition>();
    Type::Register<TutorialActionShowAnimation>();
    Type::Register<TutorialActionShowBubble>();
    Type::Register<TutorialActionSimulateClick>();
    Type::Register<TutorialActionSpawn>();
    Type::Register<TutorialActionSwapMaterials>();
    Type::Register<TutorialActionUIClose>();
    Type::Register<TutorialActionUIOpen>();
    Type::Register<TutorialActionVibrate>();
    Type::Register<TutorialActionWaitForAnim>();
    // The spelling follows the class name. A search for the prefix TutorialAction finds neither
    // this class nor TutrorialActionSkipOnPlatform, so search for both spellings before changing
    // all actions together.
    Type::Register<TutorialActonVisibility>();
    Type::Register<TutorialConditionAnyCollected>();
    Type::Register<TutorialConditionAnyclick>();
    Type::Register<TutorialConditionClickUI>();
    Type::Register<TutorialConditionCustomParameter>();
    Type::Register<TutorialConditionEntityDestroyed>();
    Type::Register<TutorialConditionEntityGot>();
    Type::Register<TutorialConditionEntityState>();
    Type::Register<TutorialConditionJobCheck>();
    Type::Register<TutorialConditionNoWindows>();
    Type::Register<TutorialConditionOnLevel>();
    Type::Register<TutorialConditionOnUnlocked>();
    Type::Register<TutorialConditionWindowClosed>();
    Type::Register<TutorialConditionWindowOpened>();
    Type::Register<TutorialConditionsOnItemCollected>();
    Type::Register<TutorialConditionsOnItemCount>();
    Type::Register<TutorialPrefabBuyItem>();
    Type::Register<TutorialPrefabJobCollect>();
    Type::Register<TutorialPrefabJobStart>();
    Type::Register<TutorialPrefabSpeedup>();
    Type::Register<TutorialStageDialog>();
    Type::Register<TutorialStageDialogClose>();
    Type::Register<TutrorialActionSkipOnPlatform>();
    Type::Register<UITraningAnimation>();
    Type::Register<UITutorialController>();
    Type::Register<UITutorialData>();
    Type::Register<UITutorialEntityIcon>();
    // UIData is a nested class with a registration of its own next to its owner's. Several owners
    // have a class of this name, and the qualifier tells them apart. UITutorialData, above, is a
    // separate class and not one of them.
    Type::Register<UITutorialEntityIcon::UIData>();
    Type::Register<UITutorialEntityPrefab>();
    Type::Register<UITutorialEntityPrefab::UIData>();
    Type::Register<UITutorialEntityView>();
    Type::Register<UITutorialHide>();
    Type::Register<UITutorialInstantComplete>();
    Type::Register<UITutorialInstantComplete::UIData>();
    Type::Register<UITutorialInterface>();
    Type::Register<UITutorialShow>();
    Type::Register<UITutorialSwitcher>();
    Type::Register<UITutorialText>();
    Type::Register<UITutorialText::UIData>();

    // Subscribing before the first scene puts these handlers in place before anything in that
    // scene can raise an event.
    Hooks::BeforeFirstScene(TutorialActionInterlock::SubscribeEvents);
    Hooks::BeforeFirstScene(TutorialActionSaveAllow::SubscribeEvents);
    // Each Reset is passed by name without an object, so it must be a static function. It can
    // therefore clear only what is reachable without an instance. A class that is given such
    // shared state later needs its own line here, because registering its type does not add one.
    Hooks::Reset(BubbleDialog::Reset);
    Hooks::Reset(TutorialActionAnimatedListArrow::Reset);
    Hooks::Reset(TutorialActionBlockWindow::Reset);
    Hooks::Reset(TutorialActionInterlock::Reset);
    Hooks::Reset(TutorialActionSaveAllow::Reset);
    Hooks::Reset(UITutorialController::Reset);
}

}  // namespace Tolvar::SDK
