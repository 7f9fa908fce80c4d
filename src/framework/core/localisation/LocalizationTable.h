#pragma once

#include <map>
#include <string>
#include <string_view>
#include <unordered_map>

#include "core/localisation/LanguageCode.h"
#include "engine/assets/Asset.h"

namespace Tolvar::SDK {

/// The texts of one language by key. The key "lang" holds the language's own name.
class LocalizationTable final : public Asset {
public:
    static void Describe(TypeBuilder<LocalizationTable>& type);

    SDK::LanguageCode LanguageCode() const { return languageCode; }
    bool IsEmpty() const { return tableList.empty(); }
    /// Returns null if there is none.
    const std::string* Find(std::string_view key) const;
    /// These copy out and replace all entries.
    std::map<std::string, std::string> Get() const { return {tableList.begin(), tableList.end()}; }
    void Set(const std::map<std::string, std::string>& entries) { tableList = {entries.begin(), entries.end()}; }

private:
    // Keys are hashed and compared case-insensitively, so that a look-up needs no lower-case copy.
    struct KeyHash {
        using is_transparent = void;
        size_t operator()(std::string_view key) const;
    };
    struct KeyEqual {
        using is_transparent = void;
        bool operator()(std::string_view a, std::string_view b) const;
    };

    SDK::LanguageCode languageCode = SDK::LanguageCode::N;
    std::unordered_map<std::string, std::string, KeyHash, KeyEqual> tableList;
};

}  // namespace Tolvar::SDK
