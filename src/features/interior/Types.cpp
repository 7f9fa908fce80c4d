/*
 * Registers the types of the interior feature with the engine and hooks its static state into
 * start-up and reset. RegisterInteriorTypes first registers the progression types, then its own
 * list, and finally hands three functions to Hooks, to be run later. The list mixes model classes
 * such as InteriorController and RoomDatabase with windows, tutorial steps and quest logic.
 */
#include "interior/Types.h"

#include "engine/frame/Hooks.h"
#include "engine/types/Type.h"
#include "interior/rooms/InteriorController.h"
#include "interior/rooms/InteriorViewController.h"
#include "interior/rooms/RoomDatabase.h"
#include "interior/rooms/RoomRemaster.h"
#include "interior/rooms/RoomStages.h"
#include "interior/rooms/RoomStatistics.h"
#include "interior/rooms/RoomTargetSetter.h"
#include "interior/rooms/RoomUnlocker.h"
#include "interior/views/InteriorAtlas.h"
#include "interior/views/InteriorPositionTweener.h"
#include "interior/views/InteriorView.h"
#include "interior/views/InteriorViewSlot.h"
#include "interior/views/RoomBackgroundController.h"
#include "interior/views/RoomEffectsSpawner.h"
#include "interior/views/RoomViewStages.h"
#include "interior/views/SkippableInteriorController.h"
#include "interior/windows/InteriorBubble.h"
#include "interior/windows/InteriorBubbles.h"
#include "interior/windows/InteriorVariantHandle.h"
#include "interior/windows/InteriorVariants.h"
#include "interior/windows/InteriorVideoButtons.h"
#include "interior/windows/RoomSupplies.h"
#include "interior/windows/UIInteriorControlPanel.h"
#include "interior/windows/UIInteriorWindow.h"
#include "interior/windows/UIProgressPanel.h"
#include "interior/windows/UIRoomList.h"
#include "interior/windows/UISwapElement.h"
#include "progression/Types.h"

namespace Tolvar::SDK {

void RegisterInteriorTypes() {
    RegisterProgressionTypes();
    // The list is in alphabetical order, which makes a missing or doubled type easy to spot. Some
    // classes of the feature have no line: InteriorController makes its Room objects directly with
    // MakeShared, and InteriorViewController has nothing but static members.
    Type::Register<AchievementConditionRoomReward>();
    Type::Register<AnimatedButton>();
    Type::Register<DraggableIcon>();
    Type::Register<InteriorBubble>();
    Type::Register<InteriorBubbles>();
    // Its Describe exposes the field "level", the player level from which the interior is
    // available. Without a value from data, it stays at 7.
    Type::Register<InteriorController>();
    Type::Register<InteriorPositionTweener>();
    Type::Register<InteriorVariantHandle>();
    Type::Register<InteriorVariants>();
    Type::Register<InteriorVideoButton>();
    Type::Register<InteriorView>();
    Type::Register<InteriorViewSlot>();
    Type::Register<InteriorViewSlotTweened>();
    Type::Register<ItemVariantButton>();
    Type::Register<LoadingRoomScreen>();
    Type::Register<QuestLogicRoomProgress>();
    Type::Register<RoomBackgroundController>();
    Type::Register<RoomData>();
    Type::Register<RoomDatabase>();
    Type::Register<RoomEffectsSpawner>();
    Type::Register<RoomProgressCompensator>();
    Type::Register<RoomRewardDrop>();
    Type::Register<RoomScreenLayout>();
    Type::Register<RoomSupplies>();
    Type::Register<RoomTargetSetter>();
    Type::Register<RoomTargetUncompletedSetter>();
    Type::Register<RoomUnlocker>();
    Type::Register<SkippableInteriorController>();
    Type::Register<SoundInteriorController>();
    Type::Register<SpiteViewSlot>();
    Type::Register<TutorialActionEnterRoom>();
    Type::Register<TutorialActionOpenRoomVariant>();
    Type::Register<TutorialActionUnlockRoom>();
    Type::Register<TutorialConditionWaitFinishRoom>();
    Type::Register<TutorialConditionWaitOpenRoomStage>();
    Type::Register<TutorialConditionWaitOpenRoomVariant>();
    Type::Register<TutorialConditionWaitPickRoomVariant>();
    Type::Register<TutorialConditionWaitRoomLoad>();
    Type::Register<TutorialConditionWaitRoomProgress>();
    Type::Register<TutorialConditionWaitSelectVariant>();
    Type::Register<TutorialStageSetModeRoomBubble>();
    Type::Register<UIEntityRoomList>();
    Type::Register<UIInteriorControlPanel>();
    Type::Register<UIInteriorSelectVariantWindow>();
    Type::Register<UIInteriorWindow>();
    Type::Register<UIProgressPanel>();
    Type::Register<UIRoomDependentVideoButton>();
    Type::Register<UIRoomList>();
    Type::Register<UIRoomRewardHint>();
    Type::Register<UISwapElement>();
    Type::Register<VCRoomRemaster>();

    // SubscribeEvents is passed on, not called, so nothing is subscribed while the types are still
    // being registered.
    Hooks::BeforeFirstScene(Interior::AdEvents::SubscribeEvents);
    Hooks::Reset(InteriorAtlas::Reset);
    // The bubble mode and the screen are static and would outlive a reset. This function shows the
    // bubbles again and lets go of the old screen, without raising OnBubbleShowModeChange.
    Hooks::Reset(InteriorViewController::Reset);
}

}  // namespace Tolvar::SDK
