/*
 * Makes the character classes known to the engine's type registry and attaches the hooks that some
 * of them need. RegisterCharactersTypes is the single way in: the five group functions sit in an
 * unnamed namespace and can't be called from other source files. A group first registers its
 * classes and then, if it has any, hands static functions to Hooks. What a type is called and
 * which fields it exposes is decided in the class itself, as the Describe methods of EntityAvatar
 * and the avatar stages show. The lists are sorted by class name, so a missing or doubled entry is
 * easy to spot.
 */
#include "characters/Types.h"

#include "characters/avatar/AvatarStages.h"
#include "characters/avatar/EntityAvatar.h"
#include "characters/avatar/EntityAvatarView.h"
#include "characters/avatar/EntityAvatarViewController.h"
#include "characters/avatar/EventInteraction.h"
#include "characters/avatar/InteractionBubbles.h"
#include "characters/avatar/JoystickGUI.h"
#include "characters/avatar/UIEntityAvatar.h"
#include "characters/dialogue/ActorNodes.h"
#include "characters/dialogue/ChoiceConditions.h"
#include "characters/dialogue/DialoguePresenter.h"
#include "characters/events/EventAppearance.h"
#include "characters/events/EventGUIHider.h"
#include "characters/events/EventsController.h"
#include "characters/events/MapEventConditions.h"
#include "characters/events/MapEventNodes.h"
#include "characters/events/MapEventStages.h"
#include "characters/events/QuestLogicEvent.h"
#include "characters/people/CitizenSpawner.h"
#include "characters/people/CustomerBubbleCreator.h"
#include "characters/people/EntityCitizen.h"
#include "characters/people/NPCStages.h"
#include "characters/people/TaskObjectives.h"
#include "characters/people/UIMobsInterface.h"
#include "characters/people/UnitStages.h"
#include "characters/pets/EntityCompanion.h"
#include "characters/pets/MetricIndicator.h"
#include "characters/pets/MetricsState.h"
#include "characters/pets/MetricsViewController.h"
#include "characters/pets/RewardStates.h"
#include "characters/pets/RewardViewControllers.h"
#include "characters/pets/UICompanionMetrics.h"
#include "characters/pets/UICompanionRewards.h"
#include "characters/pets/UICompanionRouter.h"
#include "engine/frame/Hooks.h"
#include "progression/Types.h"

