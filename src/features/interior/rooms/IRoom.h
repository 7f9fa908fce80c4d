#pragma once

#include <map>

#include "engine/events/Event.h"
#include "engine/scene/SceneObject.h"
#include "interior/rooms/RoomDatabase.h"

namespace Tolvar::SDK {

/// A player's progress in one room. Whether a stage is finished is computed from the looks of the items, never stored.
/// Stages and groups that are passed in must belong to the room's record.
class IRoom : public Counted, public ISerializable<> {
public:
    using LockType = RoomItemGroup::LockType;
    using Stages = std::vector<const RoomStage*>;
    /// Maps item names to variant names. An item with an empty look shows nothing.
    using Looks = std::map<std::string, std::string, std::less<>>;

    struct Pick {
        IRoom& room;
        std::string item, variant;
    };
    struct Unlock {
        IRoom& room;
        std::string item, variant;
        LockType lockType;
    };
    struct Selection {
        const RoomStage* stage = nullptr;
        std::string variant;
    };

    Event<const Unlock&> OnVariantUnlocked;
    /// Passes the item and the variant of every pick, even if the look doesn't change.
    Event<const std::string&, const std::string&> OnVariantPicked;
    /// Passes the items and the reward's number, counted from 1.
    Event<const ItemList&, int> OnRoomCollectReward;
    Event<const RoomStage*, const std::string&> OnSelectVariant;
    Event<> OnRoomFirstOpen;

    virtual const Looks& ItemState() const = 0;
    virtual const Ref<RoomData>& Data() const = 0;
    virtual const std::vector<VariantUnlock>& Unlocks() const = 0;
    virtual bool IsUnlock() const = 0;
    virtual void SetUnlock(bool isUnlocked) = 0;
    virtual bool WasOpen() const = 0;
    virtual int LastRewardingStep() const = 0;
    /// Returns the variant that the player is previewing.
    virtual const Selection& CurrentSelectedVariant() const = 0;

    virtual void FirstOpen() = 0;
    virtual void SelectVariant(const RoomStage* stage, std::string variant) = 0;
    virtual std::string GetItemState(std::string_view item) const = 0;
    /// Returns the lock of a variant that is still locked, or null.
    virtual const RoomItemGroup::LockedStepVariant* CheckItemVariantUnlock(const RoomItemGroup& group,
                                                                           const std::string& variant) const = 0;
    /// Forgets all progress.
    virtual void ToDefaultState() = 0;
    virtual int GetFinishedCount() const = 0;
    /// These two take no payment; that is up to the caller.
    virtual void UnlockVariant(const RoomItemGroup& group, const std::string& variant, LockType lockType) = 0;
    virtual void PickVariantInStage(const RoomStage& stage, const std::string& variant) = 0;
    virtual bool StepComplete(const RoomStage& stage) const = 0;
    /// Returns whether the stage is finished, or was applied and is waiting for its delay to pass.
    virtual bool StepPaid(const RoomStage& stage) const = 0;
    /// Returns whether the player has changed the room since it was loaded.
    virtual bool HaveProgress() const = 0;
    /// Returns the stages that are on offer now.
    virtual Stages GetNextSteps() const = 0;
    /// Returns the finished stages whose look can be chosen again, one per group, last stage first.
    virtual Stages GetRepeatable() const = 0;

    /// Returns false if a reward is waiting when `finishedCount` stages are finished.
    virtual bool RewardCollected(int finishedCount) const = 0;
    /// Returns whether any reward is left, due or not.
    virtual bool RewardAvailable() const = 0;
    /// Gives the next reward if it is due. Returns true only if a listener of Room::OnCollectReward presents it.
    virtual bool GiveReward(SceneObject* source, const Action<>& onComplete) = 0;
};

}  // namespace Tolvar::SDK
