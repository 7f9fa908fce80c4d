#pragma once

#include <string>
#include <string_view>
#include <unordered_map>

#include "core/localisation/LanguageCode.h"
#include "engine/assets/Asset.h"

namespace Tolvar::SDK {

/// The texts of one language by their keys. Under "lang" stands its own name.
class LocalizationTable final : public Asset {
public:
    static void Describe(TypeBuilder<LocalizationTable>& type);

    SDK::LanguageCode LanguageCode() const { return languageCode; }
    bool IsEmpty() const { return tableList.empty(); }
    /// Null when there is none.
    const std::string* Find(std::string_view key) const;

private:
    // Keys are equal whatever the case of their letters, so that a look-up needs no copy in lower case.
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
