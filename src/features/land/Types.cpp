/*
 * Makes the types of the land feature known to the type system and attaches its static functions
 * to the start and reset of the application. One call of RegisterLandTypes does both, beginning
 * with the progression types on which it builds. The functions handed to Hooks are passed by
 * address, so none of them runs during registration. They fall into three groups: before the first
 * scene, after it, and at a reset.
 */
#include "land/Types.h"

#include "engine/frame/Hooks.h"
#include "engine/types/TypeBuilder.h"
#include "land/areas/Area.h"
#include "land/areas/AreaAccess.h"
#include "land/areas/AreaBorders.h"
#include "land/areas/AreaDecorElement.h"
#include "land/areas/AreaFollowers.h"
#include "land/areas/AreaLocking.h"
#include "land/areas/AreaManager.h"
#include "land/areas/AreaMeshes.h"
#include "land/areas/AreaPrefabs.h"
#include "land/areas/AreaRules.h"
#include "land/areas/AreaSavedata.h"
#include "land/areas/AreaSelectionGUI.h"
#include "land/areas/AreaStages.h"
#include "land/areas/TilemapAreaController.h"
#include "land/areas/ZoneProgressAnimation.h"
#include "land/creatures/AreaCreatures.h"
#include "land/locking/LockMasks.h"
#include "land/locking/MapLockedObject.h"
#include "land/locking/MapLocking.h"
#include "land/locking/MapLockingNavigation.h"
#include "land/locking/ObjectHandles.h"
#include "land/locking/Unlockers.h"
#include "land/overlays/FogMask.h"
#include "land/overlays/LockOverlays.h"
#include "progression/Types.h"

namespace Tolvar::SDK {

void RegisterLandTypes() {
    // This call covers the progression types, so a caller of RegisterLandTypes needn't register
    // them separately. They are in place before the first land type follows.
    RegisterProgressionTypes();

    // The list is alphabetical, with nested types directly after their owner, which makes a
    // missing or doubled entry easy to spot. A new type needs a line of its own here and the
    // header that defines it above.
    Type::Register<AchievementConditionBuyArea>();
    Type::Register<Area>();
    Type::Register<AreaBorder>();
    // Nested types are listed separately from AreaBorder, since naming the outer type in a
    // template argument doesn't name those inside it.
    Type::Register<AreaBorder::DestroyComponent>();
    Type::Register<AreaBorder::Fence>();
    Type::Register<AreaBorder::Object>();
    Type::Register<AreaBorder::SetValue>();
    Type::Register<AreaBorderBillboard>();
    Type::Register<AreaBorderFence>();
    Type::Register<AreaDecorElement>();
    Type::Register<AreaEntitiesHider>();
    Type::Register<AreaInfoByOrder>();
    Type::Register<AreaInfoBySize>();
    Type::Register<AreaLocking>();
    Type::Register<AreaManager>();
    Type::Register<AreaMobGenerator>();
    Type::Register<AreaObstacleGenerator>();
    Type::Register<AreaOverlay>();
    Type::Register<AreaPrefabBorders>();
    Type::Register<AreaPrefabPlane>();
    Type::Register<AreaPrefabTag>();
    Type::Register<AreaSavedata>();
    Type::Register<AreaSelection>();
    Type::Register<AreaSelectionGUI>();
    Type::Register<AreaShadow>();
    Type::Register<AreaSounds>();
    Type::Register<AreaTilemap>();
    Type::Register<AreaTilemap::Default>();
    Type::Register<AreaTilemap::Particles>();
    Type::Register<AreaTilemap::TileAnimation>();
    Type::Register<ComponentToggler>();
    Type::Register<EntityAreaAnimal>();
    Type::Register<EntityAreaAnimalSpawner>();
    Type::Register<EntityAreaCleaner>();
    Type::Register<EntityCategoryFilter>();
    Type::Register<EntityHandle>();
    Type::Register<EntityLocked>();
    Type::Register<EntityMower>();
    Type::Register<FogMask>();
    Type::Register<GroupedUnlocking>();
    Type::Register<MapAreaMask>();
    Type::Register<MapColliderHandle>();
    Type::Register<MapCompositeMask>();
    Type::Register<MapLockedObject>();
    Type::Register<MapLocking>();
    Type::Register<MapLockingNavigation>();
    Type::Register<MapLockingTilemap>();
    // These three share their short names with the types nested in AreaTilemap but are distinct
    // from them, so both sets are registered and the qualifier is essential.
    Type::Register<MapLockingTilemap::Default>();
    Type::Register<MapLockingTilemap::Particles>();
    Type::Register<MapLockingTilemap::TileAnimation>();
    Type::Register<MapNavigationMask>();
    Type::Register<MapUnlocker>();
    Type::Register<MapUnlocker::Group>();
    Type::Register<MapUnlocker::ListProvider>();
    Type::Register<MapUnlocker::RectProvider>();
    Type::Register<MapWalkableMask>();
    Type::Register<ModeSwitcherArea>();
    Type::Register<NodeCheckerArea>();
    Type::Register<QuestLogicBuyArea>();
    Type::Register<SpriteAnimation>();
    Type::Register<SpriteFourDirectional>();
    Type::Register<SpriteRandom>();
    Type::Register<SpriteRandomDirectional>();
    Type::Register<SpriteSingle>();
    Type::Register<SpriteTwoDirectional>();
    Type::Register<TilemapAreaController>();
    Type::Register<TutorialActionOpenArea>();
    Type::Register<TutorialActionSetHighlight>();
    Type::Register<TutorialConditionAreaUnlocked>();
    Type::Register<VisibilityLocker>();
    Type::Register<VisibilityLocker::Tileset>();
    Type::Register<ZoneProgressAnimation>();
    Type::Register<ZoneProgressAnimationControl>();
    Type::Register<ZoneProgressAnimation_Dust>();

    // Area's handlers must be attached before the first scene. Otherwise a status change or a
    // player load during that scene would pass without updating the owned entities or refreshing
    // the areas.
    Hooks::BeforeFirstScene(Area::SubscribeEvents);
    Hooks::BeforeFirstScene(AreaManager::SubscribeEvents);
    Hooks::BeforeFirstScene(EventManager::OnLoadApp);
    Hooks::BeforeFirstScene(OpenLandProvider::Install);
    // This one waits until after the first scene, so the handlers attached by the hooks above are
    // already in place when it runs.
    Hooks::AfterFirstScene(AreaBubbleCreator::Init);
    // Area has static members, such as its events and the list of a running batch, which outlive
    // the objects of a scene. Destroying the areas therefore doesn't reset them.
    Hooks::Reset(Area::Reset);
    // This is the counterpart of the Install hook above. A change to what one of them sets up may
    // call for a change to the other.
    Hooks::Reset(OpenLandProvider::Reset);
}

}  // namespace Tolvar::SDK
