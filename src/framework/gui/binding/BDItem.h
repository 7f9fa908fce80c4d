#pragma once

#include "gui/binding/BDValues.h"
#include "items/stacks/Item.h"

namespace Tolvar::SDK {

/// An observable item. Views reach its details with key paths such as "Price/Icon". As a flag it is true if the item
/// exists and its count is above 0.
class BDItem final : public BindingDataType<Shared<Item>>, public IBindingDataTypeOf<bool> {
public:
    static void Describe(TypeBuilder<BDItem>& type);

    /// Starts with an item that has no record.
    BDItem();
    explicit BDItem(Shared<Item> item);

    void SetValue(Shared<Item> item) override;

    BDSprite Icon;
    /// The language key of the item's name.
    BDString Name;
    BDNumber Count;
    /// Whether the player had this amount when the item was set. Call Refresh after the inventory has changed.
    BDBool IsEnought;

private:
    using BindingDataType::Read, BindingDataType::Write;
    void Read(bool& result) const override;
    void Write(const bool&) override {}
};

}  // namespace Tolvar::SDK
