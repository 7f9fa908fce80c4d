#pragma once

#include "interior/rooms/IRoom.h"

namespace Tolvar::SDK {

class Room final : public IRoom {
public:
    /// Presents a reward that is already in the inventory. The listener may call the action when it has finished.
    static StaticEvent<const ItemList&, const Action<>&> OnCollectReward;

    explicit Room(Ref<RoomData> record, const Shared<JsonObject>& saved = nullptr);

    const Looks& ItemState() const override { return itemState; }
    const Ref<RoomData>& Data() const override { return data; }
    const std::vector<VariantUnlock>& Unlocks() const override { return unlocks; }
    bool IsUnlock() const override { return roomUnlock; }
    void SetUnlock(bool isUnlocked) override { roomUnlock = isUnlocked; }
    bool WasOpen() const override { return wasOpen; }
    int LastRewardingStep() const override { return lastRewardingStep; }
    const Selection& CurrentSelectedVariant() const override { return selection; }

    void FirstOpen() override;
    void SelectVariant(const RoomStage* stage, std::string variant) override;
    std::string GetItemState(std::string_view item) const override;
    const RoomItemGroup::LockedStepVariant* CheckItemVariantUnlock(const RoomItemGroup& group,
                                                                   const std::string& variant) const override;
    void ToDefaultState() override;
    int GetFinishedCount() const override;
    void UnlockVariant(const RoomItemGroup& group, const std::string& variant, LockType lockType) override;
    void PickVariantInStage(const RoomStage& stage, const std::string& variant) override;
    bool StepComplete(const RoomStage& stage) const override { return IsFinished(stage.name, stage.level); }
    bool StepPaid(const RoomStage& stage) const override;
    bool HaveProgress() const override { return haveProgress; }
    Stages GetNextSteps() const override;
    Stages GetRepeatable() const override;

    bool RewardCollected(int finishedCount) const override;
    bool RewardAvailable() const override { return nextRewardingStep > 0; }
    bool GiveReward(SceneObject* source, const Action<>& onComplete) override;

    /// Writes looks that are waiting for a stage's delay as if they were applied, because they are paid for.
    Shared<JsonObject> Serialize() const override;
    /// Reports what is malformed in `saved`, and reads the rest.
    void Deserialize(const Shared<JsonObject>& saved) override;

private:
    struct NewLook {
        std::string item, variant;
    };
    struct WaitingStage {
        int ticket;
        const RoomStage* stage;
        std::vector<NewLook> looks;
    };

    const RoomItemGroup::ItemLevel* FindLevel(std::string_view group, int level) const;
    bool IsFinished(std::string_view group, int level) const;
    bool IsToDo(const RoomItemGroup::ItemUpgrade& upgrade) const;
    bool IsOffered(const RoomStage& stage) const;
    bool HasOtherLook(const RoomItemGroup::ItemUpgrade& upgrade) const;
    std::vector<NewLook> LooksOf(const RoomStage& stage, const std::string& variant) const;
    /// Returns false if the look is refused: no item returns to its default, and only an untouched one can be cleared.
    bool Apply(const NewLook& look, Looks& looks) const;
    void PickVariant(const NewLook& look);
    void ApplyWaiting(int ticket);
    int GetNextRewardingStep(int lastStep) const;
    int GetCurrentReward() const;
    void ReadLooks(const JsonObject& state);
    void CarryOverLostLooks(size_t count);

    Ref<RoomData> data;
    Looks itemState;
    std::vector<VariantUnlock> unlocks;
    std::vector<WaitingStage> waiting;
    int lastTicket = 0;
    int lastRewardingStep = 0, nextRewardingStep = -1;
    bool wasOpen = false, haveProgress = false, roomUnlock = false;
    Selection selection;
};

}  // namespace Tolvar::SDK
