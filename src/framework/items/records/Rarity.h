#pragma once

#include <compare>
#include <string>

#include "core/Core.h"

namespace Tolvar::SDK {

/// An item's rarity, as an index into the database's rarity tags; 0 is the most common.
class Rarity {
public:
    Rarity(int rarityIndex = 0) : index(rarityIndex) {}
    /// An unknown tag gives rarity 0.
    explicit Rarity(std::string_view tag);

    int RarityIndex() const { return index; }
    std::string RarityName() const;
    auto operator<=>(const Rarity&) const = default;

private:
    int index;
};

}  // namespace Tolvar::SDK
