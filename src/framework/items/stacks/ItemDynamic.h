#pragma once

#include "core/data/Expression.h"
#include "items/stacks/Item.h"
#include "items/stacks/ItemTextKind.h"

namespace Tolvar::SDK {

/// An item whose count is a formula. In content it is written as "items#coin 50 + L * 10".
struct ItemDynamic {
    static void Describe(TypeBuilder<ItemDynamic>& type);

    Ref<ItemData> data;
    Expression count = "1";

    int ID() const { return data ? data->ID() : Item::NoID; }
    /// Evaluates the formula and rounds to a whole number, with halves rounded to even.
    double GetCount(Expression::Args arguments) const;
    double GetCount(std::initializer_list<Expression::Arg> arguments = {}) const {
        return GetCount(Expression::Args(arguments));
    }
    double GetWeight(Expression::Args arguments) const { return ItemData::WeightGet(data, GetCount(arguments)); }
    bool GotArgument(std::string_view name) const { return count.GotArgument(name); }
    Shared<Item> AsItem(Expression::Args arguments) const { return MakeShared<Item>(data, GetCount(arguments)); }
    static ItemList AsItems(const std::vector<ItemDynamic>& list, Expression::Args arguments);
    std::string ToString() const;
};

}  // namespace Tolvar::SDK

template<>
struct Engine::FieldTraits<Tolvar::SDK::ItemDynamic> {
    static constexpr Tolvar::SDK::ItemTextKind Kind{&Type::Of<Tolvar::SDK::ItemDynamic>};
};
