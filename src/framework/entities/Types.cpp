/*
 * Announces the entity layer to the engine at startup. One function registers the world types,
 * then the entity classes, and finally hands over callbacks that set up or reset shared state
 * around the first scene and on a reset. It creates no entities and keeps no state of its own. A
 * new entity class needs two edits here: its header among the includes, unless one of them already
 * brings it in, and a line in the list.
 */
#include "entities/Types.h"

#include "engine/frame/Hooks.h"
#include "entities/base/EntityTemporary.h"
#include "entities/base/EntityZoneHider.h"
#include "entities/building/BuildEvents.h"
#include "entities/building/BuildViewController.h"
#include "entities/building/CCBuildingData.h"
#include "entities/building/EntityBuilder.h"
#include "entities/building/TentSpawner.h"
#include "entities/building/TentTapeViewController.h"
#include "entities/building/TentViewController.h"
#include "entities/components/CCCitizenTarget.h"
#include "entities/components/CCOutLock.h"
#include "entities/map/ComponentMapObject.h"
#include "entities/map/ExShow.h"
#include "entities/map/NodeCheckers.h"
#include "entities/migrations/EntityReactors.h"
#include "entities/migrations/VCUpdateEntityStorage.h"
#include "entities/population/ComponentPopulations.h"
#include "entities/population/Population.h"
#include "entities/production/ComponentJobQueue.h"
#include "entities/production/EntityFarm.h"
#include "entities/production/EntityFarmViewPrefab.h"
#include "entities/production/EntityProducer.h"
#include "entities/production/ItemTableController.h"
#include "entities/production/ProducerViewController.h"
#include "entities/registry/EntitiesTransfer.h"
#include "entities/registry/EntityNodes.h"
#include "entities/registry/PlayerEntities.h"
#include "entities/repair/CCRepairableView.h"
#include "entities/repair/ComponentRepairable.h"
#include "entities/repair/RepairableViewController.h"
#include "entities/shop/ComponentShop.h"
#include "entities/shop/NewsReport.h"
#include "entities/upgrades/ComponentUpgrades.h"
#include "entities/upgrades/UpgradeKinds.h"
#include "entities/views/ComponentAnimator.h"
#include "entities/views/EntityObstacleGenerator.h"
#include "entities/views/EntityStateViewController.h"
#include "entities/views/SetIconAsSprite.h"
#include "entities/windows/EntityGUIManager.h"
#include "world/Types.h"

namespace Tolvar::SDK {

// Call this once. The function keeps no record of earlier calls, so a second one would hand over
// the same types and callbacks again.
void RegisterEntityTypes() {
    // The world layer goes first because entity classes build on it: EntityBase, for example,
    // implements IGotEntrance from the world headers. Callers therefore need no separate call for
    // the world types.
    RegisterWorldTypes();
    // The class is a template argument, so a misspelt name or a missing include stops the build. A
    // class that is left out of the list causes no compile error here, so check the list whenever
    // a class is added or renamed.
    Type::Register<BuilderTentViewController>();
    Type::Register<BuildViewController>();
    Type::Register<CCBuildingData>();
    Type::Register<CCCitizenTarget>();
    Type::Register<CCOutLock>();
    Type::Register<CCRepairable>();
    Type::Register<CCRepairableTentView>();
    Type::Register<CCRepairableView>();
    Type::Register<ComponentJobQueue>();
    Type::Register<ComponentMapObject>();
    Type::Register<ComponentPopulations>();
    Type::Register<ComponentRepairable>();
    Type::Register<ComponentShop>();
    Type::Register<ComponentUpgrades>();
    Type::Register<EntitiesData>();
    Type::Register<EntitiesShowDefault>();
    Type::Register<EntitiesShowFromViewport>();
    Type::Register<EntitiesTransfer>();
    Type::Register<EntityBase>();
    Type::Register<EntityBuilder>();
    Type::Register<EntityBusiness>();
    Type::Register<EntityData>();
    Type::Register<EntityDatabase>();
    Type::Register<EntityFarm>();
    Type::Register<EntityFarmView>();
    Type::Register<EntityFarmViewAnim>();
    Type::Register<EntityFarmViewPrefab>();
    Type::Register<EntityGet>();
    Type::Register<EntityGetNode>();
    Type::Register<EntityGetView>();
    Type::Register<EntityGetViewNode>();
    Type::Register<EntityGUIManager>();
    Type::Register<EntityHouse>();
    Type::Register<EntityObstacleGenerator>();
    Type::Register<EntityPremiumSceneSwitcher>();
    Type::Register<EntityProducer>();
    Type::Register<EntityTemporary>();
    Type::Register<EntityView>();
    Type::Register<EntityZoneHider>();
    Type::Register<FactoryViewController>();
    Type::Register<ItemTableAnimated>();
    Type::Register<ItemTableController>();
    Type::Register<MapObject>();
    Type::Register<NodeCheckerCategory>();
    Type::Register<NodeCheckerFree>();
    Type::Register<NodeCheckerSafety>();
    Type::Register<NodeCheckers>();
    Type::Register<NodeCheckerTag>();
    Type::Register<PlayerEntities>();
    Type::Register<Population>();
    Type::Register<ProducerViewController>();
    Type::Register<RepairableViewController>();
    Type::Register<RepairableViewModeController>();
    Type::Register<SetIconAsSprite>();
    Type::Register<TableItem>();
    Type::Register<TentPrefabController>();
    Type::Register<TentSpawner>();
    Type::Register<TentTapeViewController>();
    Type::Register<TentViewController>();
    // The list is only roughly alphabetical, and this class and the next stand apart from their
    // neighbours by name. Search the whole list before adding a line, so that no class is
    // registered twice.
    Type::Register<ComponentAnimator>();
    Type::Register<EntityStateViewController>();
    Type::Register<UpgradeIncreasePrice>();
    Type::Register<UpgradeMultiplyRecipeTime>();
    Type::Register<UpgradeRecipeExp>();
    Type::Register<UpgradeRecipeIncome>();
    Type::Register<UpgradeSceneSwitch>();
    Type::Register<VCFreeArea>();
    Type::Register<VCRepositionEntities>();
    Type::Register<VCResetEntities>();
    Type::Register<VCResetStates>();
    Type::Register<VCUpdateEntityStorage>();

    // The functions are passed without being called, and no object goes with them, so they must be
    // static or free functions.
    Hooks::BeforeFirstScene(CCRepairableController::Init);
    Hooks::BeforeFirstScene(ComponentRepairableData::Init);
    Hooks::AfterFirstScene(BuildEvents::SubscribeEvents);
    Hooks::AfterFirstScene(NewsReport::Init);
    // Both repair classes that have an Init hook above also have a reset hook here, in the same
    // order. Keep the two groups in step when one of these classes changes. ExShow has only a
    // reset hook.
    Hooks::Reset(CCRepairableController::Preparing);
    Hooks::Reset(ComponentRepairableData::ClearRegister);
    Hooks::Reset(ExShow::Reset);
}

}  // namespace Tolvar::SDK
