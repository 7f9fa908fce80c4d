#pragma once

#include <map>

#include "items/records/ItemData.h"

namespace Tolvar::SDK {

/// The database of all items. It also defines which ones are the currencies and experience.
class ItemDatabase final : public DatabaseOf<ItemDatabase, ItemData> {
public:
    static void Describe(TypeBuilder<ItemDatabase>& type);

    const Ref<ItemData>& BasicCurrency() const { return basicCurrency; }
    const Ref<ItemData>& BankCurrency() const { return bankCurrency; }
    const Ref<ItemData>& SecondaryCurrency() const { return secondaryCurrency; }
    const Ref<ItemData>& Exp() const { return exp; }

    /// The exchange rates: gems per coin, and coins per gem.
    double SoftToHard() const { return 1 / HardToSoft(); }
    double HardToSoft() const { return bankCurrency ? bankCurrency->BasicPrice : 1; }

    const std::vector<std::string>& Tags() const { return tags; }
    /// Returns the index of the last tag with this name, or -1.
    int TagIndex(std::string_view name) const;
    /// Returns the bit mask of these tags. Unknown names are ignored.
    uint32_t TagMask(const std::vector<std::string>& names) const;
    /// Returns the rarity tags, from most common to rarest.
    const std::vector<std::string>& RarityTags() const { return rarityTags; }
    /// Returns the records that have all `inclusive` tags and no `exclusive` tag. The result is empty if `inclusive` is
    /// 0.
    const std::vector<Ref<ItemData>>& GetByTag(uint32_t inclusive, uint32_t exclusive = 0);
    const std::vector<Ref<ItemData>>& GetByTag(std::string_view name);

    void OnFilled() override;

private:
    Ref<ItemData> basicCurrency, bankCurrency, secondaryCurrency, exp;
    std::vector<std::string> tags, rarityTags;
    uint32_t eraser = 0;  // mask of all valid tag bits
    std::map<std::pair<uint32_t, uint32_t>, std::vector<Ref<ItemData>>> tag2Items;
};

}  // namespace Tolvar::SDK
