#pragma once

#include <map>

#include "items/records/ItemData.h"

namespace Tolvar::SDK {

/// All items of the game, and which of them are money and experience.
class ItemDatabase final : public DatabaseOf<ItemDatabase, ItemData> {
public:
    static void Describe(TypeBuilder<ItemDatabase>& type);

    const Ref<ItemData>& BasicCurrency() const { return basicCurrency; }
    const Ref<ItemData>& BankCurrency() const { return bankCurrency; }
    const Ref<ItemData>& SecondaryCurrency() const { return secondaryCurrency; }
    const Ref<ItemData>& Exp() const { return exp; }

    /// Gems for a coin, and coins for a gem.
    double SoftToHard() const { return 1 / HardToSoft(); }
    double HardToSoft() const { return bankCurrency ? bankCurrency->BasicPrice : 1; }

    const std::vector<std::string>& Tags() const { return tags; }
    /// The last one of this name; -1 when there is none.
    int TagIndex(std::string_view name) const;
    /// Of these tags; a name that is no tag has none.
    uint32_t TagMask(const std::vector<std::string>& names) const;
    /// The tags that mean a rarity, the commonest first.
    const std::vector<std::string>& RarityTags() const { return rarityTags; }
    /// All records with every tag of the first mask and none of the second; none at all for an empty first one.
    const std::vector<Ref<ItemData>>& GetByTag(uint32_t inclusive, uint32_t exclusive = 0);
    const std::vector<Ref<ItemData>>& GetByTag(std::string_view name);

    void OnFilled() override;

private:
    Ref<ItemData> basicCurrency, bankCurrency, secondaryCurrency, exp;
    std::vector<std::string> tags, rarityTags;
    uint32_t eraser = 0;  // all bits that belong to a tag
    std::map<std::pair<uint32_t, uint32_t>, std::vector<Ref<ItemData>>> tag2Items;
};

}  // namespace Tolvar::SDK
