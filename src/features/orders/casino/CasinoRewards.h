#pragma once

#include "core/extensions/WeightedList.h"
#include "items/inventory/PlayerItems.h"
#include "items/triggers/TriggerData.h"

// The prizes of the wheel, and the generators that choose them.

namespace Tolvar::SDK {

class TaskData;

/// A prize. Prizes are compared by identity.
class ICasinoReward : public Counted {
public:
    virtual bool CanCollect(int /*kBonus*/) const { return true; }
    /// Returns whether a multiple of the prize is worth more.
    virtual bool CanMultiply() const { return true; }
    /// Grants the prize `kBonus` times. Returns false if nothing was granted.
    virtual bool TryCollect(SceneObject* source, DisplayType displayType, int kBonus) = 0;
    virtual Ref<Sprite> GetIcon() const = 0;
    /// Returns the prize's count or caption.
    virtual std::string GetText() const = 0;
    virtual Shared<ICasinoReward> Clone() const = 0;
};

/// A prize of one item. It ignores the limit of the storage.
class CasinoTaskReward final : public ICasinoReward {
public:
    explicit CasinoTaskReward(Shared<SDK::Item> item) : Item(std::move(item)) {}

    Shared<SDK::Item> Item;

    bool TryCollect(SceneObject* source, DisplayType displayType, int kBonus) override;
    Ref<Sprite> GetIcon() const override { return Item->Icon(); }
    std::string GetText() const override;
    Shared<ICasinoReward> Clone() const override { return MakeShared<CasinoTaskReward>(Item); }
};

/// A prize that fires triggers. Its icon and text describe the first of them.
class CasinoWeightedReward final : public ICasinoReward {
public:
    static void Describe(TypeBuilder<CasinoWeightedReward>& type);

    float Weight() const { return weight; }
    const std::vector<TriggerCallRecord>& TriggerRecords() const { return triggerRecords; }
    bool textNotEmpty() const { return !customText.empty(); }
    std::string LocalizedText() const;

    /// Returns false for a prize that only starts effects: more power doesn't make them last longer.
    bool CanMultiply() const override;
    bool TryCollect(SceneObject* source, DisplayType displayType, int kBonus) override;
    Ref<Sprite> GetIcon() const override;
    std::string GetText() const override;
    Shared<ICasinoReward> Clone() const override;

private:
    Ref<TriggerData> FirstTrigger() const { return triggerRecords.empty() ? nullptr : triggerRecords[0].trigger; }

    std::string customText;
    Ref<Sprite> customIcon;
    bool needLocalization = false;  // `customText` is a text key.
    float weight = 1;               // The relative chance of winning it once it is on the wheel.
    std::vector<TriggerCallRecord> triggerRecords;
};

/// The prizes on the wheel in the order of its sectors, with their chances.
using WeightedRewardList = WeightedList<Shared<ICasinoReward>>;

/// Decides which prizes stand on the wheel and which one is won, and saves prizes of its own kind.
class CasinoRewardGenerator : public Counted {
public:
    static void Describe(TypeBuilder<CasinoRewardGenerator>&) {}

    virtual WeightedRewardList GenerateRewards(int count) = 0;
    /// Returns null if no prize has a chance.
    virtual Shared<ICasinoReward> DetermineReward(const WeightedRewardList& prizes) { return prizes.GetRandom(); }
    /// Returns true if the win is always decided before the wheel turns, and false if it may be left to the wheel.
    virtual bool UsePresetReward() const { return true; }

    /// Returns null for a prize of another kind.
    virtual Shared<JsonObject> Serialize(const Shared<ICasinoReward>& prize) const = 0;
    /// A record that names no valid prize gives a new one.
    virtual Shared<ICasinoReward> Deserialize(const Shared<JsonObject>& saved) = 0;
    /// The prizes of a saved list have equal chances.
    WeightedRewardList DeserializeList(const JsonArray& saved);
};

/// Fills the wheel from a list, without repeats as far as the list allows. Only the win depends on the weights.
class CasinoWeightedRewardGenerator final : public CasinoRewardGenerator {
public:
    static void Describe(TypeBuilder<CasinoWeightedRewardGenerator>& type);

    const std::vector<Shared<CasinoWeightedReward>>& WeightedRewards() const { return weightedRewards; }

    WeightedRewardList GenerateRewards(int count) override;
    Shared<JsonObject> Serialize(const Shared<ICasinoReward>& prize) const override;
    Shared<ICasinoReward> Deserialize(const Shared<JsonObject>& saved) override;

private:
    /// Returns a random record, with the warning that records are being reused. Null if there are no records.
    Shared<CasinoWeightedReward> Reuse() const;

    std::vector<Shared<CasinoWeightedReward>> weightedRewards;
};

/// Fills the wheel with the items that generated tasks request. All have the same chance.
class CasinoTaskRewardGenerator final : public CasinoRewardGenerator {
public:
    static void Describe(TypeBuilder<CasinoTaskRewardGenerator>& type);

    WeightedRewardList GenerateRewards(int count) override;
    bool UsePresetReward() const override { return false; }
    Shared<JsonObject> Serialize(const Shared<ICasinoReward>& prize) const override;
    Shared<ICasinoReward> Deserialize(const Shared<JsonObject>& saved) override;

private:
    /// Returns the items of a new task, and at least one.
    ItemList GenerateItems() const;

    Ref<TaskData> rewardGenerator;
};

}  // namespace Tolvar::SDK
