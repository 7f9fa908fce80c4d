/*
 * Runs the life of a tappable object on the map, from pop-in through tap to removal. Creation
 * finds or adds the components and records the resting scale; each spawn then stores its data,
 * starts the pop-in and announces the object. A tap goes through Collect, which asks the group's
 * manager to accept and pay before the vanishing effect starts, and that effect ends by despawning
 * the object. Derived types change the set-up, the start and the collection effect, while the
 * clickable flag and the collider are switched together to keep taps out during both animations.
 */
#include "gathering/clickers/ClickerObject.h"

#include "core/extensions/Materials.h"
#include "core/runtime/AudioController.h"
#include "core/runtime/Effects.h"
#include "engine/animation/StateAnimator.h"
#include "engine/chance/Random.h"
#include "engine/drawing/SpriteView.h"
#include "engine/physics/Shape.h"
#include "engine/pools/Pool.h"
#include "gathering/clickers/ClickerArea.h"
#include "gathering/clickers/ClickerManager.h"
#include "player/profile/Player.h"
#include "presentation/behaviours/Billboard.h"
#include "presentation/tweeners/TweenScale.h"
#include "world/map/IOpenLand.h"
#include "world/map/LayersManager.h"
#include "world/map/Map.h"

namespace Tolvar::SDK {

// ClickerObjectBase ---------------------------------------------------------------------------------------------------

void ClickerObjectBase::Describe(TypeBuilder<ClickerObjectBase>& type) {
    type.Base<Component>()
        .Field("cldr", &ClickerObjectBase::cldr)
        .Field("isClickable", &ClickerObjectBase::isClickable);
}

// SetUp comes first because the collider is used right after it. The scale is read here, before
// any tween has changed it, and the last call applies the stored flag to the collider.
void ClickerObjectBase::OnCreate() {
    SetUp();
    GetObject().SetLayer(LayersManager::clickerLayer());
    cldr->GetObject().SetLayer(LayersManager::clickerLayer());
    initialScale = GetObject().LocalScale();
    SetClickable(isClickable);
}

void ClickerObjectBase::SetUp() {
    if (!cldr) cldr = GetObject().FindBelow<BoxShape>(Search::All);
    if (!cldr) cldr = &GetObject().Add<BoxShape>();
    cldr->SetTrigger(true);
}

// Needs the collider, so an override of SetUp calls its base before this.
SpriteView& ClickerObjectBase::SetUpIcon() {
    if (const Ref<SpriteView> found = GetObject().FindBelow<SpriteView>(Search::All)) return *found;
    cldr->SetSize({1, 1, 0.1f});
    GetObject().FindOrAdd<Billboard>();
    SpriteView& view = GetObject().Add<SpriteView>();
    if (const Ref<Material> material = Materials::Get(MaterialType::Sprite)) view.SetMaterial(material);
    return view;
}

void ClickerObjectBase::SetClickable(bool clickable) {
    isClickable = clickable;
    if (cldr) cldr->SetEnabled(clickable);
}

// Without a map, or with no cell under the collider, the answer is true.
bool ClickerObjectBase::IsOverOpenLand() const {
    if (!Map::IsInitialized()) return true;
    const Vec3 size = cldr->Size();
    const std::vector<Node*> nodes =
        Map::Instance()->GetNodesInArea({Map::SnapToNavGrid(GetObject().Position(), size, false), size});
    return nodes.empty() || OpenLand::IsOpen(Map::Instance()->Map2World(nodes.front()->Position));
}

void ClickerObjectBase::OnInit() {
    constexpr float SecondsOfPopIn = 0.3f;
    SetClickable(false);
    // Starts from the recorded scale, not the current one, because a reused object still has the
    // scale its last vanishing left.
    TweenScaleMulti::Begin(GetObject(), SecondsOfPopIn, initialScale,
                           {{0.1f, 0.1f, 0.1f}, {1.1f, 1.1f, 1.1f}, {1, 1, 1}});
    Start(MakeItClickableAgain(SecondsOfPopIn));
}

Routine<> ClickerObjectBase::MakeItClickableAgain(float seconds) {
    co_await Seconds(seconds);
    SetClickable(true);
}

void ClickerObjectBase::OnCollected() {
    Start(Vanish({{1, 1, 1}, {1.2f, 0.9f, 1.2f}, {1.15f, 0.95f, 1.15f}, {1.1f, 1.1f, 1.1f}, {1, 1, 1}, {}}, 0.5f, 1));
}

// The tween itself keeps the side of a mirrored object.
Routine<> ClickerObjectBase::Vanish(std::vector<Vec3> stages, float seconds, float secondsToRemoval) {
    SetClickable(false);
    TweenScaleMulti::Begin(GetObject(), seconds, GetObject().LocalScale(), std::move(stages));
    co_await Seconds(seconds);
    PlayPuff();
    // The removal time counts from the start of the effect, so it must not be shorter than the
    // tween: with 0.5 and 1, the puff comes at 0.5 s and the removal 0.5 s later.
    co_await Seconds(secondsToRemoval - seconds);
    Despawn();
}

void ClickerObjectBase::PlayPuff() const { Effects::PlayPuff(GetObject().Position()); }

void ClickerObjectBase::Despawn() {
    const Ref<Pool> pool = Pool::Find(PoolName);
    // Only an object that the pool owns goes back to it; any other is destroyed.
    if (pool && pool->Owns(GetObject())) return pool->Return(GetObject());
    GetObject().DestroyNow();
}

// ClickerObject -------------------------------------------------------------------------------------------------------

constinit StaticEvent<ClickerObject&> ClickerObject::OnSpawn, ClickerObject::OnCollect;

void ClickerObject::Describe(TypeBuilder<ClickerObject>& type) {
    type.Name("ClickerObject")
        .Base<ClickerObjectBase>()
        .Field("soundOnCollect", &ClickerObject::soundOnCollect)
        .Field("ClickableForOtherPlayer", &ClickerObject::clickableForOtherPlayer)
        .Field("defaultGroupIndex", &ClickerObject::defaultGroupIndex);
}

void ClickerObject::OnDisable() {
    // Also drops references that have become null.
    std::erase_if(existing, [this](const Ref<ClickerObject>& each) { return !each || each == this; });
}

Ref<PrefabGroup> ClickerObject::Group() const {
    const Ref<ClickerManager>& manager = ClickerManager::Instance();
    // The spawning group wins. Without a manager the result is the null `group`.
    return group || !manager ? group : manager->FindGroup<PrefabGroup>(defaultGroupIndex);
}

// The data is stored before OnInit because overrides read it, and listeners are told last, when
// the object is ready.
void ClickerObject::Init(const Ref<PrefabGroup>& newGroup, const ClickerObjectInfo& newInfo,
                         const Ref<ClickerArea>& newArea, const Bounds& box) {
    group = newGroup;
    info = newInfo;
    area = newArea;
    spawnArea = box;
    OnInit();
    OnSpawn.Raise(*this);
}

void ClickerObject::OnTap() {
    if (IsClickable()) Collect();
}

// Doesn't test the clickable flag itself; OnTap does that.
bool ClickerObject::Collect() {
    if (!clickableForOtherPlayer && !Player::IsAtHome()) return false;
    // DoClick pays, so it comes after the check that can still refuse. A refusal leaves the object
    // as it was, and an object without a group is collected without pay.
    if (Group() && !Group()->Owner->DoClick(*this)) return false;
    // Must precede OnCollected, whose own routine would otherwise be stopped too. It also ends a
    // pending pop-in wait, which would make the vanishing object clickable again.
    StopAll();
    OnCollected();
    OnCollectThis.Raise();
    OnCollect.Raise(*this);
    if (!soundOnCollect.empty()) AudioController::Play(soundOnCollect);
    return true;
}

// ClickerObjectAnimated -----------------------------------------------------------------------------------------------

void ClickerObjectAnimated::Describe(TypeBuilder<ClickerObjectAnimated>& type) {
    type.Name("ClickerObjectAnimated")
        .Base<ClickerObject>()
        .Field("AnimationChangeTimer", &ClickerObjectAnimated::animationChangeTimer)
        .Field("DestroyTimeout", &ClickerObjectAnimated::destroyTimeout)
        .Field("SpawnAnims", &ClickerObjectAnimated::spawnAnims)
        .Field("IdleAnims", &ClickerObjectAnimated::idleAnims)
        .Field("ClickAnims", &ClickerObjectAnimated::clickAnims)
        .Field("animator", &ClickerObjectAnimated::animator);
}

void ClickerObjectAnimated::SetUp() {
    ClickerObject::SetUp();
    if (!animator) animator = GetObject().FindBelow<StateAnimator>(Search::All);
}

void ClickerObjectAnimated::OnEnable() {
    ClickerObject::OnEnable();
    if (!idleAnims.empty()) Start(PlayIdle());
}

void ClickerObjectAnimated::OnInit() {
    ClickerObject::OnInit();
    if (animator && !spawnAnims.empty()) animator->Play(spawnAnims);
}

// Relies on OnEnable to start it only when there are idle states to pick from. The animator is
// tested again after each wait because it may have gone meanwhile.
Routine<> ClickerObjectAnimated::PlayIdle() {
    co_await EndOfFrame();
    while (animator) {
        co_await RealSeconds(animationChangeTimer.GetRandom());
        if (animator) animator->Play(Random::Shared().Pick(idleAnims));
    }
}

void ClickerObjectAnimated::OnCollected() {
    // Vanish would do this only after the click state has played, and until then a second tap
    // could be paid.
    SetClickable(false);
    Start(VanishAfterClick());
}

// With the default timeout of 1 s, the base effect starts 1 s after the tap and removes the object
// 1 s after that. Without an animator it starts at once.
Routine<> ClickerObjectAnimated::VanishAfterClick() {
    if (animator) {
        if (!clickAnims.empty()) animator->Play(Random::Shared().Pick(clickAnims));
        co_await Seconds(destroyTimeout);
    }
    ClickerObject::OnCollected();
}

// ClickerObjectIcon ---------------------------------------------------------------------------------------------------

void ClickerObjectIcon::Describe(TypeBuilder<ClickerObjectIcon>& type) {
    type.Name("ClickerObjectIcon").Base<ClickerObject>().Field("image", &ClickerObjectIcon::image);
}

void ClickerObjectIcon::SetUp() {
    ClickerObject::SetUp();
    if (!image) image = &SetUpIcon();
}

void ClickerObjectIcon::OnInit() {
    ClickerObject::OnInit();
    // Set on each spawn, since a reused object may get another description.
    image->SetSprite(Info().Icon);
}

// Replaces the base effect instead of adding to it: the icon grows for 0.08 s, puffs, and is
// removed 0.02 s later.
void ClickerObjectIcon::OnCollected() {
    Start(Vanish({{1, 1, 1}, {1.2f, 0.9f, 1.2f}, {1.15f, 1.15f, 1.15f}, {1.3f, 1.3f, 1.3f}}, 0.08f, 0.1f));
}

}  // namespace Tolvar::SDK
