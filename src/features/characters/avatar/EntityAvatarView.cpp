/*
 * Moves an avatar over the navigation mesh and picks the animator that scripts each of its
 * interactions. MoveToPosition runs its walk in moveCoroutine, while MoveToObject and WalkUpTo
 * give theirs to the caller; PathRoutine does the work for both. Init has to come first, because
 * the walks use the unit and the owner that it sets. The spawn points at the end share one static
 * list, from which UpdatePosition picks the place for an avatar that arrives from another scene.
 */
#include "characters/avatar/EntityAvatarView.h"

#include "characters/avatar/EntityAvatar.h"
#include "engine/log/Log.h"
#include "engine/time/Time.h"
#include "player/scenes/PlayerSceneManager.h"
#include "units/appearance/UnitAppearance.h"
#include "units/walking/TownUnit.h"
#include "world/navigation/NavUtilities.h"

namespace Tolvar::SDK {

void EntityAvatarView::Describe(TypeBuilder<EntityAvatarView>& type) {
    type.Name("Tolvar.SDK.PlayerAvatar.EntityAvatarView")
        .Base<Component>()
        .Field("unit", &EntityAvatarView::unit)
        .Field("maxMoveTime", &EntityAvatarView::maxMoveTime)
        .Field("animations", &EntityAvatarView::animations)
        .Property("IsControlled", &EntityAvatarView::IsControlled);
}

void EntityAvatarView::Init(EntityBase& entity, const EntityData&) {
    owner = dynamic_cast<EntityAvatar*>(&entity);
    if (!owner) return;
    if (!unit) unit = Find<SDK::Unit>();
    // A unit from the fields comes first, then one that Find returns. A TownUnit is added only if
    // both are missing, so the walks have a unit from here on.
    if (!unit) unit = &GetObject().Add<TownUnit>();
    // Empty entries go before the loop, which dereferences each animator without a test.
    if (std::erase(animations, Shared<InteractionAnimator>()) > 0) Log::Error("[EntityAvatarView] animator == null");
    for (const Shared<InteractionAnimator>& animator : animations) {
        // Owner and View are set before Init so that the animator can use them there.
        animator->Owner = owner;
        animator->View = this;
        animator->Init();
    }
}

void EntityAvatarView::OnDestroy() {
    for (const Shared<InteractionAnimator>& animator : animations) {
        // An animator whose View is another view now belongs to that one and must keep its links.
        // Empty entries are possible here, because Init returns before it removes them if the
        // entity isn't an avatar.
        if (!animator || animator->View != this) continue;
        animator->DeInit();
        animator->Owner = nullptr;
        animator->View = nullptr;
    }
}

Ref<UnitAppearance> EntityAvatarView::Appearance() const { return unit ? unit->Appearance() : nullptr; }

bool EntityAvatarView::IsControlled() const {
    // This sees only walks held in moveCoroutine. One that a caller awaits through WalkUpTo counts
    // only if the owner is busy or in the quest state.
    return moveCoroutine.IsRunning() ||
           (owner && (owner->IsBusy() || owner->CurrentEntityState() == EntityState::QUEST));
}

Ref<InteractionAnimator> EntityAvatarView::GetAnimator(const InteractionHandle& handle,
                                                       const InteractionTarget& target) const {
    // The first match wins, so the order of the list is the order of priority. The same animator
    // must accept both the handle and the target.
    const auto found = std::ranges::find_if(animations, [&](const Shared<InteractionAnimator>& animator) {
        return animator && animator->CanInteract(handle) && animator->CanInteract(target);
    });
    return found != animations.end() ? found->Get() : nullptr;
}

Shared<InteractionAnimation> EntityAvatarView::Interact(InteractionHandle& handle, const InteractionTarget& target) {
    const Ref<InteractionAnimator> animator = GetAnimator(handle, target);
    const Shared<InteractionAnimation> script = animator ? animator->Interact(handle, target) : nullptr;
    if (script) script->Target = target;
    return script;
}

// Walks ---------------------------------------------------------------------------------------------------------------

bool EntityAvatarView::MoveToPosition(Vec3 position) {
    const std::optional<NavUtilities::Reach> reach = NavUtilities::GetReachable(position, GetObject().Position());
    // The avatar walks to the reachable point but turns to the requested position, so it faces the
    // right way even if it has to stop beside it.
    if (reach) Restart(moveCoroutine, PathRoutine(reach->point, reach->length, position));
    return reach.has_value();
}

std::optional<Routine<>> EntityAvatarView::MoveToObject(const InteractionTarget& target) {
    if (!target) return std::nullopt;
    const auto reach = NavUtilities::GetReachable(*target, GetObject().Position(), NavUtilities::Prefer::Shortest);
    if (!reach) return std::nullopt;
    // A target without a position of its own makes the avatar turn to the end of the path instead.
    return PathRoutine(reach->point, reach->length, NavUtilities::TryGetPosition(*target).value_or(reach->point));
}

Routine<> EntityAvatarView::WalkUpTo(InteractionTarget target) {
    std::optional<Routine<>> walk = MoveToObject(target);
    // The current walk is stopped only after a path has been found, so an unreachable target
    // leaves it running.
    if (!walk) co_return;
    moveCoroutine.Stop();
    co_await std::move(*walk);
}

Routine<> EntityAvatarView::PathRoutine(Vec3 point, float length, Vec3 turnPosition) {
    // With a limit of 2.5 seconds and a speed of 2, a path of 5 units takes 5 / 2 = 2.5 seconds
    // and calls for a teleport, while one of 4.8 units is walked. If the teleport fails, the
    // avatar walks after all.
    const bool isFar = maxMoveTime > 0 && length / unit->Speed >= maxMoveTime;
    const bool hasTeleported = isFar && owner->TeleportTo(point, turnPosition);
    if (!hasTeleported && unit->Move(point)) {
        while (unit->IsMoving()) co_await Frame();
    }
    unit->Stop();
    Appearance()->TurnToward(turnPosition);
}

void EntityAvatarView::StepToward(Vec3 position) {
    const Vec3 from = GetObject().Position(), way = position - from;
    if (way == Vec3()) return Stop();
    // The routine has to end along with the unit's walk. Otherwise PathRoutine would see the unit
    // at rest and turn the avatar to its old destination.
    moveCoroutine.Stop();
    unit->Stop();
    // The step is capped at the way that is left, so the avatar can't overshoot. At speed 3 and a
    // frame of 0.1 seconds it is 0.3, but with 0.2 units to go it is 0.2.
    const float step = std::min(unit->Speed * static_cast<float>(Time::Delta()), way.Length());
    Appearance()->OnMove(position, 1);
    if (const std::optional<Vec3> next = Navigation::Slide(from, from + way.Normalized() * step))
        GetObject().SetPosition(*next);
}

void EntityAvatarView::Stop() {
    if (!unit) return;
    unit->Stop();
    if (Appearance()->IsMoving()) Appearance()->OnStop();
}

void EntityAvatarView::CallTimeoutWhileIdle(float delay, Action<> action) {
    Start(CallUnlessWalking(delay, std::move(action)));
}

Routine<> EntityAvatarView::CallUnlessWalking(float delay, Action<> action) {
    // The listeners hold this flag by reference and mustn't outlast it. As hooks is declared
    // later, it is destroyed first.
    bool hasWalked = false;
    Subscriptions hooks;
    hooks.Add(unit->OnStart, this, [&hasWalked] { hasWalked = true; });
    // A walk that is already under way when the delay starts shows itself only by its end.
    hooks.Add(unit->OnStop, this, [&hasWalked] { hasWalked = true; });
    co_await Seconds(delay);
    if (!hasWalked) action();
}

// SpawnPoint ----------------------------------------------------------------------------------------------------------

void SpawnPoint::Describe(TypeBuilder<SpawnPoint>& type) {
    type.Name("Tolvar.SDK.PlayerAvatar.SpawnPoint").Base<Component>().Field("sceneFilter", &SpawnPoint::sceneFilter);
}

void SpawnPoint::OnCreate() {
    // The handler is static and serves all points, so the first point adds it and the last one to
    // go removes it.
    if (existing.empty()) EntityBase::OnDeserialize.Add<&SpawnPoint::EntityInitialized>();
    existing.emplace_back(this);
    // UpdatePosition takes the first point that fits. A point without a filter fits every scene,
    // so it would hide the filtered ones if it came before them.
    std::ranges::stable_partition(existing, [](const Ref<SpawnPoint>& point) { return !point->sceneFilter.empty(); });
}

void SpawnPoint::OnStart() {
    // This serves an avatar that is there before the point starts. EntityInitialized serves one
    // that is deserialized later.
    if (EntityAvatar::View()) UpdatePosition(*EntityAvatar::Instance());
}

void SpawnPoint::OnDestroy() {
    std::erase(existing, Ref(this));
    if (existing.empty()) EntityBase::OnDeserialize.Remove<&SpawnPoint::EntityInitialized>();
}

void SpawnPoint::EntityInitialized(EntityBase& entity) {
    if (auto* const avatar = dynamic_cast<EntityAvatar*>(&entity)) UpdatePosition(*avatar);
}

void SpawnPoint::UpdatePosition(EntityAvatar& avatar) {
    if (!PlayerSceneManager::IsLoading()) return;  // The load at the end of a visit isn't a trip.
    const std::string previous = PlayerSceneManager::PreviousScene();
    const Ref<Scene> here = PlayerSceneManager::ActiveScene();
    if (previous.empty() || !here || here->Name() == previous) return;
    for (const Ref<SpawnPoint>& point : existing) {
        // With one point for "Farm" and one without a filter, a player from "Farm" gets the first
        // and a player from "Harbor" the second. If no point fits, the avatar stays where it is.
        if (!point->sceneFilter.empty() && std::ranges::count(point->sceneFilter, previous) == 0) continue;
        avatar.SetViewObjectPosition(point->GetObject().Position());
        // Only the turn about the vertical axis is taken over, so a tilted marker doesn't tilt the
        // avatar.
        avatar.SetViewObjectRotation({0, point->GetObject().Rotation().ToEuler().y, 0});
        return;
    }
}

}  // namespace Tolvar::SDK
