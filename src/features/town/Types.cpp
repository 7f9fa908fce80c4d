#include "town/Types.h"

#include "characters/Types.h"
#include "construction/Types.h"
#include "gathering/Types.h"
#include "land/Types.h"
#include "orders/Types.h"
#include "town/transport/AirportViews.h"
#include "town/transport/EntityAirport.h"
#include "town/transport/EntityRailway.h"
#include "town/transport/EntityTrain.h"
#include "town/transport/RailwayViews.h"
#include "town/transport/SpeedUpWindows.h"
#include "town/transport/Train.h"
#include "town/transport/TransportStages.h"
#include "town/transport/UIAirplane.h"
#include "town/transport/UIDoubleRewardTrain.h"
#include "town/transport/VehicleParts.h"
#include "town/visitors/CustomerSpawner.h"
#include "town/visitors/EntityCustomer.h"
#include "town/visitors/EntityTourist.h"
#include "town/visitors/TouristsSpawner.h"
#include "town/zoo/ZooTypes.h"

namespace Tolvar::SDK {

namespace {

void RegisterTransportTypes() {
    Type::Register<AirplaneViewController>();
    Type::Register<AirportViewController>();
    Type::Register<Carriage>();
    Type::Register<EntityAirport>();
    Type::Register<EntityRailway>();
    Type::Register<EntityRailwayView>();
    Type::Register<EntityTrain>();
    Type::Register<EntityTrainView>();
    Type::Register<Train>();
    Type::Register<TutorialActionStartShip>();
    Type::Register<TutorialConditionTrainArrived>();
    Type::Register<TutorialConditionTrainTakeReward>();
    Type::Register<UIAirplane>();
    Type::Register<UIAirplaneTimerPanel>();
    Type::Register<UIDoubleRewardTrain>();
    Type::Register<UISpeedUpAirplane>();
    Type::Register<UISpeedUpTrain>();
    Type::Register<VehicleMaterialSwapper>();
    Type::Register<VehicleSound>();
    Type::Register<VehicleViewControllerAnimator>();
}

void RegisterVisitorTypes() {
    Type::Register<CustomerSpawner>();
    Type::Register<EntityCustomer>();
    Type::Register<EntityTourist>();
    Type::Register<TouristsSpawner>();
}

}  // namespace

void RegisterTownTypes() {
    RegisterLandTypes();
    RegisterConstructionTypes();
    RegisterGatheringTypes();
    RegisterOrdersTypes();
    RegisterCharactersTypes();
    RegisterTransportTypes();
    RegisterVisitorTypes();
    RegisterZooTypes();
}

}  // namespace Tolvar::SDK
