/*
 * Builds a random task for a generator: it draws the requested items, sets their counts to fit one
 * task price, and computes currency and item rewards from them. Generate makes a TaskGeneration
 * for each run, whose constructor fixes the shared formula arguments and the price before Fill
 * uses them. Counts must be balanced and rounded before the rewards, which are priced from the
 * final counts. GenerateMulti takes the same path in separate mode and cuts the result into one
 * quest per requested item.
 */
#include <algorithm>
#include <cmath>

#include "engine/chance/Random.h"
#include "engine/math/Rounding.h"
#include "items/inventory/PlayerItems.h"
#include "items/tasks/TaskData.h"

namespace Tolvar::SDK {

namespace {

// One run of a generator.
class TaskGeneration {
public:
    TaskGeneration(TaskData& data, Expression::Args custom) : generator(data), settings(data.Settings()) {
        for (const auto& [name, value] : generator.Arguments) common.push_back({name, value});
        common.insert(common.end(), custom.begin(), custom.end());
        // This roll is made once, so the formulas of one run share it, unlike the "r" that Recount
        // rolls anew each time. The price comes last because Calculate reads the arguments
        // gathered here.
        common.push_back({"R", Random::Shared().Unit()});
        common.push_back({"L", static_cast<double>(TaskData::ReferenceLevel())});
        taskPrice = Calculate(settings.TaskPrice);
    }

    // Returns false if the request list doesn't offer `target`.
    bool Fill(QuestInfo& quest, const Ref<ItemData>& target, TaskData::Split split) {
        ParsedList list = generator.RequestList.ParseList(settings.TaskWeightFormula, common);
        Selection requests;
        if (!target) {
            requests = Draw(list, settings.TaskSize, settings.TaskPositionsMax, settings.TaskPositionPrice);
        } else if (const WeightedItem* entry = list.Find(target)) {
            // A given target skips the size budget and the position limit. As the only item it
            // holds the whole used size, so its share is the full task price.
            requests.Keep(*entry, settings.TaskPositionPrice);
        } else {
            return false;
        }
        // Rounding waits until all counts are balanced, since balancing a later item can still
        // recount the earlier ones.
        BalanceCounts(requests);
        for (TempItem& request : requests.items) {
            request.count = RoundEven(request.count);
            quest.Tasks.push_back(MakeShared<QuestTask>(request.data, request.count));
        }

        if (split == TaskData::Split::Together) {
            AddRewards(quest, requests.items);
            Random::Shared().Shuffle(quest.Tasks);
            return true;
        }
        for (const TempItem& request : requests.items) {
            // Null separates the rewards of neighbouring requests, as in A, null, B, null, C for
            // three. The tasks aren't shuffled in this mode, because GenerateMulti pairs them with
            // the rewards by position.
            if (&request != &requests.items.front()) quest.Rewards.push_back(nullptr);
            AddRewards(quest, {&request, 1});
        }
        return true;
    }

private:
    using ParsedList = WeightedItemList::ParsedList;

    struct TempItem {
        Ref<ItemData> data;
        // Points into the generator's own list rather than the parsed one, so it stays valid when
        // Use removes entries.
        const WeightedItems* group;
        double price;  // of one unit
        double count = 1;

        // The count formulas divide by both values.
        bool IsCountable() const { return price > 0 && group->Size > 0; }
    };
    struct Selection {
        std::vector<TempItem> items;
        float sizeUsed = 0;

        void Keep(const WeightedItem& entry, const Expression& priceFormula) {
            const double price =
                priceFormula.IsDefined()
                    ? static_cast<float>(TaskData::Calculate(priceFormula, {TaskData::GetItemInfo(*entry.Item)}))
                    : entry.Item->BasicPrice;
            items.push_back({entry.Item, entry.SourceList, price});
            sizeUsed += entry.SourceList->Size;
        }
    };

    double Calculate(const Expression& formula) const { return formula.Evaluate(Expression::Args(common)); }

    // An entry that doesn't fit is used up all the same, so the loop ends and smaller entries
    // still get a turn. With a budget of 5 and draws of sizes 3, 3 and 2, the second 3 would make
    // 6 and is passed over, then the 2 fills the budget. A limit of zero or less gives an empty
    // selection.
    Selection Draw(ParsedList& list, const Expression& size, const Expression& positions,
                   const Expression& price) const {
        const auto budget = static_cast<float>(Calculate(size));
        const int limit = NarrowThenRound(Calculate(positions));
        Selection selection;
        while (std::ssize(selection.items) < limit) {
            const WeightedItem* entry = list.FindRandom();
            if (entry == nullptr) break;
            if (selection.sizeUsed + entry->SourceList->Size <= budget) selection.Keep(*entry, price);
            // Keep must run first: Use erases entries, after which this pointer may dangle.
            list.Use(*entry);
        }
        return selection;
    }

    // A formula that divides by zero gives the count 1.
    double Count(const Expression& formula, const TempItem& item, float sizeUsed, Expression::Args extra = {}) const {
        const Expression::Arg share[] = {
            {"PF", taskPrice}, {"S", item.group->Size}, {"SF", sizeUsed}, {"P", item.price}};
        const double count = TaskData::CalculateForItem(formula, *item.data, *item.group, {common, share, extra});
        return std::isfinite(count) ? count : 1;
    }

