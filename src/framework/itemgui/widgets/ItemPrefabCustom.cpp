/*
 * Extends the item card with a visual mode, the item's name and labels built from a mask. Both
 * overloads that take a mode end in Show, which switches the mode, lets the inherited Init fill
 * the card and then writes the name.
 */
#include "itemgui/widgets/ItemPrefabCustom.h"

#include "core/localisation/Language.h"
#include "engine/canvas/Label.h"
#include "engine/text/NumberText.h"
#include "items/inventory/PlayerItems.h"
#include "presentation/modes/ModeSwitcher.h"

namespace Tolvar::SDK {

void ItemPrefabCustom::Describe(TypeBuilder<ItemPrefabCustom>& type) {
    type.Name("ItemPrefabCustom")
        .Base<ItemPrefab>()
        .Field("modeSwitcher", &ItemPrefabCustom::modeSwitcher)
        .Field("itemName", &ItemPrefabCustom::itemName)
        .Field("showIfMoreThanOneItem", &ItemPrefabCustom::showIfMoreThanOneItem)
        .Property("Item", &ItemPrefabCustom::shownItem);
}

void ItemPrefabCustom::Init(const Shared<Item>& item, const std::string& mode) {
    shownItem.SetValue(item);
    const Ref<ItemData> data = item ? item->Data() : nullptr;
    std::string label;
    // With `showIfMoreThanOneItem` set, a single item gets no label at all.
    if (data && (item->Count() > 1 || !showIfMoreThanOneItem)) {
        // For 3 items with 12 in stock, the mask "{0}/{1}" gives "3/12".
        label = Masked({NumberText(item->Count()).ToString(),
                        NumberText(PlayerItems::Current()->ItemCount(item->ID())).ToString()});
    }
    Show(data, label, mode);
    // Set last because Show clears it through the inherited Init. The count is kept even if the
    // label is empty.
    if (data) shownCount = item->Count();
}

void ItemPrefabCustom::Init(const Ref<ItemData>& item, const std::string& label, const std::string& mode) {
    Show(item, Masked({label}), mode);
}

void ItemPrefabCustom::Show(const Ref<ItemData>& item, const std::string& label, const std::string& mode) {
    SetMode(mode);
    Init(item, label, std::nullopt);
    if (itemName) itemName->SetText(item ? Language::Get(item->Name()) : "");
}

void ItemPrefabCustom::SetMode(const std::string& mode) {
    if (!modeSwitcher) return;
    modeSwitcher->ResetMode();
    // A negative index, meaning no such mode, becomes 0.
    modeSwitcher->SetMode(std::max(modeSwitcher->ModeIndex(mode), 0));
}

std::string ItemPrefabCustom::ItemText() const { return text ? text->Text() : ""; }

void ItemPrefabCustom::ApplyDataContext(const Value& data) {
    if (auto* item = dynamic_cast<Item*>(data.Target())) {
        // The second argument selects the overload with a mode. Without it the inherited one would
        // run and leave `shownItem` unchanged.
        Init(Shared(item), std::string());
    } else {
        ItemPrefab::ApplyDataContext(data);
    }
}

}  // namespace Tolvar::SDK
