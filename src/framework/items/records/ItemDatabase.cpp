/*
 * Turns tag names into bit positions and finds the items that carry given tags. Filling the
 * database limits the tag list first, then computes each item's mask from it; the lookups rely on
 * those masks. Query results are cached per pair of masks until the next filling.
 */
#include "items/records/ItemDatabase.h"

#include <fmt/format.h>

#include <algorithm>

namespace Tolvar::SDK {

namespace {

// Keeps the shift by `tags.size()` in OnFilled below 32, from where it would be undefined for a
// 32-bit value.
constexpr size_t MostTags = 31;

}  // namespace

void ItemDatabase::Describe(TypeBuilder<ItemDatabase>& type) {
    type.Name("Tolvar.SDK.ItemDatabase")
        .Base<Database>()
        .Field("basicCurrency", &ItemDatabase::basicCurrency)
        .Field("bankCurrency", &ItemDatabase::bankCurrency)
        .Field("secondaryCurrency", &ItemDatabase::secondaryCurrency)
        .Field("exp", &ItemDatabase::exp)
        .Field("tags", &ItemDatabase::tags)
        .Field("rarityTags", &ItemDatabase::rarityTags);
}

void ItemDatabase::OnFilled() {
    if (tags.size() > MostTags) {
        Assets::Report(fmt::format("{}: tags: expected {} at most", AssetId(), MostTags));
        tags.resize(MostTags);
    }
    eraser = (1u << tags.size()) - 1;
    // The cached lists were selected by the previous masks.
    tag2Items.clear();
    for (const Ref<ItemData>& item : Entries()) {
        for (const std::string& tag : item->tags) {
            if (TagIndex(tag) < 0) Assets::Report(fmt::format("{}: tags: {} is none", item->AssetId(), tag));
        }
        item->TagMask = TagMask(item->tags);
    }
}

int ItemDatabase::TagIndex(std::string_view name) const {
    const auto found = std::ranges::find(tags.rbegin(), tags.rend(), name);
    // Counts back from the end of the reversed range: with 3 tags, a match on the last gives 3 - 1
    // = 2, and no match gives 0 - 1 = -1.
    return static_cast<int>(tags.rend() - found) - 1;
}

uint32_t ItemDatabase::TagMask(const std::vector<std::string>& names) const {
    uint32_t mask = 0;
    for (const std::string& name : names) {
        if (const int index = TagIndex(name); index >= 0) mask |= 1u << index;
    }
    return mask;
}

const std::vector<Ref<ItemData>>& ItemDatabase::GetByTag(uint32_t inclusive, uint32_t exclusive) {
    static const std::vector<Ref<ItemData>> none;
    if (inclusive == 0) return none;
    inclusive &= eraser, exclusive &= eraser;
    // Map entries don't move on insertion, so a returned reference survives later queries, until
    // OnFilled clears the map.
    const auto [found, isNew] = tag2Items.try_emplace({inclusive, exclusive});
    if (isNew) {
        std::ranges::copy_if(Entries(), std::back_inserter(found->second), [&](const Ref<ItemData>& item) {
            return (item->TagMask & inclusive) == inclusive && (item->TagMask & exclusive) == 0;
        });
    }
    return found->second;
}

const std::vector<Ref<ItemData>>& ItemDatabase::GetByTag(std::string_view name) {
    const int index = TagIndex(name);
    return GetByTag(index >= 0 ? 1u << index : 0);
}

}  // namespace Tolvar::SDK
