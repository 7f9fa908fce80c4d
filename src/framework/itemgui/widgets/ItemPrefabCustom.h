#pragma once

#include "gui/binding/BDItem.h"
#include "itemgui/widgets/ItemPrefab.h"

namespace Tolvar::SDK {

class ModeSwitcher;

/// An item card with named visual modes. It shows counts without abbreviation.
class ItemPrefabCustom : public ItemPrefab {
public:
    static void Describe(TypeBuilder<ItemPrefabCustom>& type);

    using ItemPrefab::Init;
    /// In the mask, "{0}" is the item's count and "{1}" is the amount that the player owns.
    virtual void Init(const Shared<Item>& item, const std::string& mode);
    void Init(const Ref<ItemData>& item, const std::string& label, const std::string& mode);
    /// Falls back to the first mode if none has this name.
    void SetMode(const std::string& mode);

    /// The item from the last Init with an item. Bound views find it as "Item".
    const BDItem& ShownItem() const { return shownItem; }
    /// Returns null if the card shows an entity.
    Ref<ItemData> GetItemData() const { return EntryItem(); }
    std::string ItemText() const;

protected:
    void ApplyDataContext(const Value& data) override;

    Ref<ModeSwitcher> modeSwitcher;

private:
    void Show(const Ref<ItemData>& item, const std::string& label, const std::string& mode);

    BDItem shownItem;
    Ref<Label> itemName;
    bool showIfMoreThanOneItem = false;
};

}  // namespace Tolvar::SDK
