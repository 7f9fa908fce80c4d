/*
 * Resolves an item's description key, text and icon through a chain of fallbacks. Find merges the
 * item's own description with that of its category; the public functions then insert the names
 * into the key, and GetDecription also fetches the text for it.
 */
#include "items/records/ItemDescription.h"

#include "core/database/DatabaseEntry.h"
#include "core/extensions/ExDictionary.h"
#include "core/localisation/Language.h"
#include "engine/drawing/Sprite.h"
#include "engine/text/Format.h"
#include "items/records/ItemData.h"

namespace Tolvar::SDK {

void ItemDescription::Describe(TypeBuilder<ItemDescription>& type) {
    type.Field("tag", &ItemDescription::Tag).Field("icon", &ItemDescription::Icon);
}

StaticEvent<Ref<DatabaseEntry>(int)> ExItemDescription::GetParentEntry;

namespace {

ItemDescription Find(const ItemData& data, ItemDescription::Type type) {
    // This is a copy, so filling its gaps below leaves the record unchanged. Key and icon fall
    // back separately: an item's own key can go with the category's icon.
    ItemDescription found = ExDictionary::GetOrDefault(data.Descriptions(), type);
    const ItemDescription ofFolder = ExDictionary::GetOrDefault(data.Settings().DefaultDescriptions, type);
    if (found.Tag.empty()) found.Tag = ofFolder.Tag;
    if (found.Tag.empty()) found.Tag = "{0}_" + Value(type).To<std::string>();
    if (!found.Icon) found.Icon = ofFolder.Icon;
    return found;
}

}  // namespace

ExItemDescription::Text ExItemDescription::GetDecription(const ItemData& data, ItemDescription::Type type) {
    const ItemDescription description = Find(data, type);
    const Ref<DatabaseEntry> maker = GetParentEntry.Last(nullptr, data.ID());
    // Without a producer, "{1}" is replaced by itself and so stays in the key.
    const std::string makerName = maker ? maker->Name() : "{1}";
    // The key is built from raw names, while the text receives translated ones: "bread" and
    // "bakery" turn "{0}_{1}_info" into "bread_bakery_info".
    Text text{Language::Get(Format(description.Tag, {data.Name(), makerName}),
                            {Language::Get(data.Name()), maker ? Language::Get(makerName) : std::string()}),
              description.Icon};
    if (!text.icon) text.icon = maker && maker->Icon() ? maker->Icon() : data.Icon();
    return text;
}

std::string ExItemDescription::GetDescriptionTag(const ItemData& data, ItemDescription::Type type) {
    return Format(Find(data, type).Tag, {data.Name(), "{1}"});
}

}  // namespace Tolvar::SDK
