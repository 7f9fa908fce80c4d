/*
 * Evaluates the formulas behind generated tasks and checks a generator's content. Each formula
 * sees layers of arguments: the group's, then the item's from GetItemInfo if there is an item,
 * then the caller's. Item weights are kept in one cache shared by all generators, which inventory
 * changes trim and Reset empties.
 */
#include "items/tasks/TaskData.h"

#include <fmt/format.h>

#include <algorithm>
#include <set>
#include <unordered_map>

#include "engine/assets/Assets.h"
#include "items/inventory/PlayerItems.h"
#include "items/payment/GamePricing.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

namespace {

// By formula, then by item id.
std::unordered_map<const Expression*, std::unordered_map<int, double>> weightCaches;

// A new count changes the argument "C", so the item's weight is dropped under every formula, while
// other items keep theirs.
void ForgetWeights(const ItemChange& change) {
    for (auto& [formula, weights] : weightCaches) weights.erase(change.id);
}

double EvaluateLayered(const Expression& formula, const WeightedItems& group, Expression::Args ofItem,
                       TaskData::ArgumentLists extra) {
    TaskData::ArgumentList ofGroup;
    for (const auto& [name, value] : group.Arguments) ofGroup.emplace_back(name, value);
    // The order decides which value wins. If the group sets "P" to 5 and the item has "P" 8, the
    // formula sees 8, unless a list in `extra` sets "P" again.
    std::vector<Expression::Args> lists{ofGroup, ofItem};
    lists.insert(lists.end(), extra);
    return formula.Evaluate(std::span<const Expression::Args>(lists));
}

}  // namespace

void CurrencyReward::Describe(TypeBuilder<CurrencyReward>& type) {
    type.Field("Type", &CurrencyReward::Type)
        .Field("PriceFormula", &CurrencyReward::PriceFormula)
        .Field("Visibility", &CurrencyReward::Visibility);
}

void TaskCategorySettings::Describe(TypeBuilder<TaskCategorySettings>& type) {
    using Self = TaskCategorySettings;
    type.Base<DatabaseSettings>()
        .Field("CurrencyRewards", &Self::CurrencyRewards)
        .Field("TaskPrice", &Self::TaskPrice)
        .Field("TaskSize", &Self::TaskSize)
        .Field("TaskPositionsMax", &Self::TaskPositionsMax)
        .Field("TaskItemCount", &Self::TaskItemCount)
        .Field("TaskPositionPrice", &Self::TaskPositionPrice)
        .Field("TaskWeightFormula", &Self::TaskWeightFormula)
        .Field("ItemDropProbability", &Self::ItemDropProbability)
        .Field("RewardSize", &Self::RewardSize)
        .Field("RewardPositionsMax", &Self::RewardPositionsMax)
        .Field("RewardItemCount", &Self::RewardItemCount)
        .Field("RewardRemoveZeroCountItem", &Self::RewardRemoveZeroCountItem)
        .Field("RewardPositionPrice", &Self::RewardPositionPrice)
        .Field("RewardWeightFormula", &Self::RewardWeightFormula);
}

StaticEvent<const ItemData&, TaskData::ArgumentList&> TaskData::ProcessArguments;

void TaskData::Describe(TypeBuilder<TaskData>& type) {
    type.Name("Tolvar.SDK.Quests.TaskData")
        .Base<DatabaseEntry>()
        .Field("RequestList", &TaskData::RequestList)
        .Field("RewardList", &TaskData::RewardList)
        .Field("Arguments", &TaskData::Arguments)
        .Field("PremadeQuests", &TaskData::PremadeQuests);
}

void TaskData::SubscribeEvents() { PlayerItems::ItemsUpdatedEventGlobal.Add<&ForgetWeights>(); }
// The keys are formula addresses. If old entries were kept, a new formula at a reused address
// would pick up their weights.
void TaskData::Reset() { weightCaches.clear(); }

Shared<PremadeQuest> TaskData::NewPremade() {
    const auto premade = MakeShared<PremadeQuest>();
    // Counts on Link having raised the maximum over the existing tasks: after ids 0 to 4 this
    // gives 5, and with no tasks the first id is 0. The id must fit in 16 bits.
    premade->ID = static_cast<int16_t>(++premadeQuestMaxID);
    premade->OwnerID = ID();
    return premade;
}

