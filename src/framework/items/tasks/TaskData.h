#pragma once

#include "core/database/DatabaseEntry.h"
#include "items/tasks/WeightedItemList.h"

namespace Tolvar::SDK {

/// A currency that the tasks of a category pay. The formula is evaluated for each requested item and summed.
struct CurrencyReward {
    static void Describe(TypeBuilder<CurrencyReward>& type);

    Ref<ItemData> Type;
    ExpressionSavedArgs PriceFormula = "P * C";
    QuestRewardVisibility Visibility = QuestRewardVisibility::Normal;
};

/// The balance formulas that all generators of a folder share. content/docs/tasks.md lists their arguments.
class TaskCategorySettings final : public DatabaseSettings {
public:
    static void Describe(TypeBuilder<TaskCategorySettings>& type);

    std::vector<CurrencyReward> CurrencyRewards;

    ExpressionSavedArgs TaskPrice = "50 + 25*(R*3+L^1.3)";  // the value of the whole task
    ExpressionSavedArgs TaskSize = "3 + 0.5*(L^0.5)";       // the budget for the groups' Size
    ExpressionSavedArgs TaskPositionsMax = "4";
    ExpressionSavedArgs TaskItemCount = "PF * S / (SF * P)";
    ExpressionSavedArgs TaskPositionPrice;  // empty: the item's BasicPrice
    ExpressionSavedArgs TaskWeightFormula;  // empty: the group's Weight

    ExpressionSavedArgs ItemDropProbability = "0.25 + R*0.25";  // the chance of item rewards
    ExpressionSavedArgs RewardSize = "2 + R * 2";
    ExpressionSavedArgs RewardPositionsMax = "1";
    ExpressionSavedArgs RewardItemCount = "1";
    bool RewardRemoveZeroCountItem = false;  // drops a reward whose count is below 1, instead of giving one
    ExpressionSavedArgs RewardPositionPrice, RewardWeightFormula;
};

/// A task generator: it describes what one kind of requester asks for and gives. Lootboxes and other prizes use only
/// the rewards of its tasks.
class TaskData final : public DatabaseEntryOf<TaskCategorySettings> {
public:
    static void Describe(TypeBuilder<TaskData>& type);
    /// Start-up hook that keeps the weight cache in step with the inventory.
    static void SubscribeEvents();
    static void Reset();

    using WeightedList = WeightedItemList;
    using ArgumentList = std::vector<Expression::Arg>;
    /// Several lists of formula arguments. Later arguments override earlier ones of the same name.
    using ArgumentLists = std::initializer_list<Expression::Args>;

    WeightedList RequestList{true}, RewardList{false};
    NamedArguments Arguments;
    std::vector<Shared<PremadeQuest>> PremadeQuests;

    /// Returns a premade task with an unused id. The caller adds it to PremadeQuests.
    Shared<PremadeQuest> NewPremade();
    /// Makes this generator the owner of its premade tasks, and reports errors in its data.
    void Link();

    // Generating. New tasks are Active, but the task store doesn't know them; see Tasks::AddQuest. -------------------

    /// Whether the rewards are computed for the whole task or separately for each requested item.
    enum class Split { Together, Separate };

    Shared<QuestInfo> Generate(Expression::Args arguments = {}) {
        return Generate(nullptr, Split::Together, arguments);
    }
    /// With a `target`, generates a task for only that item, or returns null if the request list doesn't offer it.
    Shared<QuestInfo> Generate(const Ref<ItemData>& target, Split split, Expression::Args arguments = {});
    /// Generates one task and splits it into tasks of a single item, each with its own rewards.
    std::vector<Shared<QuestInfo>> GenerateMulti(const Ref<ItemData>& target = {}, Expression::Args arguments = {});

    // Formulas -------------------------------------------------------------------------------------------------------

    /// Listeners may add to or change the arguments of an item.
    static StaticEvent<const ItemData&, ArgumentList&> ProcessArguments;

    /// Returns the current player's level, the argument "L".
    static int ReferenceLevel();
    /// Returns the formula arguments of an item. "C" is the count held, or the count of `item`.
    static ArgumentList GetItemInfo(const ItemData& data);
    static ArgumentList GetItemInfo(const Item& item);

    /// These evaluate `formula` with the group's arguments, then the item's, then `extra`.
    static double Calculate(const Expression& formula, ArgumentLists extra) { return Calculate(formula, {}, extra); }
    static double Calculate(const Expression& formula, const WeightedItems& group, ArgumentLists extra);
    static double CalculateForItem(const Expression& formula, const ItemData& data, const WeightedItems& group,
                                   ArgumentLists extra);
    static double CalculateForItem(const Expression& formula, const Item& item, const WeightedItems& group,
                                   ArgumentLists extra);
    /// The result is cached by formula and item until the count of the item changes.
    static double CalculateWeight(const Expression& formula, const ItemData& data, const WeightedItems& group);
    static double CalculateWeightWithArguments(const Expression& formula, const ItemData& data,
                                               const WeightedItems& group, Expression::Args extra);

private:
    int premadeQuestMaxID = -1;
};

}  // namespace Tolvar::SDK
