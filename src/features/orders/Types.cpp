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
#include "orders/windows/DeliveryOffers.h"
#include "orders/windows/UIEntityDeskOrder.h"
#include "orders/windows/UIOrderDetailPanel.h"
#include "orders/windows/UIOrdersInterface.h"
#include "orders/windows/UIRowOrders.h"
#include "progression/Types.h"

namespace Tolvar::SDK {

void RegisterOrdersTypes() {
    RegisterProgressionTypes();

    Type::Register<AchievementConditionMultidelivery>();
    Type::Register<CCDeliveryTaskGroup>();
    Type::Register<CCDeliveryTaskRow>();
    Type::Register<CargoTransportViewController>();
    Type::Register<ChestRewardViewController>();
    Type::Register<ChestViewController>();
    Type::Register<DeliveryBoxesViewController>();
    Type::Register<DeliveryBubble>();
    Type::Register<DeliveryBubbleController>();
    Type::Register<DeliveryRequestCountView>();
    Type::Register<DeliveryTransportViewController>();
    Type::Register<DeliveryViewController>();
    Type::Register<DriverViewController>();
    Type::Register<EntityDelivery>();
    Type::Register<EntityDeskDetailPanel>();
    Type::Register<EntityDeskOrderItem>();
    Type::Register<HelicopterViewController>();
    Type::Register<PresentBoxController>();
    Type::Register<QuestLogicFillOrders>();
    Type::Register<ShipViewController>();
    Type::Register<TaskChestViewController>();
    Type::Register<TutorialActionDeliveryCall>();
    Type::Register<TutorialActionInstantCompleteDelivery>();
    Type::Register<TutorialConditionBoardCollected>();
    Type::Register<TutorialConditionCargoArrived>();
    Type::Register<TutorialConditionVehicleStop>();
    Type::Register<UIDoubleDelivery>();
    Type::Register<UIEntityDeskOrder>();
    Type::Register<UIOrderDetailPanel>();
    Type::Register<UIOrderHelicopterSlider>();
    Type::Register<UIOrderItem>();
    Type::Register<UIOrdersInterface>();
    Type::Register<UIQuestProgressBar>();
    Type::Register<UIRowOrderItem>();
    Type::Register<UIRowOrderView>();
    Type::Register<UIRowOrders>();
    Type::Register<UISpeedUpMultiDelivery>();
    RegisterRetiredTransportStages();
}

}  // namespace Tolvar::SDK
