#include "items/Types.h"

#include "engine/frame/Hooks.h"
#include "items/experience/PlayerExperience.h"
#include "items/experience/UnlockConditionLevel.h"
#include "items/inventory/ExternalStorageManager.h"
#include "items/inventory/ItemTargets.h"
#include "items/inventory/ItemTaskLock.h"
#include "items/inventory/PlayerItems.h"
#include "items/payment/GamePricing.h"
#include "items/payment/ItemEvents.h"
#include "items/payment/Payment.h"
#include "items/records/ItemDatabase.h"
#include "items/regeneration/ItemRegenerators.h"
#include "items/tasks/TaskGroup.h"
#include "items/tasks/Tasks.h"
#include "player/Types.h"

namespace Tolvar::SDK {

void RegisterItemTypes() {
    RegisterPlayerTypes();
    Type::Register<GamePricing>();
    Type::Register<ItemData>();
    Type::Register<ItemDatabase>();
    Type::Register<ItemRegenerators>();
    Type::Register<ItemTargets>();
    Type::Register<ItemTaskLock>();
    Type::Register<PlayerExperience>();
    Type::Register<PlayerItems>();
    Type::Register<PremadeQuest>();
    Type::Register<TaskData>();
    Type::Register<TaskDatabase>();
    Type::Register<TaskGroup>();
    Type::Register<Tasks>();
    Type::Register<TimeoutUpkeep>();
    Type::Register<TimerUpkeep>();
    Type::Register<UnlockConditionLevel>();

    Hooks::AfterFirstScene(ItemEvents::SubscribeEvents);
    Hooks::Reset(Payment::Reset);
    Hooks::Reset(ExternalStorageManager::Reset);
    Hooks::AfterFirstScene(TaskData::SubscribeEvents);
    Hooks::Reset(TaskData::Reset);
}

}  // namespace Tolvar::SDK
