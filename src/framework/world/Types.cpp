/*
 * Makes the world's types known to the type system and hands the static setup and reset functions
 * of some world classes to the hooks. A single call to RegisterWorldTypes does both, and it
 * registers the GUI types before its own. The types' fields and operations are not listed here but
 * in their own Describe methods.
 */
#include "world/Types.h"

#include "engine/frame/Hooks.h"
#include "engine/types/Type.h"
#include "gui/Types.h"
#include "world/bubbles/BalloonBubble.h"
#include "world/bubbles/BubbleBounded.h"
#include "world/bubbles/BubbleButton.h"
#include "world/bubbles/BubbleIcon.h"
#include "world/bubbles/Bubbles.h"
#include "world/bubbles/BubblesObsolete.h"
#include "world/bubbles/BubbleText.h"
#include "world/bubbles/ItemProgressBubble.h"
#include "world/bubbles/LongPressBubble.h"
#include "world/camera/CameraSpaceParticles.h"
#include "world/camera/GameCamera.h"
#include "world/camera/GameCameraLogger.h"
#include "world/camera/GameCameraOverlay.h"
#include "world/camera/Paralax.h"
#include "world/camera/SequenceCameraTrack.h"
#include "world/map/CollisionHighlight.h"
#include "world/map/Foreground.h"
#include "world/map/Map.h"
#include "world/map/MapCollider.h"
#include "world/map/MapSettings.h"
#include "world/map/OnTapListener.h"
#include "world/map/SafetyZones.h"
#include "world/map/SelectionHighlight.h"
#include "world/navigation/MapNavigation.h"
#include "world/navigation/MapObstacles.h"
#include "world/queue/ExQueueConditions.h"
#include "world/tiles/GridNoise.h"
#include "world/tiles/RandomTile.h"
#include "world/tiles/RuleTileEx.h"
#include "world/tiles/TiledShore.h"
#include "world/tiles/TileEx.h"
#include "world/tiles/TilemapObstacles.h"
#include "world/tiles/TilemapOptimizer.h"

namespace Tolvar::SDK {

void RegisterWorldTypes() {
    // World code builds on GUI classes, as BubbleBounded does on GUIManager, so a caller gets both
    // sets from one call.
    RegisterGuiTypes();
    // The list isn't sorted by inheritance: BalloonBubble comes before Bubble, which its Describe
    // names as its base. A new world type needs its own line here, even if its base class is
    // already listed.
    Type::Register<BalloonBubble>();
    Type::Register<Bubble>();
    Type::Register<BubbleBounded>();
    Type::Register<BubbleButton>();
    Type::Register<BubbleFill>();
    Type::Register<BubbleGroup>();
    Type::Register<BubbleIcon>();
    Type::Register<BubbleNode>();
    Type::Register<Bubbles>();
    Type::Register<BubblesObsolete>();
    Type::Register<BubbleText>();
    Type::Register<CollisionHighlight>();
    Type::Register<ConfirmBubble>();
    Type::Register<FakeOrthoCamera>();
    Type::Register<GameCamera>();
    Type::Register<MapNavigation>();
    Type::Register<MapObstacles>();
    // A nested type is registered separately from the class around it, so GameCamera's own line
    // doesn't cover this one.
    Type::Register<GameCamera::SerializeData>();
    Type::Register<GameCameraBorder>();
    Type::Register<GameCameraOverlay>();
    Type::Register<GridNoise>();
    Type::Register<GridNoiseProxy>();
    Type::Register<IsometricRuleTileEx>();
    Type::Register<ItemProgressBubble>();
    Type::Register<LongPressBubble>();
    Type::Register<Map>();
    Type::Register<MapCollider>();
    Type::Register<MapSettings>();
    Type::Register<OnTapListener>();
    Type::Register<Paralax>();
    Type::Register<RandomRuleTile>();
    Type::Register<RandomTile>();
    Type::Register<RuleOverrideTileEx>();
    Type::Register<RuleTileEx>();
    Type::Register<SelectionHighlight>();
    Type::Register<SequenceCameraTrack>();
    Type::Register<SimpleRandomTile>();
    Type::Register<SpriteSyncTile>();
    Type::Register<TiledShore>();
    Type::Register<TiledShorePart>();
    Type::Register<TileEx>();
    Type::Register<TileExSettings>();
    Type::Register<TilemapObstacles>();
    Type::Register<TilemapOptimizer>();
    Type::Register<UtilityTile>();
    Type::Register<CameraSpaceParticles>();
    Type::Register<GameCameraLogger>();

    // The functions are passed, not called. Foreground, SafetyZones and ExQueueConditions are
    // included for these hooks alone and have no registration above.
    Hooks::BeforeFirstScene(ExQueueConditions::InitDefaults);
    Hooks::BeforeFirstScene(Foreground::Init);
    Hooks::BeforeFirstScene(SafetyZones::Init);
    // Foreground and SafetyZones hand over a Reset to match their Init, while ExQueueConditions
    // and TileExSettings hand over setup only. Keep such pairs together when adding a class.
    Hooks::Reset(Foreground::Reset);
    Hooks::Reset(SafetyZones::Reset);
    Hooks::BeforeFirstScene(TileExSettings::InitStaticData);
}

}  // namespace Tolvar::SDK
