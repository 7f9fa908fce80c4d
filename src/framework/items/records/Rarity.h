#pragma once

#include <compare>
#include <string>

#include "core/Core.h"

namespace Tolvar::SDK {

/// How rare an item is: a place in the database's row of rarities, the commonest first.
class Rarity {
public:
    Rarity(int rarityIndex = 0) : index(rarityIndex) {}
    /// 0 for an unknown name.
    explicit Rarity(std::string_view tag);

    int RarityIndex() const { return index; }
    std::string RarityName() const;
    auto operator<=>(const Rarity&) const = default;

private:
    int index;
};

}  // namespace Tolvar::SDK
