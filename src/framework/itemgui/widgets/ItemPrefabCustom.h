#pragma once

#include "itemgui/widgets/ItemPrefab.h"

namespace Tolvar::SDK {

class ModeSwitcher;

/// A card with looks of its own, which are chosen by their names, and the whole count in figures.
class ItemPrefabCustom : public ItemPrefab {
public:
    static void Describe(TypeBuilder<ItemPrefabCustom>& type);

    using ItemPrefab::Init;
    /// In the mask, "{0}" stands for the count and "{1}" for how many the player has.
    virtual void Init(const Shared<Item>& item, const std::string& mode);
    void Init(const Ref<ItemData>& item, const std::string& label, const std::string& mode);
    /// The first one when there is none of this name.
    void SetMode(const std::string& mode);

    /// None for an entity.
    Ref<ItemData> GetItemData() const { return EntryItem(); }
    std::string ItemText() const;

protected:
    void ApplyDataContext(const Value& data) override;

    Ref<ModeSwitcher> modeSwitcher;

private:
    void Show(const Ref<ItemData>& item, const std::string& label, const std::string& mode);

    Ref<Label> itemName;
    bool showIfMoreThanOneItem = false;
};

}  // namespace Tolvar::SDK
