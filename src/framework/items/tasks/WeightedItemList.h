#pragma once

#include <map>

#include "core/data/Expression.h"
#include "items/tasks/QuestInfo.h"

namespace Tolvar::SDK {

/// Formula arguments that a designer gives by name.
using NamedArguments = std::map<std::string, double>;

/// One line of a group: a single item, or all items that have every tag of TagMask and none of TagMaskNegate. Content
/// may write a single item as just its reference.
struct TagItem {
    static void Describe(TypeBuilder<TagItem>& type);

    Ref<ItemData> Item;
    std::vector<std::string> TagMask, TagMaskNegate;

    class Kind final : public FieldKind {
    public:
        void Read(void* field, const Value& value, FieldContext& context) const override;
        Value Write(const void* field, FieldContext& context) const override;
        void Copy(void* to, const void* from, Copier& copier) const override;
        std::span<const Field> Parts() const override;
    };
};

}  // namespace Tolvar::SDK

template<>
struct Engine::FieldTraits<Tolvar::SDK::TagItem> {
    static constexpr Tolvar::SDK::TagItem::Kind Kind{};
};

namespace Tolvar::SDK {

struct WeightedItemBase {
    double Weight = 1;
    int16_t MaxCount = 1;                    // how many more entries one generation may draw from the group
    double WeightLeft = 0, WeightRight = 0;  // the interval of the cumulative weight that it covers
};

/// A group of items that are drawn with the same weight, size and limit.
struct WeightedItems : WeightedItemBase {
    static void Describe(TypeBuilder<WeightedItems>& type);

    NamedArguments Arguments;
    int minLevel = 1;
    float Size = 1;  // how much of a task's size budget one entry takes
    QuestRewardVisibility Visibility = QuestRewardVisibility::Normal;
    bool AllowDuplicates = false;
    std::vector<TagItem> Items;

    std::vector<Ref<ItemData>> GetItems() const;
};

/// One item that can be drawn.
struct WeightedItem : WeightedItemBase {
    const WeightedItems* SourceList = nullptr;
    Ref<ItemData> Item;
};

/// The items that a generator may request or give, in weighted groups.
class WeightedItemList {
public:
    static void Describe(TypeBuilder<WeightedItemList>& type);

    /// Limits how many items with certain tags one generation draws, over all groups.
    struct Limitation {
        static void Describe(TypeBuilder<Limitation>& type);

        ExpressionSavedArgs MaxCount = "1";  // "L" is the player's level
        std::vector<std::string> TagMask, TagMaskNegate;
    };
    struct LimitationParsed {
        explicit LimitationParsed(const Limitation& owner);

        const Limitation* Owner;
        const std::vector<Ref<ItemData>>* Items;
        double MaxCount;  // the draws still allowed
    };
    /// The entries that the current player can draw, with contiguous weight intervals from 0 to MaxWeight.
    struct ParsedList {
        std::vector<WeightedItem> List;
        double MaxWeight = 0;
        std::vector<LimitationParsed> Limitations;

        /// These return null if there is no such entry. The pointer is valid until the next Use.
        const WeightedItem* Find(const Ref<ItemData>& item) const;
        const WeightedItem* FindRandom() const;
        /// Returns the entry whose interval contains `point`, or else the nearest one.
        const WeightedItem* FindAt(double point) const;
        /// Records that `drawn`, an element of List, was drawn, and removes the entries that may no longer be.
        void Use(const WeightedItem& drawn);
    };

    explicit WeightedItemList(bool checkItemLevels = true) : CheckItemLevels(checkItemLevels) {}

    bool CheckItemLevels;  // lists only items that the player can produce
    std::vector<WeightedItems> SourceList;
    std::vector<Limitation> Limitations;

    static bool CanBeProduced(const ItemData& item);
    /// Returns the items of all groups, regardless of the groups' minLevel.
    std::vector<Ref<ItemData>> GetItems() const;

    /// Returns the shared parse. It is reused for three seconds, even if the formula, arguments or level differ.
    const ParsedList& ParseListCached(const Expression& weight, Expression::Args arguments = {});
    /// Returns a copy of the shared parse to draw from.
    ParsedList ParseList(const Expression& weight, Expression::Args arguments = {});
    double GetTotalWeight(const Expression& weight, Expression::Args arguments = {}) {
        return ParseListCached(weight, arguments).MaxWeight;
    }
    /// Returns none if there is nothing to draw.
    Ref<ItemData> FindRandom(const Expression& weight);
    const WeightedItem* Find(const Ref<ItemData>& item, const Expression& weight) {
        return ParseListCached(weight).Find(item);
    }

private:
    int64_t lastCalculation = -1;
    ParsedList lastList;
};

}  // namespace Tolvar::SDK
