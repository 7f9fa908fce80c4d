/*
 * Acts on targets as objects on the map: whether they accept taps, whether they are shown, their
 * state and position, and their removal. Changes meant to last only for the tutorial register an
 * undo function with a stage run, which reverts them at its end. Most of the actions finish within
 * Begin. Destroying can instead hand its work to a routine on the player, which animates the
 * targets first, removes them afterwards and completes the stage if it is waiting.
 */
#include "tutorial/stages/MapObjectStages.h"

#include <optional>

#include "core/extensions/ExVectors.h"
#include "core/runtime/Effects.h"
#include "engine/canvas/Rect.h"
#include "engine/scene/SceneObject.h"
#include "entities/base/EntityBase.h"
#include "entities/map/ComponentMapObject.h"
#include "entities/registry/PlayerEntities.h"
#include "player/profile/Player.h"
#include "presentation/tweeners/TweenScale.h"
#include "progression/stages/StageRun.h"
#include "tutorial/stages/TargetObjects.h"

namespace Tolvar::SDK {

namespace {

/// Sets the vote of the stage's root on whether the targets accept taps. Without a value, it withdraws the vote.
void VoteOnTaps(TutorialStage& stage, std::optional<bool> isClickable, uint8_t priority) {
    // The root is the key of the vote, so stages under the same root share one vote per target. A
    // reset by one of them withdraws what another has set.
    const Ref<const Tracked> root = &RootComponent(stage);
    for (const Ref<EntityBase>& entity : stage.GetTargets()) {
        const auto place = entity->GetData<ComponentMapObjectData>();
        if (!place) continue;
        if (!isClickable) {
            place->IsClickableReset(root);
            continue;
        }
        place->IsClickableSet(root, *isClickable, priority);
        // Withdraws the vote when the run ends, so a block doesn't outlast the tutorial. The
        // component may be gone by then, hence the test inside.
        stage.Owner()->Run().AtEnd(place, [place, root] {
            if (place) place->IsClickableReset(root);
        });
    }
}

// Keeps what is destroyed apart from what is animated, because an entity is animated through its
// view but destroyed as an entity.
struct Demolition {
    std::vector<Ref<EntityBase>> entities = {};
    std::vector<Ref<SceneObject>> objects = {}, animated = {};
    bool usePuff = false;
};

// After an animation, some of these may have disappeared in the meantime, so each reference is
// tested.
void DestroyTargets(const Demolition& work) {
    for (const Ref<EntityBase>& entity : work.entities) {
        if (entity) entity->Destroy();
    }
    for (const Ref<SceneObject>& object : work.objects) {
        if (object) object->Destroy();
    }
}

// Plays the shrinking animation for one object but doesn't destroy it. Demolish does that.
Routine<> KillIt(Ref<SceneObject> object, bool usePuff) {
    constexpr float Length = 0.5f;
    co_await Frame();
    if (!object) co_return;
    // Read in advance, because the object may be destroyed before the puff plays half a second
    // later.
    const Vec3 position = object->Position();
    TweenScaleMulti::Begin(
        *object, Length, object->LocalScale(),
        {{1, 1, 1}, {1.2f, 0.9f, 1.2f}, {1.15f, 0.95f, 1.15f}, {1.1f, 1.1f, 1.1f}, {1, 1, 1}, {0, 0, 0}});
    if (!usePuff) co_return;
    co_await Seconds(Length);
    Effects::Play(position);
}

// Starts the animations 0.1 seconds apart and destroys everything together at the end. With 3
// objects, the last starts after about 0.2 seconds and runs for 0.5, and the destruction follows
// at about 0.3 + 0.4 = 0.7. A change to the length in KillIt therefore needs a matching change to
// the final delay. The parameters are held by value because the routine outlives the call that
// starts it.
Routine<> Demolish(Demolition work, Ref<TutorialStage> waitingStage) {
    co_await Frame();
    for (const Ref<SceneObject>& object : work.animated) {
        Player::Current()->Start(KillIt(object, work.usePuff));
        co_await Seconds(0.1);
    }
    co_await Seconds(0.4);
    DestroyTargets(work);
    // Null if the stage didn't wait or no longer exists.
    if (waitingStage) waitingStage->Complete();
}

}  // namespace

void TutorialActionBlockEntity::Describe(TypeBuilder<TutorialActionBlockEntity>& type) {
    type.Base<TutorialAction>()
        .Constant("Name", "Entities/Block")
        .Field("BlockMode", &TutorialActionBlockEntity::BlockMode);
}

void TutorialActionBlockEntity::Begin() {
    constexpr uint8_t BlockPriority = 25;
    // Clear becomes an empty value, which withdraws the vote. Unblock votes true and Block votes
    // false.
    VoteOnTaps(*this, BlockMode == Mode::Clear ? std::nullopt : std::optional(BlockMode == Mode::Unblock),
               BlockPriority);
    Complete();
}

void TutorialActionSetClickable::Describe(TypeBuilder<TutorialActionSetClickable>& type) {
    type.Base<TutorialAction>()
        .Constant("Name", "Entities/SetClickable")
        .Field("IsClickable", &TutorialActionSetClickable::IsClickable)
        .Field("Priority", &TutorialActionSetClickable::Priority);
}

void TutorialActionSetClickable::Begin() {
    VoteOnTaps(*this, IsClickable == ClickType::Reset ? std::nullopt : std::optional(IsClickable == ClickType::Yes),
               Priority);
    Complete();
}

void TutorialActonVisibility::Describe(TypeBuilder<TutorialActonVisibility>& type) {
    type.Base<TutorialAction>()
        .Constant("Name", "Entities/Set Visible")
        .Field("IsVisible", &TutorialActonVisibility::IsVisible)
        .Field("Forced", &TutorialActonVisibility::Forced);
}

std::string TutorialActonVisibility::Autoname() const {
    return fmt::format("Set Visible: {}{}", IsVisible ? "True" : "False", Forced ? " [Forced]" : "");
}

void TutorialActonVisibility::Begin() {
    for (const Ref<EntityBase>& entity : GetTargets()) {
        if (!entity) continue;
        if (IsVisible) {
            // Cancelling the undo function of an earlier forced hide also drops its veto. This has
            // to happen before the view is created, or the veto would refuse it.
            if (Forced) RootRun().Cancel(entity);
            entity->ViewObjectCreate();
        } else {
            // The veto is in place before the view goes, so the view can't come back in between.
            if (Forced) KeepHidden(entity);
            entity->ViewObjectDestroy();
        }
    }
    Complete();
}

// The undo function owns the veto, so cancelling it lifts the veto too.
void TutorialActonVisibility::KeepHidden(const Ref<EntityBase>& entity) {
    const auto veto = std::make_shared<Subscriptions>();
    veto->Add(entity->OnThisVisibilityConfirm, entity.Get(), [](EntityBase&) { return false; });
    RootRun().AtEnd(entity, [veto, entity] {
        // The veto has to go first, because it would also refuse the view created below.
        veto->Clear();
        if (!entity || entity->IsDestroyed()) return;
        // The view returns only if the entity's controller is active at that moment.
        if (entity->Controller() && entity->Controller()->IsActiveAndEnabled()) entity->ViewObjectCreate();
    });
}

void TutorialActionChangeState::Describe(TypeBuilder<TutorialActionChangeState>& type) {
    type.Base<TutorialAction>()
        .Constant("Name", "Entities/Entity Change State")
        .Field("NewState", &TutorialActionChangeState::NewState);
}

std::string TutorialActionChangeState::Autoname() const {
    return fmt::format(": {}", Enumeration::Of<EntityState>().NameOf(static_cast<int>(NewState)));
}

void TutorialActionChangeState::Begin() {
    for (const Ref<EntityBase>& entity : GetTargets()) {
        if (entity) entity->StateChange(NewState);
    }
    Complete();
}

void TutorialActionSimulateClick::Describe(TypeBuilder<TutorialActionSimulateClick>& type) {
    type.Base<TutorialAction>().Constant("Name", "Entities/SimulateClick");
}

void TutorialActionSimulateClick::Begin() {
    for (const Ref<EntityBase>& entity : GetTargets()) {
        // Calls the select handler directly, with no pointer event behind it.
        if (const auto place = entity ? entity->GetData<ComponentMapObjectData>() : nullptr) place->OnObjectSelect();
    }
    Complete();
}

void TutorialActionSetPosition::Describe(TypeBuilder<TutorialActionSetPosition>& type) {
    type.Base<TutorialAction>()
        .Constant("Name", "Entities/SetPosition")
        .Field("FirstEntityAsRoot", &TutorialActionSetPosition::FirstEntityAsRoot)
        .Field("Position", &TutorialActionSetPosition::Position)
        .Field("RandomOffset", &TutorialActionSetPosition::RandomOffset);
}

void TutorialActionSetPosition::Begin() {
    const std::vector<Ref<EntityBase>> entities = GetTargets();
    // A single target has nothing to be placed around, so `Position` is then absolute even with
    // `FirstEntityAsRoot`.
    const bool isRelative = FirstEntityAsRoot && entities.size() > 1;
    // With the first entity at (10, 0, 5) and a `Position` of (2, 0, 0), the others gather around
    // (12, 0, 5) and the first stays where it is.
    const Vec3 center = isRelative ? entities.front()->ViewObjectWorldPosition() + Position : Position;
    for (size_t i = isRelative ? 1 : 0; i < entities.size(); ++i) {
        // Each entity gets its own random offset, so a group spreads out instead of stacking on
        // one point.
        entities[i]->SetViewObjectWorldPosition(center + ExVectors::RandomXYZ(RandomOffset, -0.5f, 0.5f));
        const auto place = entities[i]->GetData<ComponentMapObjectData>();
        // Follows the move, so that the map object is applied at its new position.
        if (place && place->GetMapObject()) place->GetMapObject()->ApplyToMap();
    }
    Complete();
}

void TutorialActionDestroy::Describe(TypeBuilder<TutorialActionDestroy>& type) {
    type.Base<TutorialAction>()
        .Constant("Name", "Entities/Destroy")
        .Field("FirstTargetOnly", &TutorialActionDestroy::FirstTargetOnly)
        .Field("UseAnimation", &TutorialActionDestroy::UseAnimation)
        .Field("WaitForAnimation", &TutorialActionDestroy::WaitForAnimation)
        .Field("UsePuffEffect", &TutorialActionDestroy::UsePuffEffect);
}

void TutorialActionDestroy::Begin() {
    Demolition work{.entities = GetTargets(), .animated = TargetViews(*this), .usePuff = UsePuffEffect};
    for (const Ref<SceneObject>& object : LiveUITargets(*this)) {
        // Interface targets with a Rect are added to neither list.
        if (object->Find<Rect>()) continue;
        work.objects.push_back(object);
        work.animated.push_back(object);
    }
    // An entity takes precedence over a plain object. With 2 visible entities and 3 objects, one
    // entity and one view remain and no object. Without entities, the first object remains in both
    // lists.
    if (FirstTargetOnly) {
        if (!work.entities.empty()) work.objects.clear();
        if (work.entities.size() > 1) work.entities.resize(1);
        if (work.objects.size() > 1) work.objects.resize(1);
        if (work.animated.size() > 1) work.animated.resize(1);
    }
    if (!UseAnimation) {
        DestroyTargets(work);
    } else if (WaitForAnimation) {
        // Demolish completes the stage, so Begin returns without doing so and keeps the handle for
        // End.
        awaited = Player::Current()->Start(Demolish(std::move(work), this));
        return;
    } else {
        // No handle is kept, so this demolition runs on after the stage has completed.
        Player::Current()->Start(Demolish(std::move(work), nullptr));
    }
    Complete();
}

// Stops the demolition that the stage waits for, if there is one. Once stopped, it destroys
// nothing further. The exchange clears the member, so a later call has no routine to stop.
void TutorialActionDestroy::End() { std::exchange(awaited, {}).Stop(); }

}  // namespace Tolvar::SDK
