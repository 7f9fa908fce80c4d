/*
 * Makes the presentation components known to the type system and installs the hooks that some of
 * them need. The core types are registered first, then each component by its class, and last the
 * functions that are to run before the first scene or at a reset. The function keeps no state of
 * its own; its effect lies in what Type and Hooks record. What a type exposes is decided in its
 * own Describe, not here.
 */
#include "presentation/Types.h"

#include "core/Types.h"
#include "engine/frame/Hooks.h"
#include "engine/types/Type.h"
#include "presentation/animators/AnimationInAnimation.h"
#include "presentation/animators/AnimationsRandomize.h"
#include "presentation/animators/AnimatorEventReciever.h"
#include "presentation/animators/AnimatorParticleController.h"
#include "presentation/animators/AnimatorResetter.h"
#include "presentation/animators/BatchAnimators.h"
#include "presentation/animators/CounterTextAnimated.h"
#include "presentation/animators/RandomAnimator.h"
#include "presentation/animators/SceneVisible.h"
#include "presentation/animators/SimpleAnimator.h"
#include "presentation/animators/SkeletonSwitches.h"
#include "presentation/animators/TweenAnchoredPosition.h"
#include "presentation/animators/WiggleObject.h"
#include "presentation/areas/TiledAreaBase.h"
#include "presentation/behaviours/BezierPath.h"
#include "presentation/behaviours/Billboard.h"
#include "presentation/behaviours/BlurImage.h"
#include "presentation/behaviours/CameraHelpers.h"
#include "presentation/behaviours/DebugHotkeys.h"
#include "presentation/behaviours/DynamicTarget.h"
#include "presentation/behaviours/GameObjectSwitcher.h"
#include "presentation/behaviours/LookAtRealtime.h"
#include "presentation/behaviours/LookAtRealtimeEx.h"
#include "presentation/behaviours/MonoBase.h"
#include "presentation/behaviours/ObjectParticle.h"
#include "presentation/behaviours/RandomOffset.h"
#include "presentation/behaviours/SpriteModel.h"
#include "presentation/behaviours/TransformReparent.h"
#include "presentation/behaviours/TransformResetter.h"
#include "presentation/canvas/Fill.h"
#include "presentation/canvas/Gradient.h"
#include "presentation/canvas/Heeling.h"
#include "presentation/canvas/Radial.h"
#include "presentation/canvas/Radios.h"
#include "presentation/canvas/RotateUV.h"
#include "presentation/effects/EffectsImplementation.h"
#include "presentation/effects/GlobalParticles.h"
#include "presentation/effects/NightLights.h"
#include "presentation/effects/ParticleControls.h"
#include "presentation/effects/PrefabSpawner.h"
#include "presentation/effects/SimplePool.h"
#include "presentation/effects/SpawnableProp.h"
#include "presentation/images/GifSprite.h"
#include "presentation/materials/ShaderBlockProperty.h"
#include "presentation/modes/PlatformModeSwitcher.h"
#include "presentation/modes/SwitchKinds.h"
#include "presentation/painting/TexturePainter.h"
#include "presentation/painting/TexturePainterAsset.h"
#include "presentation/painting/TexturePainterAssetProxy.h"
#include "presentation/painting/TextureRepacker.h"
#include "presentation/painting/TextureSendToShader.h"
#include "presentation/painting/WaterMeshGenerator.h"
#include "presentation/sorting/AnimatableSortingOrder.h"
#include "presentation/sorting/SortingGroupSorter.h"
#include "presentation/sorting/SpriteSetter.h"
#include "presentation/sorting/SpriteSorter.h"
#include "presentation/sound/AudioObject.h"
#include "presentation/sound/PlaySoundAnimator.h"
#include "presentation/sound/PlaySoundOnStart.h"
#include "presentation/sound/SkeletonAudioHandle.h"
#include "presentation/sound/SoundDatabase.h"
#include "presentation/tweeners/AnimJumping.h"
#include "presentation/tweeners/FloatLinearTweener.h"
#include "presentation/tweeners/Rotator.h"
#include "presentation/tweeners/TweenAnchor.h"

