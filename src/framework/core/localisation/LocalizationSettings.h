#pragma once

#include <string>
#include <string_view>

#include "core/localisation/LanguageCode.h"
#include "engine/assets/Asset.h"

namespace Tolvar::SDK {

/// Says where the language tables are and which language a new player gets.
class LocalizationSettings final : public Asset {
public:
    static void Describe(TypeBuilder<LocalizationSettings>& type);

    bool UseSystemLanguageByDefault = true;
    LanguageCode DefaultLanguage = LanguageCode::EN;
    /// The file name of a table, ignoring case. {0} stands for the name of the language code.
    std::string SheetName = "{0}_Online Sheets";

    std::string GetSheetName(LanguageCode code) const;
    /// Returns the asset id of the language's table.
    std::string GetSheetPath(LanguageCode code) const { return "Languages/" + GetSheetName(code); }

    static bool IsLanguageCode(std::string_view name) { return ParseLanguageCode(name).has_value(); }
    /// Parses a code's name, ignoring case. An unknown name is logged and gives EN.
    static LanguageCode GetLanguageEnum(std::string_view name);
};

}  // namespace Tolvar::SDK