void TaskData::Link() {
    const auto report = [&](std::string_view error) { Assets::Report(fmt::format("{}: {}", AssetId(), error)); };
    // Null entries go first, because the loop below dereferences each one.
    std::erase_if(PremadeQuests, [](const Shared<PremadeQuest>& premade) { return !premade; });
    std::set<int> ids;
    for (const Shared<PremadeQuest>& premade : PremadeQuests) {
        premade->Link(ID());
        // A negative or repeated id is reported, but the task stays in the list. Ids 0, 1, 1 give
        // one report, for the third task.
        if (premade->ID < 0 || !ids.insert(premade->ID).second) report("each premade task needs an ID of its own");
        premadeQuestMaxID = std::max<int>(premadeQuestMaxID, premade->ID);
    }
    for (const WeightedItems& group : RequestList.SourceList) {
        if (group.Size <= 0) report("a requested group needs a Size above 0");
        // BasicPrice is needed only when no TaskPositionPrice formula replaces it, so a defined
        // formula skips the price check.
        if (Settings().TaskPositionPrice.IsDefined()) continue;
        for (const Ref<ItemData>& item : group.GetItems()) {
            if (item->BasicPrice <= 0) report(fmt::format("the requested item {} needs a price", item->Name()));
        }
    }
}

// Formulas ------------------------------------------------------------------------------------------------------------

int TaskData::ReferenceLevel() { return Player::Current()->Level(); }

TaskData::ArgumentList TaskData::GetItemInfo(const ItemData& data) {
    const PlayerItems& inventory = *PlayerItems::Current();
    const Ref<ItemData>& record = Item::Get(data.ID());
    // Without a GamePricing instance, "P" and "E" fall back to the item's own BasicPrice and
    // ExpOnUse.
    const bool hasPricing = static_cast<bool>(GamePricing::Instance());
    ArgumentList arguments{{"C", inventory.ItemCount(data.ID())},
                           {"l", static_cast<double>(data.Level())},
                           {"L", static_cast<double>(ReferenceLevel())},
                           {"P", hasPricing ? GamePricing::GetFinalPrice(record) : data.BasicPrice},
                           {"E", hasPricing ? GamePricing::GetFinalExp(record) : data.ExpOnUse},
                           {"A", inventory.GetItemRequested(data.ID())},
                           {"RA", static_cast<double>(data.GetRarity().RarityIndex())}};
    // Listeners run last, so they can read and change all the values above.
    ProcessArguments.Raise(data, arguments);
    return arguments;
}

TaskData::ArgumentList TaskData::GetItemInfo(const Item& item) {
    ArgumentList arguments = GetItemInfo(*item.Data());
    const auto count = std::ranges::find(arguments, "C", &Expression::Arg::key);
    // Replaces the count held with the stack's own count. This happens after the listeners have
    // run, so they still saw the count held. The check covers a listener that removed "C".
    if (count != arguments.end()) count->value = item.Count();
    return arguments;
}

double TaskData::Calculate(const Expression& formula, const WeightedItems& group, ArgumentLists extra) {
    return EvaluateLayered(formula, group, {}, extra);
}

double TaskData::CalculateForItem(const Expression& formula, const ItemData& data, const WeightedItems& group,
                                  ArgumentLists extra) {
    return EvaluateLayered(formula, group, GetItemInfo(data), extra);
}

double TaskData::CalculateForItem(const Expression& formula, const Item& item, const WeightedItems& group,
                                  ArgumentLists extra) {
    return EvaluateLayered(formula, group, GetItemInfo(item), extra);
}

double TaskData::CalculateWeight(const Expression& formula, const ItemData& data, const WeightedItems& group) {
    // A new entry starts at -1, meaning not computed yet, and an existing one is left alone. The
    // reference lets the next line store the result in the cache. A formula that gives a negative
    // weight is evaluated again on every call.
    double& weight = weightCaches[&formula].try_emplace(data.ID(), -1).first->second;
    if (weight < 0) weight = CalculateWeightWithArguments(formula, data, group, {});
    return weight;
}

double TaskData::CalculateWeightWithArguments(const Expression& formula, const ItemData& data,
                                              const WeightedItems& group, Expression::Args extra) {
    // "W" comes after the group's and the item's arguments but before `extra`, so only the caller
    // can override it. With a group Weight of 5, "W * 2" gives 10.
    const Expression::Arg groupWeight[] = {{"W", group.Weight}};
    return CalculateForItem(formula, data, group, {groupWeight, extra});
}

}  // namespace Tolvar::SDK
