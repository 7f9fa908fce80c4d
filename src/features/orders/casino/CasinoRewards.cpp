/*
 * Implements the prizes of the wheel and the generators that fill it, save its prizes and load
 * them again. The weighted generator hands out the records of its own list and saves a prize as a
 * position in that list. The task generator makes new prizes from the items that a generated task
 * requests, so it saves the whole item. Both replace a saved prize that can't be restored with
 * another one, so loading can log a warning or generate a new task.
 */
#include "orders/casino/CasinoRewards.h"

#include <algorithm>

#include "core/data/JSONHelper.h"
#include "core/data/NumberShortener.h"
#include "core/localisation/Language.h"
#include "engine/drawing/Sprite.h"
#include "engine/log/Log.h"
#include "items/tasks/QuestInfo.h"
#include "items/tasks/TaskData.h"

namespace Tolvar::SDK {

// Prizes --------------------------------------------------------------------------------------------------------------

bool CasinoTaskReward::TryCollect(SceneObject* source, DisplayType displayType, int kBonus) {
    // A count of 5 with a bonus of 2 adds 10. The result matters to the wheel, which keeps the
    // prize and the price if nothing was added.
    return PlayerItems::Current()->AddItem(Item->ID(), Item->Count() * kBonus, source, ProcessMethod::NoCheck,
                                           displayType);
}

std::string CasinoTaskReward::GetText() const { return fmt::format("{}", Item->Count()); }

void CasinoWeightedReward::Describe(TypeBuilder<CasinoWeightedReward>& type) {
    type.Field("customText", &CasinoWeightedReward::customText)
        .Field("customIcon", &CasinoWeightedReward::customIcon)
        .Field("needLocalization", &CasinoWeightedReward::needLocalization)
        .Field("weight", &CasinoWeightedReward::weight)
        .Field("triggerRecords", &CasinoWeightedReward::triggerRecords);
}

std::string CasinoWeightedReward::LocalizedText() const {
    return needLocalization ? Language::Get(customText) : customText;
}

// One record without effects is enough to make a multiple worthwhile: an item trigger beside an
// effect trigger gives true, two effect triggers give false. The empty list is tested apart
// because `all_of` is true for it, which would turn the answer to false.
bool CasinoWeightedReward::CanMultiply() const {
    const auto startsEffect = [](const TriggerCallRecord& call) {
        return call.trigger && !call.trigger->GetEffects().empty();
    };
    return triggerRecords.empty() || !std::ranges::all_of(triggerRecords, startsEffect);
}

bool CasinoWeightedReward::TryCollect(SceneObject*, DisplayType, int kBonus) {
    for (const TriggerCallRecord& record : triggerRecords) record.Fire(kBonus);
    // Reports success even without records, so the wheel takes the price and clears the prize.
    return true;
}

Ref<Sprite> CasinoWeightedReward::GetIcon() const {
    // The custom icon wins over the trigger's. The result is null if there is neither.
    return customIcon || !FirstTrigger() ? customIcon : FirstTrigger()->Icon();
}

// The caption depends on what the first trigger gives. A single item shows the custom text or else
// its shortened count; a single effect shows its power and then the text, so power 30 with the
// text "min" reads "30 min". Any mixture shows the trigger's name.
std::string CasinoWeightedReward::GetText() const {
    const Ref<TriggerData> trigger = FirstTrigger();
    if (!trigger) return LocalizedText();
    const int power = triggerRecords[0].power;
    const ItemList items = trigger->GetItems(power);
    const size_t effects = trigger->GetEffects().size();
    if (items.size() == 1 && effects == 0)
        return textNotEmpty() ? LocalizedText() : ToStringShortened(items[0]->Count());
    if (items.empty() && effects == 1) return std::to_string(power) + (textNotEmpty() ? " " + LocalizedText() : "");
    return trigger->Name();
}

Shared<ICasinoReward> CasinoWeightedReward::Clone() const {
    const auto copy = MakeShared<CasinoWeightedReward>();
    copy->triggerRecords = triggerRecords;
    copy->customText = customText;
    copy->customIcon = customIcon;
    return copy;
}

// Generators ----------------------------------------------------------------------------------------------------------

WeightedRewardList CasinoRewardGenerator::DeserializeList(const JsonArray& saved) {
    WeightedRewardList prizes;
    for (const Value& record : saved) {
        // A null prize is skipped, so the list can come out shorter than the saved one.
        if (Shared<ICasinoReward> prize = Deserialize(JSONHelper::GetRecord(record))) prizes.Add(std::move(prize));
    }
    return prizes;
}

void CasinoWeightedRewardGenerator::Describe(TypeBuilder<CasinoWeightedRewardGenerator>& type) {
    type.Base<CasinoRewardGenerator>().Field("weightedRewards", &CasinoWeightedRewardGenerator::weightedRewards);
}

WeightedRewardList CasinoWeightedRewardGenerator::GenerateRewards(int count) {
    // Shuffles a copy, because saved prizes refer to positions in `weightedRewards`. The copy
    // holds the same prize objects, which keeps comparison by identity working.
    std::vector<Shared<CasinoWeightedReward>> unused = weightedRewards;
    Random::Shared().Shuffle(unused);
    WeightedRewardList prizes;
    for (int i = 0; i < count; ++i) {
        // With 3 records and a count of 5, the first three sectors get each record once and the
        // last two get random repeats. Without records nothing is added and the list stays empty.
        if (const auto prize = i < std::ssize(unused) ? unused[i] : Reuse()) prizes.Add(prize, prize->Weight());
    }
    return prizes;
}

Shared<CasinoWeightedReward> CasinoWeightedRewardGenerator::Reuse() const {
    Log::Warning(
        "[CasinoWeightedRewardGenerator] WeightedRewards count is less than sectors count, reward was reused in "
        "generation");
    // The pick ignores the weights; these count only when a prize is won.
    return weightedRewards.empty() ? nullptr : Random::Shared().Pick(weightedRewards);
}

Shared<JsonObject> CasinoWeightedRewardGenerator::Serialize(const Shared<ICasinoReward>& prize) const {
    const auto* record = dynamic_cast<CasinoWeightedReward*>(prize.Get());
    if (record == nullptr) return nullptr;
    const auto saved = MakeShared<JsonObject>();
    // Only the position is stored, so reordering the configured list changes what existing saves
    // mean.
    saved->Set("ri", ExList::IndexOf(weightedRewards, [&](const auto& each) { return each.Get() == record; }));
    return saved;
}

Shared<ICasinoReward> CasinoWeightedRewardGenerator::Deserialize(const Shared<JsonObject>& saved) {
    // A missing position becomes -1, which is out of range and leads to a random record.
    const int index = JSONHelper::Get(saved, "ri", -1);
    return ExList::IsInRange(weightedRewards, index) ? weightedRewards[index] : Reuse();
}

void CasinoTaskRewardGenerator::Describe(TypeBuilder<CasinoTaskRewardGenerator>& type) {
    type.Base<CasinoRewardGenerator>().Field("rewardGenerator", &CasinoTaskRewardGenerator::rewardGenerator);
}

// Takes what the task requests, not what it pays. If that is nothing, 100 coins stand in, so
// callers can pick from the list without checking it.
ItemList CasinoTaskRewardGenerator::GenerateItems() const {
    constexpr double Consolation = 100;
    const Shared<QuestInfo> task = rewardGenerator->Generate();
    ItemList items = task ? Item::Process(QuestHelper::ToItems(task->Tasks), [](Item&) {}) : ItemList();
    if (!items.empty()) return items;
    Log::Error("Empty tasks generated for {}", rewardGenerator->Name());
    return {MakeShared<Item>(Item::Coin(), Consolation)};
}

WeightedRewardList CasinoTaskRewardGenerator::GenerateRewards(int count) {
    WeightedRewardList prizes;
    // Generates tasks until the wheel is full. With a count of 5 and three items per task, the
    // second task supplies two and its third item is dropped. The loop ends because GenerateItems
    // gives at least one item each time.
    while (std::ssize(prizes) < count) {
        ItemList pool = GenerateItems();
        Random::Shared().Shuffle(pool);
        for (const Shared<Item>& item : pool) {
            // Inserting at the front reverses the order: the item drawn last stands in the first
            // sector.
            if (std::ssize(prizes) < count) prizes.Insert(0, MakeShared<CasinoTaskReward>(item));
        }
    }
    return prizes;
}

Shared<JsonObject> CasinoTaskRewardGenerator::Serialize(const Shared<ICasinoReward>& prize) const {
    const auto* reward = dynamic_cast<CasinoTaskReward*>(prize.Get());
    if (reward == nullptr) return nullptr;
    const auto saved = MakeShared<JsonObject>();
    if (reward->Item) saved->Set("gi", reward->Item->Serialize());
    return saved;
}

Shared<ICasinoReward> CasinoTaskRewardGenerator::Deserialize(const Shared<JsonObject>& saved) {
    if (const auto record = JSONHelper::GetRecord(saved, "gi")) {
        // An item whose data can't be found is not restored; the code below replaces it.
        if (const auto item = MakeShared<Item>(record); item->Data()) return MakeShared<CasinoTaskReward>(item);
    }
    const ItemList items = GenerateItems();
    return MakeShared<CasinoTaskReward>(Random::Shared().Pick(items));
}

}  // namespace Tolvar::SDK
