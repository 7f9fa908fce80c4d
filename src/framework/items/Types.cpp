/*
 * Makes the item types known to the type system and connects the item systems to the life cycle of
 * the program. The types are registered at once, while the start and reset functions are only
 * handed to Hooks, which calls them later.
 */
#include "items/Types.h"

#include "engine/frame/Hooks.h"
#include "items/experience/PlayerExperience.h"
#include "items/experience/UnlockConditionLevel.h"
#include "items/goods/BillingEvents.h"
#include "items/goods/BundleDataBilling.h"
#include "items/goods/GoodsController.h"
#include "items/goods/GoodsData.h"
#include "items/goods/PlayerPurchases.h"
#include "items/goods/PlayerValue.h"
#include "items/goods/StandInStore.h"
#include "items/inventory/ExternalStorageManager.h"
#include "items/inventory/ItemConditions.h"
#include "items/inventory/ItemNodes.h"
#include "items/inventory/ItemTargets.h"
#include "items/inventory/ItemTaskLock.h"
#include "items/inventory/PlayerItems.h"
#include "items/inventory/VCRedistributeItems.h"
#include "items/payment/GamePricing.h"
#include "items/payment/ItemEvents.h"
#include "items/payment/Payment.h"
#include "items/records/ItemDatabase.h"
#include "items/regeneration/ItemRegenerators.h"
#include "items/regeneration/RenewableItemManager.h"
#include "items/tasks/TaskGroup.h"
#include "items/tasks/Tasks.h"
#include "items/triggers/PlayerTriggers.h"
#include "items/triggers/TriggerData.h"
#include "player/Types.h"

namespace Tolvar::SDK {

// A class may need an entry in the type list, a hook or both. TaskData has a registration and two
// hooks, whereas Payment and ExternalStorageManager appear only with a reset hook.
void RegisterItemTypes() {
    // Brings in the player types ahead of the item types, so a caller of this function needs no
    // separate call for them.
    RegisterPlayerTypes();
    // The list is sorted by name, with capitals before small letters, which is why the TC types
    // precede TaskData.
    Type::Register<AddItem>();
    Type::Register<AddItemNode>();
    Type::Register<BundleDataBilling>();
    Type::Register<ConditionCollectItem>();
    Type::Register<ConditionSpendItem>();
    Type::Register<GamePricing>();
    Type::Register<GoodsData>();
    Type::Register<GoodsDatabase>();
    Type::Register<ItemData>();
    Type::Register<ItemDatabase>();
    Type::Register<ItemRegenerators>();
    Type::Register<ItemTargets>();
    Type::Register<ItemTaskLock>();
    Type::Register<PlayerExperience>();
    Type::Register<PlayerItems>();
    Type::Register<PlayerPurchases>();
    Type::Register<PlayerTriggers>();
    Type::Register<PlayerValue>();
    Type::Register<PremadeQuest>();
    Type::Register<RemoveItems>();
    Type::Register<RenewableItem>();
    Type::Register<RenewableItemManager>();
    Type::Register<RenewableItemWithNotification>();
    Type::Register<StandInStore>();
    Type::Register<TCAddItem>();
    Type::Register<TCCallGenerator>();
    Type::Register<TCStartEffect>();
    Type::Register<TaskData>();
    Type::Register<TaskDatabase>();
    Type::Register<TaskGroup>();
    Type::Register<Tasks>();
    Type::Register<TimeoutUpkeep>();
    Type::Register<TimerUpkeep>();
    Type::Register<TriggerData>();
    Type::Register<TriggerDatabase>();
    Type::Register<UnlockConditionLevel>();
    Type::Register<VCRedistributeItems>();

    // These lines pass the functions themselves and don't call them. A function given to
    // AfterFirstScene must not be relied on before that point, so the event subscriptions of
    // ItemEvents, TaskData and BillingEvents don't exist yet when this function returns.
    Hooks::AfterFirstScene(ItemEvents::SubscribeEvents);
    Hooks::Reset(Payment::Reset);
    Hooks::Reset(ExternalStorageManager::Reset);
    Hooks::AfterFirstScene(TaskData::SubscribeEvents);
    Hooks::Reset(TaskData::Reset);
    Hooks::AfterFirstScene(GoodsDatabase::Init);
    Hooks::AfterFirstScene(BillingEvents::SubscribeEvents);
    Hooks::Reset(GoodsController::Reset);
    Hooks::Reset(PlayerPurchases::Reset);
}

}  // namespace Tolvar::SDK
