#pragma once

#include <limits>

#include "characters/avatar/InteractionAnimation.h"

namespace Tolvar::SDK {

/// A figure that the player sends over the map to work on targets. Its handles decide what it can do with a target. It
/// runs one interaction at a time; further targets wait in a queue that all avatars share.
class EntityAvatar : public EntityBase {
public:
    static void Describe(TypeBuilder<EntityAvatar>& type);

    /// Empties the queue and the common price. It runs when the profile unloads.
    static void ResetStatics();
    /// Start-up hook.
    static void SubscribeEvents();

    /// Raised for all avatars. The end event also follows a cancel.
    static StaticEvent<InteractionHandle&, const InteractionTarget&> OnInteractionBegin, OnInteractionEnd;
    static StaticEvent<EntityAvatar&, EntityBase&> OnComeInToTarget;
    /// Both are raised with the start and the destination. A listener of OnCanTeleport returns false to veto.
    Event<bool(Vec3, Vec3)> OnCanTeleport;
    Event<Vec3, Vec3> OnTeleport;

    /// These return the main avatar and its view, or null.
    static Ref<EntityAvatar> Instance();
    static Ref<EntityAvatarView> View();

    const Ref<EntityAvatarView>& AvatarView() const { return avatarView; }
    int Priority() const { return priority; }
    bool ShowNextEntity() const { return showNextEntity; }

    /// The record whose template gives the avatar its look. Null selects the avatar's own record.
    const SDK::EntityData& ViewObjectSource() const { return viewObjectSource ? *viewObjectSource : EntityData(); }
    void SetViewObjectSource(Ref<SDK::EntityData> source);

    // Interactions ----------------------------------------------------------------------------------------------------

    /// Returns whether an interaction runs, or the avatar is held in the state IDLE.
    bool IsBusy() const { return active || CurrentEntityState() == EntityState::IDLE; }
    /// These return null while no interaction runs.
    InteractionTarget ActiveInteractionTarget() const { return active ? active->target : nullptr; }
    Ref<InteractionHandle> ActiveInteractionHandle() const { return active ? active->handle : nullptr; }

    /// Returns the first handle that is the primary one for `target`, or else the first that can handle it.
    Ref<InteractionHandle> GetInteractionHandle(const InteractionTarget& target) const;
    bool CanInteractWith(const InteractionTarget& target) const { return static_cast<bool>(FindReadyHandle(target)); }

    /// Starts an interaction and returns its routine. If the avatar is busy, the target is queued instead, once the
    /// player has its price. The handle has no State unless an interaction was started. A target that is already
    /// queued starts at once, even if the avatar is busy.
    RoutineRef<> InteractWith(const InteractionTarget& target) { return StartOrQueue(FindReadyHandle(target), target); }
    RoutineRef<> InteractWith(const Ref<InteractionHandle>& handle, const InteractionTarget& target);

    /// These return false if the running interaction refuses to be cancelled.
    bool CancelInteractWith(const InteractionTarget& target);
    bool CancelInteractAll();

    /// Returns the entity nearest to `target` that the same handle could work on next, or null.
    Ref<EntityBase> GetClosestTarget(InteractionHandle& handle, const InteractionTarget& target) const;
    void ComeInToTarget(EntityBase& target) { OnComeInToTarget.Raise(*this, target); }

    // The queue -------------------------------------------------------------------------------------------------------

    static std::vector<InteractionTarget> QueueTargets();
    static bool IsQueued(const InteractionTarget& target);
    bool AllowQueue(const InteractionTarget& target) const { return allowQueue && !IsQueued(target); }
    /// Starts the first queued target that this avatar can take, unless it is busy.
    void CheckQueue();

    /// The summed price of the queued and running interactions, with one entry for each kind of item.
    static ItemList CommonPrice;
    static void RemoveFromCommonPrice(const ItemList& price);
    /// Takes the running interaction's price out of CommonPrice. A handle that charges before the interaction ends
    /// calls this.
    void ReleasePrice();

    // Movement --------------------------------------------------------------------------------------------------------

    /// Walks to `position`, or teleports there if the avatar has no view. Returns false if it can't get there.
    bool MoveTo(Vec3 position);
    /// Returns false if a listener of OnCanTeleport vetoes.
    bool TeleportTo(Vec3 point, std::optional<Vec3> turnPosition = {});
    void Stop();

