/*
 * Runs the avatars' work on targets and keeps the sum of all prices reserved for it. InteractWith
 * passes a handle to StartOrQueue, which starts Run or, on a busy avatar, offers the target for
 * the queue. Run raises the begin events and lets the view animate or the handle act; End raises
 * the end event, releases the price and looks for the next target. The queue and CommonPrice are
 * shared by all avatars, so a price that was added must be subtracted exactly once. The manager
 * keeps the avatars sorted by priority and chooses one for a target.
 */
#include "characters/avatar/EntityAvatar.h"

#include "characters/avatar/EntityAvatarView.h"
#include "core/data/JSONHelper.h"
#include "core/runtime/Delay.h"
#include "engine/log/Log.h"
#include "entities/map/ComponentMapObject.h"
#include "entities/registry/PlayerEntities.h"
#include "gui/windows/GUIController.h"
#include "items/payment/Payment.h"
#include "player/profile/Player.h"
#include "units/appearance/UnitAppearance.h"
#include "world/map/IOpenLand.h"
#include "world/navigation/NavUtilities.h"

namespace Tolvar::SDK {

// constinit makes these statics ready before any dynamic initialization, so other source files can
// add listeners during their own static start-up.
constinit StaticEvent<InteractionHandle&, const InteractionTarget&> EntityAvatar::OnInteractionBegin,
    EntityAvatar::OnInteractionEnd;
constinit StaticEvent<EntityAvatar&, EntityBase&> EntityAvatar::OnComeInToTarget;
constinit ItemList EntityAvatar::CommonPrice;
constinit std::vector<EntityAvatar::QueuedTarget> EntityAvatar::queueTargets;

constinit StaticEvent<EntityBase&, const InteractionTarget&> AvatarIntermediaryController::OnSetAsTarget,
    AvatarIntermediaryController::OnInteractStart, AvatarIntermediaryController::OnComeInToTarget;
constinit StaticEvent<EntityBase&> AvatarIntermediaryController::OnQueueComplete;

void EntityAvatar::Describe(TypeBuilder<EntityAvatar>& type) {
    type.Name("Tolvar.SDK.PlayerAvatar.EntityAvatar")
        .Base<EntityBase>()
        .Field("handles", &EntityAvatar::handles)
        .Field("isClickable", &EntityAvatar::isClickable)
        .Field("showNextEntity", &EntityAvatar::showNextEntity)
        .Field("maxNextDistance", &EntityAvatar::maxNextDistance)
        .Field("allowQueue", &EntityAvatar::allowQueue)
        .Field("resetPosition", &EntityAvatar::resetPosition)
        .Field("priority", &EntityAvatar::priority);
}

void EntityAvatar::SubscribeEvents() { Player::OnUnload.Add<&EntityAvatar::ResetStatics>(); }

void EntityAvatar::ResetStatics() {
    queueTargets.clear();
    CommonPrice.clear();
}

Ref<EntityAvatar> EntityAvatar::Instance() { return EntityAvatarManager::Main(); }
Ref<EntityAvatarView> EntityAvatar::View() { return Instance() ? Instance()->avatarView : nullptr; }

// Life cycle ----------------------------------------------------------------------------------------------------------

void EntityAvatar::Init() {
    constexpr uint8_t VotePriority = 10;
    EntityBase::Init();
    if (const auto footprint = GetData<ComponentMapObjectData>()) {
        footprint->IsDynamic = true;
        footprint->SetDraggable(false);
        if (!isClickable) footprint->IsClickableSet(this, false, VotePriority);
    }
    // Later loops call the handles without a null test, so empty slots are removed here.
    std::erase(handles, Shared<InteractionHandle>());
    for (const Shared<InteractionHandle>& handle : handles) {
        // The owner is set first, so that the handle's Init can already reach its avatar.
        handle->Owner = this;
        handle->Init();
    }
    SDK::Player::OnLoadFinished.Add<&EntityAvatar::OnAfterLoaded>(this);
    EntityAvatarManager::Register(*this);
}

void EntityAvatar::OnAfterLoaded() {
    // Without resetPosition or a start point, the loaded position stays. The position is set
    // directly, so neither OnCanTeleport nor OnTeleport is raised.
    if (const std::optional<Vec3> start = resetPosition ? OpenLand::StartPoint() : std::nullopt)
        SetViewObjectPosition(*start);
}

void EntityAvatar::Deinit() {
    EntityBase::Deinit();
    SDK::Player::OnLoadFinished.Remove<&EntityAvatar::OnAfterLoaded>(this);
    EntityAvatarManager::Unregister(*this);
}

void EntityAvatar::Destroy(EntityDestruction destruction) {
    // A second call would run DeInit on the handles again.
    if (IsDestroyed()) return;
    DropView();  // The running interaction still takes effect, and its handle needs the owner for that.
    for (const Shared<InteractionHandle>& handle : handles) {
        handle->DeInit();
        handle->Owner = nullptr;
    }
    EntityBase::Destroy(destruction);
}

Shared<JsonObject> EntityAvatar::Serialize() {
    const Shared<JsonObject> saved = EntityBase::Serialize();
    // Only a borrowed look is saved. An avatar that shows its own record leaves the key out.
    if (viewObjectSource) saved->Set("prf", viewObjectSource->ID());
    return saved;
}

void EntityAvatar::Deserialize(const Shared<JsonObject>& saved) {
    EntityBase::Deserialize(saved);
    viewObjectSource = EntityDatabase::Instance()->Get(JSONHelper::Get(saved, "prf", -1));
}

// The view ------------------------------------------------------------------------------------------------------------

void EntityAvatar::SetViewObjectSource(Ref<SDK::EntityData> source) {
    // The avatar's own record is stored as null, which also keeps Serialize from writing it.
    if (source == &EntityData()) source = nullptr;
    // The view is rebuilt only if one exists and the template differs. Two records with the same
    // template just swap the source.
    const bool needsNewView =
        ViewObject() && ViewObjectSource().ViewTemplate() != (source ? *source : EntityData()).ViewTemplate();
    if (needsNewView) ViewObjectDestroy();
    // ViewObjectInstantiate reads this member, so it has to change before the new view is created.
    viewObjectSource = source;
    if (!needsNewView) return;
    ViewObjectCreate();
    // Queued targets can't start without a view, so they get their chance now.
    CheckQueue();
}

Ref<SceneObject> EntityAvatar::ViewObjectInstantiate(const SDK::EntityData&) {
    // The record passed in is ignored in favour of ViewObjectSource. Setting avatarView is also
    // what lets CanTakeTargets accept targets.
    const Ref<SceneObject> object = EntityBase::ViewObjectInstantiate(ViewObjectSource());
    if (object) avatarView = &object->FindOrAdd<EntityAvatarView>();
    return object;
}

void EntityAvatar::OnViewDisable() {
    EntityBase::OnViewDisable();
    DropView();
}

// The view is forgotten first, so that the end of the interaction doesn't start a queued one.
void EntityAvatar::DropView() {
    avatarView = nullptr;
    // The local reference keeps the animation alive while Stop leads to End, which drops the
    // interaction from active.
    if (const Shared<InteractionAnimation> animation = active ? active->animation : nullptr) animation->Stop();
    active = nullptr;
}

// Interactions --------------------------------------------------------------------------------------------------------

Ref<InteractionHandle> EntityAvatar::GetInteractionHandle(const InteractionTarget& target) const {
    if (!target) return nullptr;
    auto found = std::ranges::find_if(handles, [&](const auto& handle) { return handle->CanHandlePrimary(target); });
    if (found == handles.end())
        found = std::ranges::find_if(handles, [&](const auto& handle) { return handle->CanHandle(target); });
    return found != handles.end() ? found->Get() : nullptr;
}

// Unlike GetInteractionHandle, this asks CanInteract and gives primary handles no precedence, so
// the two may return different handles for one target.
Ref<InteractionHandle> EntityAvatar::FindReadyHandle(const InteractionTarget& target) const {
    if (!target || !CanTakeTargets()) return nullptr;
    const auto found = std::ranges::find_if(handles, [&](const auto& handle) { return handle->CanInteract(target); });
    return found != handles.end() ? found->Get() : nullptr;
}

RoutineRef<> EntityAvatar::InteractWith(const Ref<InteractionHandle>& handle, const InteractionTarget& target) {
    return handle && CanTakeTargets() && handle->CanInteract(target) ? StartOrQueue(handle, target) : RoutineRef<>();
}

RoutineRef<> EntityAvatar::StartOrQueue(const Ref<InteractionHandle>& handle, const InteractionTarget& given) {
    if (!handle) return {};
    const auto interaction = MakeShared<Interaction>();
    interaction->handle = handle;
    // The queue stores converted targets, so the conversion must come before the search below.
    const InteractionTarget target = interaction->target = handle->ConvertOrKeep(given);

    if (const auto queued = std::ranges::find(queueTargets, target, &QueuedTarget::target);
        queued != queueTargets.end()) {
        // The price moves from the queue entry to the interaction. When Run removes the entry, its
        // share is empty and nothing is subtracted too early or twice.
        interaction->reserved = std::exchange(queued->reserved, {});
    } else if (allowQueue) {
        // The price comes from the handle that a fresh lookup finds for the converted target. The
        // given handle is only the fallback.
        const Ref<InteractionHandle> pricing = GetInteractionHandle(target);
        InteractionPayment payment = (pricing ? pricing : handle)->GetPaymentData(target);
        // The price is copied, because the target's own may change before it is taken out again.
        for (Shared<Item>& item : payment.price) item = item->Clone();
        // The price is added before the player has agreed, because the purchase is checked against
        // the sum. If the running interaction has reserved 5 of an item and the new target costs
        // 3, CommonPrice holds 8, and the player is asked for what is missing from 8.
        AddItemsToListWithoutDuplicates(payment.price, CommonPrice);
        if (IsBusy()) {
            OfferForQueue(target, payment);
            return {};
        }
        interaction->reserved = std::move(payment.price);
    }
    return Delay::Coroutine(Run(interaction));
}

void EntityAvatar::OfferForQueue(const InteractionTarget& target, const InteractionPayment& payment) {
    const QueuedTarget entry{target, payment.price};
    const Action<> accept(this, [this, entry] {
        offerAgain = {};
        // Time may pass before the player answers. If the avatar or the target is gone by then, or
        // the target was queued in another way, its price must leave the sum again.
        if (IsDestroyed() || !entry.target || IsQueued(entry.target)) return RemoveFromCommonPrice(entry.reserved);
        queueTargets.push_back(entry);
        AvatarIntermediaryController::SetAsTarget(*this, entry.target);
    });
    const Action<> decline(this, [this, entry] {
        offerAgain = {};
        RemoveFromCommonPrice(entry.reserved);
    });
    // A free target needs no check, and the running interaction may have paid its share of the common price already.
    if (payment.price.empty()) return accept();
    // To continue the example: once the running interaction has released its 5, an offer based on
    // 8 is outdated. Declining it takes the 3 out, they are added again, and the new offer is
    // based on 3. The action is set before PurchaseShortage, so that an answer within that call
    // can still clear it.
    offerAgain = Action<>(this, [this, target, payment] {
        GUIController::ShowDialog({});  // This declines the open offer.
        AddItemsToListWithoutDuplicates(payment.price, CommonPrice);
        OfferForQueue(target, payment);
    });
    Payment::PurchaseShortage(CommonPrice, accept, decline, payment.statTag, payment.paymentObject.Get());
}

Routine<> EntityAvatar::Run(Shared<Interaction> interaction) {
    // Set before the events, so that their listeners already find the avatar busy with this
    // target.
    active = interaction;
    const InteractionTarget target = interaction->target;
    // The interaction must reach its end even if a listener or the handle throws, or the avatar would stay busy.
    Guard(avatarView.Get(), [&] {
        OnInteractionBegin.Raise(*interaction->handle, target);
        AvatarIntermediaryController::InteractStart(*this, target);
    });
    Unqueue([&](const QueuedTarget& queued) { return queued.target == target; });
    Guard(avatarView.Get(), [&] {
        if (avatarView) interaction->animation = avatarView->Interact(*interaction->handle, target);
        // Without a view or an animation, the handle acts directly and the interaction ends in the
        // same step.
        if (!interaction->animation) interaction->handle->Interact(target);
    });
    if (!interaction->animation) co_return End(*interaction);

    // End is tied to the stop of the animation and not to the end of this routine, so that an
    // animation stopped by DropView gets there too.
    interaction->animation->OnStop.Add(this, [this, ended = Ref(interaction.Get())] { End(*ended); });
    co_await interaction->animation->GetAnimationRoutine(avatarView);
}

void EntityAvatar::End(Interaction& interaction) {
    // Raised while active is still set, so listeners can ask the avatar what it was working on.
    OnInteractionEnd.RaiseAndLog(Name(), *interaction.handle, interaction.target);
    // A queued target can start while another interaction runs and take over active. The older one
    // must not clear the newer one when it ends.
    if (active == &interaction) active = nullptr;
    Release(interaction);
    // Targets that vanished while waiting are dropped with their price before the queue is judged
    // empty.
    Unqueue([](const QueuedTarget& queued) { return !queued.target; });
    if (queueTargets.empty()) {
        AvatarIntermediaryController::QueueComplete(*this);
    } else {
        CheckQueue();
    }
}

bool EntityAvatar::CancelInteractWith(const InteractionTarget& target) {
    if (Unqueue([&](const QueuedTarget& queued) { return queued.target == target; })) return true;
    // False means only that the animation refused. An idle avatar, another target or an
    // interaction without an animation gives true.
    return !active || !active->animation || active->target != target || active->animation->Cancel();
}

bool EntityAvatar::CancelInteractAll() {
    // The queue is shared, so this also drops targets that other avatars would have taken.
    Unqueue([](const QueuedTarget&) { return true; });
    return CancelInteractWith(ActiveInteractionTarget());
}

Ref<EntityBase> EntityAvatar::GetClosestTarget(InteractionHandle& handle, const InteractionTarget& target) const {
    const Ref<EntityBase> previous = TargetAs<EntityBase>(target);
    if (!handle.AutoSelectNextTarget() || !previous) return nullptr;
    Ref<EntityBase> closest;
    float least = maxNextDistance;
    for (const Shared<EntityBase>& entity : Controller()->GetEntities()) {
        const float distance = (entity->ViewObjectPosition() - previous->ViewObjectPosition()).SquaredLength();
        // Squared distances are compared, so a maxNextDistance of 25 admits entities closer than 5
        // units. After a match at distance 3 (9), one at 4 (16) is skipped, and a tie keeps the
        // earlier entity.
        if (distance >= least || previous == entity.Get()) continue;
        const InteractionTarget candidate = entity.Get();
        const auto footprint = entity->GetData<ComponentMapObjectData>();
        if (!footprint || !footprint->IsClickable() || GetInteractionHandle(candidate) != &handle) continue;
        if (IsQueued(candidate) || !handle.CanInteract(candidate) || !handle.CanReach(candidate)) continue;
        closest = entity;
        least = distance;
    }
    return closest;
}

// The queue -----------------------------------------------------------------------------------------------------------

std::vector<InteractionTarget> EntityAvatar::QueueTargets() {
    std::vector<InteractionTarget> targets;
    for (const QueuedTarget& queued : queueTargets) targets.push_back(queued.target);
    return targets;
}

bool EntityAvatar::IsQueued(const InteractionTarget& target) {
    return std::ranges::find(queueTargets, target, &QueuedTarget::target) != queueTargets.end();
}

bool EntityAvatar::Unqueue(const std::function<bool(const QueuedTarget&)>& match) {
    // The prices are subtracted while the entries still exist, because only the entries know their
    // shares.
    for (const QueuedTarget& queued : queueTargets) {
        if (match(queued)) RemoveFromCommonPrice(queued.reserved);
    }
    return std::erase_if(queueTargets, match) > 0;
}

void EntityAvatar::CheckQueue() {
    // StartOrQueue starts a queued target even on a busy avatar, so the test has to be made here.
    if (IsBusy()) return;
    // QueueTargets returns a copy. Starting a target removes it from the queue, which would
    // invalidate a loop over the queue itself.
    for (const InteractionTarget& target : QueueTargets()) {
        if (InteractWith(target).State()) return;
    }
}

void EntityAvatar::RemoveFromCommonPrice(const ItemList& price) {
    for (const Shared<Item>& item : price) {
        const auto total =
            std::ranges::find_if(CommonPrice, [&](const Shared<Item>& entry) { return entry->IsSameType(*item); });
        // A kind of item without an entry is ignored. The entry stays in the list after the
        // subtraction.
        if (total != CommonPrice.end()) **total -= *item;
    }
}

void EntityAvatar::ReleasePrice() {
    if (active) Release(*active);
}

void EntityAvatar::Release(Interaction& paid) {
    // ReleasePrice may already have run during the interaction. The share is empty then, and the
    // call from End does nothing.
    if (paid.reserved.empty()) return;
    RemoveFromCommonPrice(std::exchange(paid.reserved, {}));
    // An open purchase dialog still asks for the price that has just been paid.
    if (const Action<> again = std::exchange(offerAgain, {})) again();
}

// Movement ------------------------------------------------------------------------------------------------------------

bool EntityAvatar::MoveTo(Vec3 position) {
    return avatarView ? avatarView->MoveToPosition(position) : TeleportTo(position);
}

bool EntityAvatar::TeleportTo(Vec3 point, std::optional<Vec3> turnPosition) {
    // Read before the move, because both events report where the avatar came from.
    const Vec3 start = ViewObjectWorldPosition();
    if (!OnCanTeleport.AllOr(true, start, point)) return false;
    SetViewObjectWorldPosition(point);
    if (turnPosition && avatarView) avatarView->Appearance()->TurnToward(*turnPosition);
    OnTeleport.Raise(start, point);
    return true;
}

void EntityAvatar::Stop() {
    if (avatarView) avatarView->Stop();
}

// EntityAvatarManager -------------------------------------------------------------------------------------------------

void EntityAvatarManager::Register(EntityAvatar& avatar) {
    // The new avatar goes before the first one of lower priority, or to the end. With 5, 3, 3
    // registered, a 4 lands second and another 3 lands last.
    const auto isLower = [&](const Ref<EntityAvatar>& other) { return other->Priority() < avatar.Priority(); };
    avatars.emplace(std::ranges::find_if(avatars, isLower), &avatar);
}

bool EntityAvatarManager::IsBusy() {
    return std::ranges::any_of(avatars, [](const Ref<EntityAvatar>& avatar) { return avatar->IsBusy(); });
}

Ref<EntityAvatar> EntityAvatarManager::GetInteractionAvatar(const InteractionTarget& target, Preference preference) {
    const std::optional<Vec3> place = target ? NavUtilities::TryGetPosition(*target) : std::nullopt;
    const auto distanceOf = [&](const EntityAvatar& avatar) {
        // Without a place all distances are 0, so no later avatar counts as closer.
        return place ? Distance(*place, avatar.ViewObjectPosition()) : 0;
    };
    Ref<EntityAvatar> chosen;
    for (const Ref<EntityAvatar>& avatar : avatars) {
        if (!avatar->CanInteractWith(target)) continue;
        // The first avatar that can take the target is chosen even if it is busy. With both
        // preferences, a later one must be free and strictly closer: if the first is busy at
        // distance 4, a free one at 9 doesn't replace it, but a free one at 2 does.
        if (chosen && preference.prioritizeFree && avatar->IsBusy()) continue;
        if (chosen && preference.prioritizePosition && distanceOf(*avatar) >= distanceOf(*chosen)) continue;
        chosen = avatar;
    }
    return chosen;
}

Ref<InteractionHandle> EntityAvatarManager::GetInteractionHandle(const InteractionTarget& target) {
    const Ref<EntityAvatar> avatar = GetInteractionAvatar(target);
    return avatar ? avatar->GetInteractionHandle(target) : nullptr;
}

RoutineRef<> EntityAvatarManager::InteractWith(const InteractionTarget& target) {
    const Ref<EntityAvatar> avatar = GetInteractionAvatar(target);
    return avatar ? avatar->InteractWith(target) : RoutineRef<>();
}

void EntityAvatarManager::CheckQueue() {
    // The loop runs over a copy, so it stays valid if a started interaction leads to avatars being
    // registered or unregistered.
    for (const Ref<EntityAvatar>& avatar : std::vector(avatars)) {
        if (avatar) avatar->CheckQueue();
    }
}

}  // namespace Tolvar::SDK
