/*
 * Registers the town's classes with the type system. RegisterTownTypes first calls the
 * registration functions of the libraries it builds on, then those of its own transport, visitor
 * and zoo groups, and at the end lists the classes for roads, fences and buildings itself. The
 * roads also add two hooks, one that runs before the first scene and one for resets.
 */
#include "town/Types.h"

#include "characters/Types.h"
#include "construction/Types.h"
#include "engine/frame/Hooks.h"
#include "gathering/Types.h"
#include "land/Types.h"
#include "orders/Types.h"
#include "town/buildings/Balloons.h"
#include "town/buildings/BuildingViews.h"
#include "town/buildings/CityBillboard.h"
#include "town/buildings/ConstructionEventsController.h"
#include "town/buildings/PremiumBuilding.h"
#include "town/buildings/SmallEntities.h"
#include "town/fences/HouseFenceBuilder.h"
#include "town/fences/HouseFenceViewManager.h"
#include "town/roads/AchievementConditionRoadBuy.h"
#include "town/roads/QuestLogicLayRoad.h"
#include "town/roads/RoadEditing.h"
#include "town/roads/RoadKinds.h"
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

// Holds the classes for airplanes, the airport, the railway and its train, with their windows,
// tutorial steps and vehicle parts. Like the other lists here it is in alphabetical order, which
// makes a forgotten or doubled class easy to spot.
void RegisterTransportTypes() {
    Type::Register<AirplaneViewController>();
    Type::Register<AirportViewController>();
    Type::Register<Carriage>();
    Type::Register<EntityAirport>();
    Type::Register<EntityRailway>();
    Type::Register<EntityRailwayView>();
    Type::Register<EntityTrain>();
    Type::Register<EntityTrainView>();
    Type::Register<RailwayInformation>();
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

// Customers and tourists each have an entity and a spawner, so a new kind of visitor would bring
// both lines here.
void RegisterVisitorTypes() {
    Type::Register<CustomerSpawner>();
    Type::Register<EntityCustomer>();
    Type::Register<EntityTourist>();
    Type::Register<TouristsSpawner>();
}

}  // namespace

void RegisterTownTypes() {
    // These five calls cover whole libraries, so a program that calls RegisterTownTypes gets their
    // classes without calling these functions itself.
    RegisterLandTypes();
    RegisterConstructionTypes();
    RegisterGatheringTypes();
    RegisterOrdersTypes();
    RegisterCharactersTypes();
    RegisterTransportTypes();
    RegisterVisitorTypes();
    // The zoo has a registration function of its own, so a new zoo class belongs there and not in
    // the lists below.
    RegisterZooTypes();

    // Roads
    Type::Register<AchievementConditionRoadBuy>();
    Type::Register<HelpPath>();
    Type::Register<Highway>();
    Type::Register<HighwayFragment>();
    Type::Register<Path>();
    Type::Register<PathFragment>();
    Type::Register<QuestLogicLayRoad>();
    Type::Register<RoadBase>();
    Type::Register<RoadFlag>();
    Type::Register<RoadPoint>();
    Type::Register<RoadsBuildingController>();
    Type::Register<UIRoadEdit>();
    // The function is handed over, not called. RoadBase::SubscribeEvents therefore runs when the
    // hook does, not during the registration.
    Hooks::BeforeFirstScene(RoadBase::SubscribeEvents);
    // RoadBase::Reset is likewise only handed over here. Registering the class alone doesn't do
    // this, so a class with a static reset needs a line of this kind as well.
    Hooks::Reset(RoadBase::Reset);

    // Fences
    Type::Register<EntityFence>();
    Type::Register<FenceView>();
    Type::Register<HouseFence>();
    Type::Register<HouseFenceBuilder>();
    Type::Register<HouseFenceViewManager>();

    // Buildings
    Type::Register<BalloonBody>();
    // The balloon classes depend on one another. BalloonsController lists BalloonControllers, and
    // each of those may name a BalloonJoint and adds a BalloonBody if its object has none.
    Type::Register<BalloonController>();
    Type::Register<BalloonJoint>();
    Type::Register<BalloonsController>();
    Type::Register<CityBillboard>();
    Type::Register<CityBillboardRenamed>();
    Type::Register<ConstructionEventsController>();
    Type::Register<EntityCameraMask>();
    Type::Register<EntityCameraMover>();
    Type::Register<EntityCityBillboard>();
    Type::Register<EntityCutsceneSheep>();
    Type::Register<EntityPremiumBuilding>();
    Type::Register<EntityPremiumBuildingBubbleController>();
    Type::Register<EntityPremiumBuildingSceneBlocker>();
    Type::Register<EntityPremiumBuildingView>();
    Type::Register<EntitySubmarine>();
    Type::Register<StorageView>();
    // This class needs BalloonJoint from the list above, but works without the two balloon
    // controllers.
    Type::Register<TentBalloonRelease>();
    Type::Register<UfoAnimatorManager>();
    Type::Register<UIPopulationHint>();
}

}  // namespace Tolvar::SDK
