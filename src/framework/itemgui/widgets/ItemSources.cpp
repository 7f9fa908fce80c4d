/*
 * Answers where an item comes from, using lists that are filled in by hand. ShowMeSettings copies
 * its settings into one shared list on creation, and its static lookups search that list from item
 * to records or from record to item. ProducerLabel works through an event instead: while it is
 * enabled, it adds its own object to a running search.
 */
#include "itemgui/widgets/ItemSources.h"

#include <algorithm>

#include "core/enums/ExEnum.h"
#include "entities/base/EntityData.h"
#include "items/records/ItemData.h"

namespace Tolvar::SDK {

namespace {

/// Item ids and their marks, in the order in which the items were first marked.
using MarksOfItem = std::pair<int, std::vector<EntityMark>>;
// Outlives the components that fill it and is emptied only by Reset.
constinit std::vector<MarksOfItem> itemMarks;

}  // namespace

void EntityMark::Describe(TypeBuilder<EntityMark>& type) {
    type.Field("target", &EntityMark::target).Field("Mark", &EntityMark::Mark);
}

Ref<EntityData> EntityMark::Target() const { return EntityDatabase::Instance()->Get(target); }

void ShowMeSettings::ItemSetting::Describe(TypeBuilder<ItemSetting>& type) {
    type.Field("Item", &ItemSetting::Item).Field("Mark", &ItemSetting::Mark);
}

void ShowMeSettings::Describe(TypeBuilder<ShowMeSettings>& type) {
    type.Name("ShowMeSettings").Base<Component>().Field("settings", &ShowMeSettings::settings);
}

void ShowMeSettings::Reset() { itemMarks.clear(); }

void ShowMeSettings::OnCreate() {
    for (const ItemSetting& setting : settings) {
        auto marks = std::ranges::find(itemMarks, setting.Item, &MarksOfItem::first);
        // Inserting can move the elements, so the iterator that it returns must be used from here
        // on. Settings for the items 7, 3 and 7 give two entries: 7 with two marks, then 3 with
        // one.
        if (marks == itemMarks.end()) marks = itemMarks.insert(marks, MarksOfItem(setting.Item, {}));
        marks->second.push_back(setting.Mark);
    }
}

// The result refers into the shared list, so don't keep it across a Reset or the creation of
// another ShowMeSettings.
const std::vector<EntityMark>& ShowMeSettings::GetMarks(int itemId) {
    static const std::vector<EntityMark> none;
    const auto marks = std::ranges::find(itemMarks, itemId, &MarksOfItem::first);
    return marks != itemMarks.end() ? marks->second : none;
}

std::vector<Ref<EntityData>> ShowMeSettings::GetMarks(int itemId, ExItems::ProducerType type) {
    std::vector<Ref<EntityData>> records;
    for (const EntityMark& mark : GetMarks(itemId)) {
        // One common flag is enough. Marks whose record doesn't exist are left out, so callers get
        // no null entries.
        if (ExEnum::HasAnyFlags(mark.Mark, type) && mark.Target()) records.push_back(mark.Target());
    }
    return records;
}

int ShowMeSettings::GetItemByEntity(const EntityData& entity) {
    for (const auto& [itemId, marks] : itemMarks) {
        // If the record is marked for both 7 and 3, the item that entered the list first wins,
        // whatever the type of the mark.
        if (std::ranges::count(marks, entity.ID(), &EntityMark::target) > 0) return itemId;
    }
    return -1;
}

void CCProducerLabel::Describe(TypeBuilder<CCProducerLabel>& type) {
    type.Name("CCProducerLabel").Base<CustomComponent>().Field("products", &CCProducerLabel::products);
}

void ProducerLabel::Describe(TypeBuilder<ProducerLabel>& type) {
    type.Base<Component>().Field("products", &ProducerLabel::products);
}

void ProducerLabel::OnEnable() { ExItems::OnFindProducers.Add<&ProducerLabel::AddTo>(this); }

void ProducerLabel::OnDisable() { ExItems::OnFindProducers.Remove<&ProducerLabel::AddTo>(this); }

void ProducerLabel::AddTo(ExItems::ProducerSearch& search) {
    if (std::ranges::count(products, search.itemId, &ItemData::ID) == 0) return;
    // The label stores no type of its own, so it reports itself under all of them.
    search.found.push_back({Ref(&GetObject()), ExItems::ProducerType::Everything});
}

}  // namespace Tolvar::SDK
