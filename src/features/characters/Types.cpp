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
#include "engine/frame/Hooks.h"
#include "progression/Types.h"

namespace Tolvar::SDK {

namespace {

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

    Hooks::BeforeFirstScene(EntityAvatar::SubscribeEvents);
    Hooks::Reset(EntityAvatar::ResetStatics);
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

void RegisterCharactersTypes() {
    RegisterProgressionTypes();
    RegisterAvatarTypes();
    RegisterMapEventTypes();
    RegisterDialogueTypes();
}

}  // namespace Tolvar::SDK
