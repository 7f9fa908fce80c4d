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
#include "progression/Types.h"

namespace Tolvar::SDK {

void RegisterInteriorTypes() {
    RegisterProgressionTypes();
    Type::Register<InteriorController>();
    Type::Register<RoomData>();
    Type::Register<RoomDatabase>();
    Type::Register<RoomProgressCompensator>();
    Type::Register<RoomTargetSetter>();
    Type::Register<RoomTargetUncompletedSetter>();
    Type::Register<RoomUnlocker>();
    Type::Register<TutorialActionEnterRoom>();
    Type::Register<TutorialActionOpenRoomVariant>();
    Type::Register<TutorialActionUnlockRoom>();
    Type::Register<TutorialConditionWaitFinishRoom>();
    Type::Register<TutorialConditionWaitOpenRoomStage>();
    Type::Register<TutorialConditionWaitOpenRoomVariant>();
    Type::Register<TutorialConditionWaitPickRoomVariant>();
    Type::Register<TutorialConditionWaitRoomProgress>();
    Type::Register<TutorialConditionWaitSelectVariant>();
    Type::Register<VCRoomRemaster>();

    Hooks::BeforeFirstScene(Interior::AdEvents::SubscribeEvents);
    Hooks::Reset(InteriorViewController::Reset);
}

}  // namespace Tolvar::SDK
