/*
 * Registers the types of the orders feature, from boards, chests and cargo to the casino, the
 * daily bonus and their windows, with the type system. One call runs through a fixed list, with
 * the progression types before it and the retired transport stages after it. It keeps no record of
 * having run, so nothing here stops a second call from registering everything again.
 */
#include "orders/Types.h"

#include "orders/boards/CargoTransport.h"
#include "orders/boards/CargoVehicles.h"
#include "orders/boards/Chests.h"
#include "orders/boards/DeliveryBubble.h"
#include "orders/boards/DeliveryComponents.h"
#include "orders/boards/DeliveryStages.h"
#include "orders/boards/DeliveryTransport.h"
#include "orders/boards/DeliveryViews.h"
#include "orders/boards/DriverViewController.h"
#include "orders/boards/EntityDelivery.h"
#include "orders/boards/RetiredStages.h"
#include "orders/boards/TaskChest.h"
#include "orders/casino/CasinoStages.h"
#include "orders/casino/EntityCasino.h"
#include "orders/casino/EntityCasinoView.h"
#include "orders/casino/RouletteBarbViewController.h"
#include "orders/casino/UIRoulette.h"
#include "orders/daily/EntityDailyView.h"
#include "orders/daily/UIDailyBonus.h"
#include "orders/windows/DeliveryOffers.h"
#include "orders/windows/UIEntityDeskOrder.h"
#include "orders/windows/UIOrderDetailPanel.h"
#include "orders/windows/UIOrdersInterface.h"
#include "orders/windows/UIRowOrders.h"
#include "progression/Types.h"

namespace Tolvar::SDK {

void RegisterOrdersTypes() {
    // Callers that register the orders types get the progression types with them, and get them
    // first.
    RegisterProgressionTypes();

    // The list is kept by hand and sorted by name, with capitals before small letters, which is
    // why CCDeliveryTaskGroup precedes CargoTransportViewController. A new type needs its header
    // above and its own line here.
    Type::Register<AchievementConditionCasinoReward>();
    Type::Register<AchievementConditionMultidelivery>();
    Type::Register<CCDeliveryTaskGroup>();
    Type::Register<CCDeliveryTaskRow>();
    Type::Register<CargoTransportViewController>();
    Type::Register<CasinoTaskRewardGenerator>();
    Type::Register<CasinoWeightedReward>();
    Type::Register<CasinoWeightedRewardGenerator>();
    Type::Register<ChestRewardViewController>();
    Type::Register<ChestViewController>();
    // These types are sorted by their qualified names, so they stand together before the Delivery
    // types.
    Type::Register<DailyBonus::EntityDaily>();
    Type::Register<DailyBonus::EntityDailyView>();
    Type::Register<DailyBonus::UIDailyBonus>();
    Type::Register<DailyBonus::UiDailyRewardPrefab>();
    Type::Register<DeliveryBoxesViewController>();
    Type::Register<DeliveryBubble>();
    Type::Register<DeliveryBubbleController>();
    Type::Register<DeliveryRequestCountView>();
    Type::Register<DeliveryTransportViewController>();
    Type::Register<DeliveryViewController>();
    Type::Register<DriverViewController>();
    Type::Register<EntityCasino>();
    Type::Register<EntityCasinoView>();
    Type::Register<EntityDelivery>();
    Type::Register<EntityDeskDetailPanel>();
    Type::Register<EntityDeskOrderItem>();
    Type::Register<HelicopterViewController>();
    Type::Register<LookDown>();
    Type::Register<PresentBoxController>();
    Type::Register<PriceItemView>();
    // Quest, achievement and tutorial types that deal with orders have their place in this list
    // too, among the views and entities.
    Type::Register<QuestLogicFillOrders>();
    Type::Register<RouletteBarbViewController>();
    Type::Register<RouletteVIPIndikator>();
    Type::Register<ShipViewController>();
    Type::Register<TaskChestViewController>();
    Type::Register<TutorialActionDeliveryCall>();
    Type::Register<TutorialActionInstantCompleteDelivery>();
    Type::Register<TutorialConditionBoardCollected>();
    Type::Register<TutorialConditionCargoArrived>();
    Type::Register<TutorialConditionVehicleStop>();
    Type::Register<TutorialPresetRouletteReward>();
    Type::Register<UIDoubleDelivery>();
    Type::Register<UIEntityDeskOrder>();
    Type::Register<UIOrderDetailPanel>();
    Type::Register<UIOrderHelicopterSlider>();
    Type::Register<UIOrderItem>();
    Type::Register<UIOrdersInterface>();
    Type::Register<UIQuestProgressBar>();
    Type::Register<UIRoulette>();
    Type::Register<UIRouletteSector>();
    Type::Register<UIRowOrderItem>();
    Type::Register<UIRowOrderView>();
    Type::Register<UIRowOrders>();
    Type::Register<UISpeedUpMultiDelivery>();
    // These types are registered by a function of their own and don't appear in the list above.
    RegisterRetiredTransportStages();
}

}  // namespace Tolvar::SDK
