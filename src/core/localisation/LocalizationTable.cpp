/*
 * Looks up texts by key without regard to the case of ASCII letters. The hash and the comparison
 * both fold case through ToLower and must keep doing so together, or equal keys could land in
 * different buckets.
 */
#include "core/localisation/LocalizationTable.h"

#include <algorithm>

namespace Tolvar::SDK {

namespace {

constexpr char ToLower(char letter) { return letter >= 'A' && letter <= 'Z' ? static_cast<char>(letter + 32) : letter; }

}  // namespace

size_t LocalizationTable::KeyHash::operator()(std::string_view key) const {
    uint64_t hash = 14695981039346656037u;
    // The cast keeps bytes above 127 from being sign-extended into the upper bits.
    for (const char letter : key) hash = (hash ^ static_cast<unsigned char>(ToLower(letter))) * 1099511628211u;
    return hash;
}

bool LocalizationTable::KeyEqual::operator()(std::string_view a, std::string_view b) const {
    return std::ranges::equal(a, b, {}, ToLower, ToLower);
}

void LocalizationTable::Describe(TypeBuilder<LocalizationTable>& type) {
    type.Name("Tolvar.SDK.LocalizationTable")
        .Base<Asset>()
        .Field("languageCode", &LocalizationTable::languageCode)
        .Field("tableList", &LocalizationTable::tableList);
}

// The result points into the table, so it must not outlive the entry; null means that the key is
// absent.
const std::string* LocalizationTable::Find(std::string_view key) const {
    const auto found = tableList.find(key);
    return found != tableList.end() ? &found->second : nullptr;
}

}  // namespace Tolvar::SDK