    void Destroy(EntityDestruction destruction = {}) override;
    Shared<JsonObject> Serialize() override;
    void Deserialize(const Shared<JsonObject>& saved) override;

protected:
    void Init() override;
    void Deinit() override;
    Ref<SceneObject> ViewObjectInstantiate(const SDK::EntityData& shown) override;
    void OnViewDisable() override;

private:
    struct QueuedTarget {
        InteractionTarget target;
        ItemList reserved;  // what was added to CommonPrice for it
    };
    struct Interaction : Counted {
        Ref<InteractionHandle> handle;
        InteractionTarget target;
        ItemList reserved;
        Shared<InteractionAnimation> animation;
    };

    /// Removes the queued targets that satisfy `match`, along with their share of the common price.
    static bool Unqueue(const std::function<bool(const QueuedTarget&)>& match);
    bool CanTakeTargets() const { return avatarView && (allowQueue || !IsBusy()); }
    Ref<InteractionHandle> FindReadyHandle(const InteractionTarget& target) const;
    RoutineRef<> StartOrQueue(const Ref<InteractionHandle>& handle, const InteractionTarget& given);
    void OfferForQueue(const InteractionTarget& target, const InteractionPayment& payment);
    Routine<> Run(Shared<Interaction> interaction);
    void End(Interaction& interaction);
    void Release(Interaction& paid);
    void DropView();
    void OnAfterLoaded();

    static std::vector<QueuedTarget> queueTargets;

    std::vector<Shared<InteractionHandle>> handles;
    bool isClickable = false, showNextEntity = false, allowQueue = false, resetPosition = false;
    float maxNextDistance = std::numeric_limits<float>::max();  // a squared distance
    int priority = 0;

    Ref<EntityAvatarView> avatarView;
    Ref<SDK::EntityData> viewObjectSource;
    Shared<Interaction> active;
    Action<> offerAgain;  // Set while the player is asked to buy what a queued target costs.
};

/// The registry of all avatars. It picks the one that serves a target.
class EntityAvatarManager {
public:
    static void Register(EntityAvatar& avatar);
    static void Unregister(EntityAvatar& avatar) { std::erase(avatars, Ref(&avatar)); }
    static void Reset() { avatars.clear(); }

    /// Returns the avatars by descending priority, and then in order of registration.
    static const std::vector<Ref<EntityAvatar>>& Avatars() { return avatars; }
    static Ref<EntityAvatar> Main() { return Exists() ? avatars.front() : nullptr; }
    static bool Exists() { return !avatars.empty(); }
    static bool IsBusy();

    struct Preference {
        bool prioritizeFree, prioritizePosition;
    };
    /// Returns the first avatar that can take `target`, unless a later one meets all of the given preferences.
    static Ref<EntityAvatar> GetInteractionAvatar(const InteractionTarget& target,
                                                  Preference preference = {true, true});
    static Ref<InteractionHandle> GetInteractionHandle(const InteractionTarget& target);

    static RoutineRef<> InteractWith(const InteractionTarget& target);
    static RoutineRef<> InteractWith(InteractionHandle& handle, const InteractionTarget& target) {
        return handle.Owner->InteractWith(&handle, target);
    }
    static bool CancelInteractWith(EntityAvatar& avatar, const InteractionTarget& target) {
        return avatar.CancelInteractWith(target);
    }
    static bool CancelInteractAll(EntityAvatar& avatar) { return avatar.CancelInteractAll(); }
    static void CheckQueue();

private:
    static inline std::vector<Ref<EntityAvatar>> avatars;
};

/// Informs the input layer of what avatars and their animators are doing. The first argument is always the avatar.
class AvatarIntermediaryController {
public:
    /// Raised when a target was queued, when an interaction starts, and when the walk to its target has ended.
    static StaticEvent<EntityBase&, const InteractionTarget&> OnSetAsTarget, OnInteractStart, OnComeInToTarget;
    /// Raised when an interaction has ended and the queue is empty.
    static StaticEvent<EntityBase&> OnQueueComplete;

    static void SetAsTarget(EntityBase& owner, const InteractionTarget& target) { OnSetAsTarget.Raise(owner, target); }
    static void InteractStart(EntityBase& owner, const InteractionTarget& target) {
        OnInteractStart.Raise(owner, target);
    }
    static void ComeInToTarget(EntityBase& owner, const InteractionTarget& target) {
        OnComeInToTarget.Raise(owner, target);
    }
    static void QueueComplete(EntityBase& owner) { OnQueueComplete.Raise(owner); }
};

}  // namespace Tolvar::SDK
