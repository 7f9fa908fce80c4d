/*
 * Registers the classes for animals, vehicles, walking units and their looks with the type system,
 * and hands three static functions to the engine's hooks. The entity types are registered first;
 * RegisterSoundsTypes makes the same call, so a program that uses both reaches it twice. A new
 * unit class needs its own line in the list.
 */
#include "units/Types.h"

#include "engine/frame/Hooks.h"
#include "engine/types/Type.h"
#include "entities/Types.h"
#include "units/animals/AnimalBubble.h"
#include "units/animals/AnimalViews.h"
#include "units/animals/EntityAnimal.h"
#include "units/animals/EntityYard.h"
#include "units/appearance/FigureImage.h"
#include "units/appearance/MobPrefabPool.h"
#include "units/appearance/UnitAppearance2D.h"
#include "units/vehicles/Vehicle.h"
#include "units/vehicles/VehicleSounds.h"
#include "units/vehicles/VehicleViewController.h"
#include "units/walking/Approach.h"
#include "units/walking/TownUnit.h"
#include "units/walking/Unit.h"
#include "units/walking/UnitNodes.h"
#include "units/walking/UnitPathPosition.h"

namespace Tolvar::SDK {

void RegisterUnitTypes() {
    RegisterEntityTypes();
    Type::Register<AnimalBubble>();
    Type::Register<AnimalBubbleCreator>();
    Type::Register<AnimalViewController>();
    Type::Register<Approach>();
    Type::Register<CharacterPrefabs>();
    Type::Register<CustomMobUI>();
    Type::Register<EntityAnimal>();
    Type::Register<EntityYard>();
    Type::Register<FigureImage>();
    Type::Register<MobPrefabPool>();
    Type::Register<TimelineVehicleViewController>();
    Type::Register<TownUnit>();
    Type::Register<TriggerState>();
    Type::Register<TriggerStateNode>();
    Type::Register<Unit>();
    Type::Register<UnitAppearance2D>();
    Type::Register<UnitAppearance2DCar>();
    Type::Register<UnitAppearanceConfig>();
    Type::Register<UnitMove>();
    Type::Register<UnitMoveAround>();
    Type::Register<UnitPath>();
    Type::Register<UnitPathMono>();
    Type::Register<UnitPathPosition>();
    Type::Register<UnitStop>();
    Type::Register<UnitTurn>();
    Type::Register<UnitTurnNode>();
    Type::Register<Vehicle>();
    Type::Register<VehiclePath>();
    Type::Register<VehicleSounds>();
    Type::Register<VehicleViewController>();
    Type::Register<YardViewController>();

    // The functions are passed to the hooks here, not called.
    Hooks::BeforeFirstScene(EntityAnimal::SubscribeEvents);
    // The creator's set of yards is static and so outlasts its components. Without a reset,
    // AnimalBubbleCreator::Create would take a yard still in the set for one that has its bubble,
    // and skip it.
    Hooks::Reset(AnimalBubbleCreator::Reset);
    Hooks::Reset(MobPrefabPool::ResetPrefabPool);
}

}  // namespace Tolvar::SDK