    void Recount(TempItem& request, float sizeUsed) const {
        if (!request.IsCountable()) return;
        const Expression::Arg roll[] = {{"r", Random::Shared().Unit()}};
        request.count = std::max(1.0, Count(settings.TaskItemCount, request, sizeUsed, roll));
    }

    // When an item's count differs from its share of the task's value, the other items make up the difference.
    void BalanceCounts(Selection& requests) const {
        constexpr double Tolerance = 0.2;
        for (size_t i = 0; i < requests.items.size(); ++i) {
            TempItem& request = requests.items[i];
            if (!request.IsCountable()) continue;
            const float size = request.group->Size;
            // With a task price of 100 and two items of size 1 and price 10, each share is 100 * 1
            // / (10 * 2) = 5. The minimum of 1 also keeps the division by the share below defined.
            const double share = std::max(1.0, RoundEven(taskPrice * size / (request.price * requests.sizeUsed)));
            Recount(request, requests.sizeUsed);
            if (std::abs(request.count - share) <= Tolerance) continue;
            // If the first of those items gets 8 instead of 5, the used size grows by 1 * 3 / 5 to
            // 2.6, and the second item's share falls to 100 / 26, about 4. Earlier items are
            // recounted with the new size and a new roll, but not compared with their share again.
            requests.sizeUsed += size * static_cast<float>((request.count - share) / share);
            for (size_t earlier = i; earlier-- > 0;) Recount(requests.items[earlier], requests.sizeUsed);
        }
    }

    void AddRewards(QuestInfo& quest, std::span<const TempItem> requests) const {
        double coins = 0;
        for (const CurrencyReward& currency : settings.CurrencyRewards) {
            if (!currency.Type) continue;
            const double amount = CurrencyAmount(currency, requests);
            if (currency.Type == Item::Coin()) coins = amount;
            if (amount > 0)
                quest.Rewards.push_back(MakeShared<QuestReward>(currency.Type, amount, currency.Visibility));
        }
        const Expression::Arg values[] = {{"P", coins}, {"PF", taskPrice}};
        const auto chance = static_cast<float>(TaskData::Calculate(settings.ItemDropProbability, {common, values}));
        if (Random::Shared().Unit() <= chance) AddItemRewards(quest);
    }

    double CurrencyAmount(const CurrencyReward& currency, std::span<const TempItem> requests) const {
        const Expression::Arg requested[] = {{"A", PlayerItems::Current()->GetItemRequested(currency.Type->ID())}};
        double sum = 0;
        for (const TempItem& request : requests) {
            sum += TaskData::CalculateForItem(currency.PriceFormula, Item(request.data, request.count), *request.group,
                                              {common, requested});
        }
        // Only the sum is rounded: three requests worth 0.4 each pay 1, where rounding each of
        // them would pay nothing.
        return RoundEven(sum);
    }

    void AddItemRewards(QuestInfo& quest) const {
        ParsedList list = generator.RewardList.ParseList(settings.RewardWeightFormula, common);
        const Selection rewards =
            Draw(list, settings.RewardSize, settings.RewardPositionsMax, settings.RewardPositionPrice);
        for (const TempItem& reward : rewards.items) {
            const double count = Count(settings.RewardItemCount, reward, rewards.sizeUsed);
            // A count of 0.6 is dropped with this setting and paid as 1 without it.
            if (count < 1 && settings.RewardRemoveZeroCountItem) continue;
            quest.Rewards.push_back(
                MakeShared<QuestReward>(reward.data, RoundEven(std::max(count, 1.0)), reward.group->Visibility));
        }
    }

    TaskData& generator;
    const TaskCategorySettings& settings;
    TaskData::ArgumentList common;  // the arguments that reach every formula of this run
    double taskPrice;
};

}  // namespace

Shared<QuestInfo> TaskData::Generate(const Ref<ItemData>& target, Split split, Expression::Args arguments) {
    const auto quest = MakeShared<QuestInfo>();
    quest->SetOwner(this);
    quest->SetState(QuestState::Active);
    return TaskGeneration(*this, arguments).Fill(*quest, target, split) ? quest : nullptr;
}

std::vector<Shared<QuestInfo>> TaskData::GenerateMulti(const Ref<ItemData>& target, Expression::Args arguments) {
    std::vector<Shared<QuestInfo>> quests;
    const Shared<QuestInfo> combined = Generate(target, Split::Separate, arguments);
    if (!combined) return quests;
    // Each pass takes the rewards up to the next null and then steps over it. From r1, null, null,
    // r3 the first quest gets r1, the second nothing and the third r3.
    auto reward = combined->Rewards.begin();
    const auto end = combined->Rewards.end();
    for (const Shared<QuestTask>& task : combined->Tasks) {
        QuestInfo& quest = *quests.emplace_back(MakeShared<QuestInfo>());
        quest.SetOwner(this);
        quest.SetState(combined->State());
        quest.Tasks = {task};
        for (; reward != end && *reward; ++reward) quest.Rewards.push_back(*reward);
        if (reward != end) ++reward;
    }
    return quests;
}

}  // namespace Tolvar::SDK
