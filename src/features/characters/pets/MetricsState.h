#pragma once

#include <vector>

#include "characters/pets/CompanionState.h"
#include "engine/events/Subscriptions.h"
#include "items/stacks/Item.h"

namespace Tolvar::SDK {

/// Labels a need. The pet's view chooses an animation by it.
enum class MetricType : uint8_t { Hunger, Warmth, Happiness, Thirst };

/// One need of a pet. It is filled either by swipes or by items, each kind of which has a counter of its own.
class MetricSettings final : public Counted {
public:
    static void Describe(TypeBuilder<MetricSettings>& type);

    /// With RandomReset, each counter is emptied only with the need's `resetChance`.
    enum class ResetMode : uint8_t { FullReset, RandomReset };

    /// The counter of one kind of item.
    struct ItemSettings {
        static void Describe(TypeBuilder<ItemSettings>& type);

        int ID() const { return itemType ? itemType->ID() : Item::NoID; }
        bool IsFull() const { return Current >= max; }
        /// Adds the points for the whole part of `count`. Returns false if the counter is full or `count` isn't
        /// positive.
        bool Add(double count);

        Ref<ItemData> itemType;
        int meterPerItem = 15, max = 100;
        int Current = 0;
    };

    /// A change raises OnFilled if it leaves the need full, and OnChanged otherwise. A reset raises neither.
    static StaticEvent<MetricSettings&> OnFilled, OnChanged;

    MetricType Kind() const { return kind; }
    int Max() const { return max; }
    bool IsSwipeType() const { return isSwipeType; }
    const std::vector<ItemSettings>& Items() const { return items; }
    /// Returns null if the need doesn't take this item.
    ItemSettings* FindItem(int itemId);

    /// Returns the points of a swipe need, or the sum of the item counters.
    int Current() const;
    /// Has no effect on an item need.
    void SetCurrent(int points) { current = points; }
    bool IsFull() const { return Current() >= max; }

    bool Add(const Item& item);
    void Swipe();
    void Reset() { Reset(mode); }
    void Reset(ResetMode how);

private:
    void InvokeChangeEvent() { (IsFull() ? OnFilled : OnChanged).Raise(*this); }

    MetricType kind = MetricType::Hunger;
    int max = 100;
    bool isSwipeType = false;
    std::vector<ItemSettings> items;
    ResetMode mode = ResetMode::FullReset;
    float resetChance = 0.5f;
    int current = 0;
};

/// The state in which the player feeds and strokes the pet. The pet moves on as soon as all its needs are full.
class MetricsState final : public CompanionState {
public:
    static void Describe(TypeBuilder<MetricsState>& type);

    /// Raised after a need was reset, fed or swiped.
    static StaticEvent<MetricsState&, MetricSettings&> OnStateChanged;

    const std::vector<Shared<MetricSettings>>& Metrics() const { return metrics; }
    /// Returns the first need that is filled by swipes, or null.
    Ref<MetricSettings> SwipeMetric() const;
    /// Returns whether the counter of this item is full.
    bool ItemPresent(int itemId) const;

    /// Feeds the item from the inventory. Returns false if the player lacks it or no need accepts it.
    bool AddItem(const Item& item);
    bool AddItem(int itemId) { return AddItem(Item(itemId, 1)); }
    void MakeSwipe();

    Shared<JsonObject> Serialize() const override;
    void Deserialize(const Shared<JsonObject>& saved) override;

private:
    void Activate() override;
    void Deactivate() override { subscriptions.Clear(); }
    void OnRestored() override;
    bool AreAllFull() const;
    void CheckState(const MetricSettings& filled);

    std::vector<Shared<MetricSettings>> metrics;  // Saves refer to the positions in this list.
    Subscriptions subscriptions;
};

}  // namespace Tolvar::SDK