namespace Tolvar::SDK {

namespace {

void RegisterPeopleTypes() {
    Type::Register<CitizenSpawner>();
    Type::Register<EntityCitizen>();
    Type::Register<EntityNPC>();
    Type::Register<QuestFeedMobsQueue>();
    Type::Register<QuestLogicAchievementCollect>();
    Type::Register<QuestLogicCompleteTasks>();
    Type::Register<QuestLogicDoAchievement>();
    Type::Register<TutorialActionGiveQuest>();
    Type::Register<TutorialActionMove>();
    Type::Register<TutorialActionMovePath>();
    Type::Register<TutorialActionNPCResetQuest>();
    Type::Register<TutorialActionNPCStopMove>();
    Type::Register<TutorialActionReverseUnit>();
    Type::Register<TutorialActionUnitNavigation>();
    Type::Register<TutorialActionUnitSpeed>();
    Type::Register<TutorialConditionCitizenQuestDone>();
    Type::Register<TutorialConditionQuestDone>();
    Type::Register<UIMobsInterface>();

    // Only the function is handed over. It isn't called on this line, so registration itself
    // subscribes nothing for EntityCitizen.
    Hooks::BeforeFirstScene(EntityCitizen::SubscribeEvents);
    // CustomerBubbleCreator has no registration above and takes part only through this hook. It
    // belongs to the point after the first scene, unlike the subscription before it, so the two
    // can't share one hook.
    Hooks::AfterFirstScene(CustomerBubbleCreator::Init);
    Hooks::Reset(EntityCitizen::Reset);
}

// This group consists of registrations alone. A companion class that starts to keep static data
// would need a Hooks::Reset here, as the avatar group has.
void RegisterPetTypes() {
    Type::Register<DailyRewardState>();
    Type::Register<DailyRewardViewController>();
    Type::Register<EntityCompanion>();
    Type::Register<MetricIndicator>();
    Type::Register<MetricSettings>();
    Type::Register<MetricsState>();
    Type::Register<MetricsViewController>();
    Type::Register<RewardState>();
    Type::Register<RewardViewController>();
    Type::Register<SelectableItemPrefab>();
    Type::Register<UICompanionDailyRewards>();
    Type::Register<UICompanionMetrics>();
    Type::Register<UICompanionRewards>();
    Type::Register<UICompanionRouter>();
}

// EntityAvatarManager and AvatarIntermediaryController have only static members, so they have no
// entry in this list.
void RegisterAvatarTypes() {
    Type::Register<AvatarIsControlled>();
    Type::Register<BubbleCancelInteract>();
    Type::Register<BubbleInteract>();
    Type::Register<BubbleInteractByType>();
    Type::Register<ClickEventActivator>();
    Type::Register<EntityAvatar>();
    Type::Register<EntityAvatarView>();
    Type::Register<EntityAvatarViewController>();
    Type::Register<EventInteractionAnimator>();
    Type::Register<EventInteractionHandle>();
    Type::Register<InteractionAnimatorEntity>();
    Type::Register<InteractionAnimatorTag>();
    Type::Register<JoystickGUI>();
    Type::Register<SpawnPoint>();
    Type::Register<TutorialActionChangeAvatar>();
    Type::Register<TutorialConditionAvatarInteraction>();
    Type::Register<UIEntityAvatar>();

    // SubscribeEvents does no more than add ResetStatics to Player::OnUnload. The queue and the
    // common price are therefore emptied both at a profile unload and through the reset hook
    // below; clearing empty lists again has no effect.
    Hooks::BeforeFirstScene(EntityAvatar::SubscribeEvents);
    // The queue and the common price must be emptied together. Clearing one alone would leave
    // prices reserved for no target, or targets whose removal subtracts a price that is no longer
    // in the sum.
    Hooks::Reset(EntityAvatar::ResetStatics);
    // After this, EntityAvatar::Instance returns null until an avatar has run Init again. It
    // touches other data than ResetStatics, so the order of the two doesn't matter.
    Hooks::Reset(EntityAvatarManager::Reset);
}

void RegisterMapEventTypes() {
    Type::Register<Cancelable>();
    Type::Register<ConditionDoorGotQuest>();
    Type::Register<ConditionEventComplete>();
    Type::Register<ConditionEventFlag>();
    Type::Register<ConditionEventPage>();
    Type::Register<ConditionGotEventQuest>();
    Type::Register<EventAppearance>();
    Type::Register<EventAppearancePop>();
    Type::Register<EventGUIHider>();
    Type::Register<EventPage>();
    Type::Register<EventProvider>();
    Type::Register<EventQuestHandle>();
    Type::Register<EventsController>();
    Type::Register<GotQuest>();
    Type::Register<MapEvent>();
    Type::Register<QuestLogicEnterScene>();
    Type::Register<QuestLogicEvent>();
    Type::Register<TutorialActionSelectEvent>();
    Type::Register<TutorialConditionEvent>();
}

void RegisterDialogueTypes() {
    Type::Register<ActorPosition>();
    Type::Register<ActorPositionDefault>();
    Type::Register<ActorPositionRelative>();
    Type::Register<ActorPositionTransition>();
    Type::Register<ActorSetActive>();
    Type::Register<ActorSetExpression>();
    Type::Register<ActorSetName>();
    Type::Register<ActorSetPosition>();
    Type::Register<ActorSetVisible>();
    Type::Register<AdRequired>();
    Type::Register<AnimatedDialogueActor>();
    Type::Register<ChoiceMade>();
    Type::Register<DialogueOption>();
    Type::Register<DialoguePresenter>();
    Type::Register<ItemRequired>();
    Type::Register<NodeSettings>();
    Type::Register<WaitForInput>();

    Hooks::BeforeFirstScene(NodeSettings::SubscribeEvents);
}

}  // namespace

// A group function added above has no effect until it is called from here.
void RegisterCharactersTypes() {
    // The tutorial stages in the groups below derive from TutorialCondition and TutorialAction,
    // which belong to progression.
    RegisterProgressionTypes();
    RegisterPeopleTypes();
    RegisterPetTypes();
    RegisterAvatarTypes();
    RegisterMapEventTypes();
    RegisterDialogueTypes();
}

}  // namespace Tolvar::SDK