namespace Tolvar::SDK {

// Type::Register takes the class as a template argument, so a new component needs its header
// included above as well as a line here. The lines are in alphabetical order, ignoring case, which
// makes a missing or doubled entry easy to spot.
void RegisterPresentationTypes() {
    // Comes before the types below, so that the core ones are already registered when the
    // presentation types are added.
    RegisterCoreTypes();
    Type::Register<AnimatableSortingOrder>();
    // Its Describe passes a name as a string, which is spelled separately from the C++ class:
    // renaming the class leaves that string as it is.
    Type::Register<AnimationInAnimation>();
    Type::Register<AnimationsRandomize>();
    // Unlike its neighbours AnimationsRandomize and AnimatorParticleController, its Describe sets
    // no name and gives just the base and one operation.
    Type::Register<AnimatorEventReciever>();
    Type::Register<AnimatorParticleController>();
    Type::Register<AnimatorResetter>();
    Type::Register<AnimJumping>();
    // Declared in BatchAnimators.h, together with BatchReplacer and BatchShower. Their common
    // base, BatchAnimatorBase, has no line here: it is abstract, and the three name it as their
    // base in Describe.
    Type::Register<AnimSwitcher>();
    Type::Register<AudioObject>();
    // The nested Step type has a Describe of its own but no line here; it appears as the element
    // type of the Steps field.
    Type::Register<BatchReplacer>();
    Type::Register<BatchShower>();
    Type::Register<BezierPath>();
    Type::Register<Billboard>();
    Type::Register<BillboardRealtime>();
    Type::Register<BlurImage>();
    Type::Register<CameraResizer>();
    Type::Register<ClipPlayableHandle>();
    Type::Register<CounterTextAnimated>();
    Type::Register<Darkness>();
    Type::Register<DatabasePlaybackHandle>();
    Type::Register<DebugHotkeys>();
    Type::Register<DynamicTarget>();
    Type::Register<Fill>();
    Type::Register<FloatLinearTweener>();
    Type::Register<GameObjectSwitcher>();
    Type::Register<GifSprite>();
    Type::Register<GlobalParticleManager>();
    Type::Register<GlobalParticleSpawner>();
    Type::Register<Gradient>();
    Type::Register<Gradient2>();
    Type::Register<Heeling>();
    Type::Register<LookAtRealtime>();
    Type::Register<LookAtRealtimeEx>();
    Type::Register<ModeSwitcher>();
    Type::Register<ModeSwitcherAnimator>();
    Type::Register<ModeSwitcherEvent>();
    Type::Register<MonoBase>();
    Type::Register<NightLight>();
    Type::Register<ObjectParticle>();
    Type::Register<ParticleAnimator>();
    Type::Register<ParticlesUIScaler>();
    Type::Register<ParticleSystemCallbackListener>();
    Type::Register<PlatformModeSwitcher>();
    Type::Register<PlayMusicOnStart>();
    Type::Register<PlaySoundAnimator>();
    Type::Register<PlaySoundAnimatorDirect>();
    Type::Register<PlaySoundOnStart>();
    // Besides being a component, it offers the static DoScaling, with which BatchShower and
    // BatchReplacer pop their objects in and out.
    Type::Register<PopOnEnable>();
    Type::Register<PrefabSpawner>();
    Type::Register<Radial>();
    Type::Register<Radios>();
    Type::Register<RandomAnimator>();
    Type::Register<RandomOffset>();
    Type::Register<RotateUV>();
    Type::Register<Rotator>();
    Type::Register<Rotator3D>();
    Type::Register<SceneVisible>();
    Type::Register<SelectSkeletonAnimation>();
    Type::Register<ShaderBlockColor>();
    Type::Register<ShaderBlockFloat>();
    Type::Register<ShaderBlockInt>();
    Type::Register<ShaderBlockTexture>();
    Type::Register<ShaderBlockVector>();
    Type::Register<SimpleAnimator>();
    Type::Register<SimplePool>();
    Type::Register<SkeletonAudioHandle>();
    Type::Register<SortingGroupSorter>();
    Type::Register<Sound>();
    Type::Register<SoundDatabase>();
    Type::Register<SpawnableProp>();
    Type::Register<SpriteModel>();
    Type::Register<SpriteSetter>();
    Type::Register<SpriteSorter>();
    Type::Register<SwitchColor>();
    Type::Register<SwitchComponents>();
    Type::Register<SwitchLocale>();
    Type::Register<SwitchMaterial>();
    Type::Register<SwitchMaterials>();
    Type::Register<SwitchObjects>();
    Type::Register<SwitchSkeletonAnimation>();
    Type::Register<SwitchSprite>();
    Type::Register<SwitchTweener>();
    Type::Register<SwitchUILocale>();
    Type::Register<TexturePainter>();
    Type::Register<TexturePainterAsset>();
    Type::Register<TexturePainterAssetHolder>();
    Type::Register<TexturePainterAssetProxy>();
    Type::Register<TextureRepacker>();
    Type::Register<TextureSendToShader>();
    Type::Register<TiledAreaBase>();
    Type::Register<TransformReparent>();
    Type::Register<TransformResetter>();
    Type::Register<TransparencySortModeFeature>();
    Type::Register<TweenAnchor>();
    Type::Register<TweenAnchoredPosition>();
    // This is the tween that PopOnEnable::DoScaling hands to BatchReplacer for popping an object
    // out, so it is also used by code that never names it as a field.
    Type::Register<TweenScaleMulti>();
    Type::Register<TweenScaleSquash>();
    Type::Register<WaterMeshGenerator>();
    Type::Register<WiggleObject>();

    // The function is handed over by name and not called here, so Init runs when the hook fires,
    // not during registration.
    Hooks::BeforeFirstScene(EffectsImplementation::Init);
    // The three reset functions are passed without an object, so they are static and work on what
    // their class shares, not on one component. A component that gains static state to be cleared
    // needs a line of this kind too.
    Hooks::Reset(Darkness::Reset);
    Hooks::Reset(GlobalParticleSpawner::Reset);
    // The other switch components registered above have no reset hook here.
    Hooks::Reset(SwitchSkeletonAnimation::Reset);
}

}  // namespace Tolvar::SDK
