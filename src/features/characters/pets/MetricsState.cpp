/*
 * Counts how far a pet's needs are filled and moves the pet on when all of them are full. A need
 * is filled either by swipes, counted in `current`, or by items, each with a counter of its own.
 * Activate empties needs at random and then listens for filled ones, and CheckState asks the owner
 * for the next state once none is left to fill. Saving stores the points, and loading writes them
 * over what Activate set up.
 */
#include "characters/pets/MetricsState.h"

#include <algorithm>
#include <cmath>

#include "characters/pets/EntityCompanion.h"
#include "core/data/JSONHelper.h"
#include "engine/chance/Random.h"
#include "items/inventory/PlayerItems.h"

namespace Tolvar::SDK {

// MetricSettings ------------------------------------------------------------------------------------------------------

constinit StaticEvent<MetricSettings&> MetricSettings::OnFilled, MetricSettings::OnChanged;

void MetricSettings::ItemSettings::Describe(TypeBuilder<ItemSettings>& type) {
    type.Field("itemType", &ItemSettings::itemType)
        .Field("meterPerItem", &ItemSettings::meterPerItem)
        .Field("max", &ItemSettings::max);
}

bool MetricSettings::ItemSettings::Add(double count) {
    if (count <= 0 || IsFull()) return false;
    // Only whole items count, and the sum is capped. With 6 of 10 points and 3 per item, a count
    // of 2.7 adds 6 and gives 10 rather than 12.
    Current = static_cast<int>(std::min<double>(max, Current + meterPerItem * std::trunc(count)));
    return true;
}

void MetricSettings::Describe(TypeBuilder<MetricSettings>& type) {
    type.Name("Tolvar.SDK.Entities.Companion.MetricSettings")
        .Field("need", &MetricSettings::kind)  // In content, the key "type" names a class.
        .Field("max", &MetricSettings::max)
        .Field("isSwipeType", &MetricSettings::isSwipeType)
        .Field("items", &MetricSettings::items)
        .Field("mode", &MetricSettings::mode)
        .Field("resetChance", &MetricSettings::resetChance);
}

MetricSettings::ItemSettings* MetricSettings::FindItem(int itemId) {
    const auto found = std::ranges::find(items, itemId, &ItemSettings::ID);
    // A need of the swipe type takes no items, even if its list has some, so callers get null for
    // it.
    return !isSwipeType && found != items.end() ? &*found : nullptr;
}

int MetricSettings::Current() const {
    if (isSwipeType) return current;
    // The counters are summed without a cap, so the total depends on the limits of the single
    // items and may differ from the need's own maximum.
    int sum = 0;
    for (const ItemSettings& counter : items) sum += counter.Current;
    return sum;
}

bool MetricSettings::Add(const Item& item) {
    ItemSettings* const counter = FindItem(item.ID());
    // Returns false both for an item this need doesn't take and for one whose counter is full, so
    // the caller can offer it to another need.
    if (counter == nullptr || !counter->Add(item.Count())) return false;
    InvokeChangeEvent();
    return true;
}

void MetricSettings::Swipe() {
    if (current >= max) return;
    ++current;
    InvokeChangeEvent();
}

void MetricSettings::Reset(ResetMode how) {
    // A full reset draws no random number. Otherwise each call makes a new draw, so the item
    // counters of one need are emptied independently, and some may keep their points.
    const auto isEmptied = [&] { return how == ResetMode::FullReset || Random::Shared().Unit() <= resetChance; };
    if (isSwipeType && isEmptied()) current = 0;
    for (ItemSettings& counter : items) {
        if (counter.Current > 0 && isEmptied()) counter.Current = 0;
    }
}

// MetricsState --------------------------------------------------------------------------------------------------------

constinit StaticEvent<MetricsState&, MetricSettings&> MetricsState::OnStateChanged;

void MetricsState::Describe(TypeBuilder<MetricsState>& type) {
    type.Name("Tolvar.SDK.Entities.Companion.MetricsState")
        .Base<CompanionState>()
        .Field("metrics", &MetricsState::metrics);
}

Ref<MetricSettings> MetricsState::SwipeMetric() const {
    const auto found = std::ranges::find_if(metrics, [](const auto& need) { return need->IsSwipeType(); });
    return found != metrics.end() ? found->Get() : nullptr;
}

bool MetricsState::ItemPresent(int itemId) const {
    for (const Shared<MetricSettings>& need : metrics) {
        // The first need that takes the item decides, even if a later one takes it too. The result
        // tells whether that counter is full.
        if (const auto* const counter = need->FindItem(itemId)) return counter->IsFull();
    }
    return false;
}

bool MetricsState::AreAllFull() const {
    return std::ranges::all_of(metrics, [](const auto& need) { return need->IsFull(); });
}

void MetricsState::Activate() {
    for (const Shared<MetricSettings>& need : metrics) need->Reset();
    // If the random resets emptied nothing, there would be nothing to fill and the pet could never move on.
    if (!metrics.empty() && AreAllFull()) Random::Shared().Pick(metrics)->Reset(MetricSettings::ResetMode::FullReset);
    // Listeners are told only after all resets are done, so they never see a half-reset set of
    // needs.
    for (const Shared<MetricSettings>& need : metrics) OnStateChanged.Raise(*this, *need);
    subscriptions.Add<&MetricsState::CheckState>(MetricSettings::OnFilled, this);
}

// An update of the game may have lowered the maxima below the saved points.
void MetricsState::OnRestored() {
    if (!metrics.empty() && AreAllFull()) Owner()->NextState();
}

void MetricsState::CheckState(const MetricSettings& filled) {
    // OnFilled is static and also reports the needs of other pets, so the need must be found in
    // this list before the pet may move on.
    if (std::ranges::count(metrics, &filled, &Shared<MetricSettings>::Get) > 0 && AreAllFull()) Owner()->NextState();
}

bool MetricsState::AddItem(const Item& item) {
    PlayerItems& inventory = *PlayerItems::Current();
    // The inventory is checked before any need changes, so points aren't given for items the
    // player lacks. The items are charged only after a need has accepted them.
    if (!inventory.CanRemoveItem(item)) return false;
    for (const Shared<MetricSettings>& need : metrics) {
        if (!need->Add(item)) continue;  // Accepting the item may move the pet to its next state.
        OnStateChanged.Raise(*this, *need);
        inventory.RemoveItem(item, Owner()->ViewGameObject().Get());
        return true;
    }
    return false;
}

void MetricsState::MakeSwipe() {
    const Ref<MetricSettings> need = SwipeMetric();
    if (!need) return;
    need->Swipe();
    OnStateChanged.Raise(*this, *need);
}

Shared<JsonObject> MetricsState::Serialize() const {
    const auto saved = MakeShared<JsonObject>(), needs = MakeShared<JsonObject>(), counters = MakeShared<JsonObject>();
    for (size_t i = 0; i < metrics.size(); ++i) {
        // Needs are keyed by their position, so reordering them in the content would hand a saved
        // swipe count to another need. Item counters are keyed by item ID instead.
        needs->Set(std::to_string(i), metrics[i]->Current());
        for (const MetricSettings::ItemSettings& counter : metrics[i]->Items()) {
            if (counter.Current > 0) counters->Set(std::to_string(counter.ID()), counter.Current);
        }
    }
    saved->Set("cr", needs);
    saved->Set("ct", counters);
    return saved;
}

void MetricsState::Deserialize(const Shared<JsonObject>& saved) {
    const auto needs = JSONHelper::GetRecord(saved, "cr");
    const auto counters = JSONHelper::GetRecord(saved, "ct");
    if (!needs) return;
    for (size_t i = 0; i < metrics.size(); ++i) {
        MetricSettings& need = *metrics[i];
        // Only swipe needs read their total back. For the others the total follows from the item
        // counters, so the saved value is ignored.
        if (need.IsSwipeType()) need.SetCurrent(JSONHelper::Get(needs, std::to_string(i), 0));
        for (const MetricSettings::ItemSettings& each : need.Items()) {
            // The loop variable is const, so the counter to write to is looked up again. For a
            // swipe need the lookup gives null and nothing is read.
            if (auto* const counter = need.FindItem(each.ID())) {
                JSONHelper::TryGet(counters, std::to_string(each.ID()), counter->Current);
            }
        }
    }
}

}  // namespace Tolvar::SDK
