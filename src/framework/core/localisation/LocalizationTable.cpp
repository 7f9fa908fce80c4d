/*
 * Finds a language's texts by key without regard to ASCII case. The map picks a bucket with
 * KeyHash and confirms the match with KeyEqual, so keys that KeyEqual accepts must hash alike.
 */
#include "core/localisation/LocalizationTable.h"

#include <algorithm>
#include <cstring>

namespace Tolvar::SDK {

namespace {

// Bytes outside A to Z pass unchanged, so accented letters in UTF-8 still differ by case.
constexpr char ToLower(char letter) { return letter >= 'A' && letter <= 'Z' ? static_cast<char>(letter + 32) : letter; }

}  // namespace

size_t LocalizationTable::KeyHash::operator()(std::string_view key) const {
    uint64_t hash = key.size();
    const auto mix = [&hash](const char* from, size_t count) {
        // Setting these bits turns upper into lower case. It also makes some other characters equal, which is harmless
        // in a hash.
        constexpr uint64_t CaseBits = 0x2020202020202020;
        // Zeroed first because the last piece may fill fewer than 8 bytes.
        uint64_t letters = 0;
        std::memcpy(&letters, from, count);
        hash = (hash ^ (letters | CaseBits)) * 0x9E3779B97F4A7C15;
        hash ^= hash >> 32;
    };
    // Leaves a tail of 1 to 8 bytes unless the key is empty: 20 characters are mixed as 8, 8 and
    // 4.
    for (; key.size() > 8; key.remove_prefix(8)) mix(key.data(), 8);
    if (!key.empty()) mix(key.data(), key.size());
    return hash;
}

bool LocalizationTable::KeyEqual::operator()(std::string_view a, std::string_view b) const {
    return a == b || std::ranges::equal(a, b, {}, ToLower, ToLower);
}

void LocalizationTable::Describe(TypeBuilder<LocalizationTable>& type) {
    type.Name("Tolvar.SDK.LocalizationTable")
        .Base<Asset>()
        .Field("languageCode", &LocalizationTable::languageCode)
        .Field("tableList", &LocalizationTable::tableList);
}

const std::string* LocalizationTable::Find(std::string_view key) const {
    const auto found = tableList.find(key);
    return found != tableList.end() ? &found->second : nullptr;
}

}  // namespace Tolvar::SDK
