/*
 * Describes the designer's fields of the localisation asset, builds the file name of a language's
 * table from its pattern, and turns a language name into a code.
 */
#include "core/localisation/LocalizationSettings.h"

#include "engine/log/Log.h"
#include "engine/text/Format.h"
#include "engine/text/Utf8.h"

namespace Tolvar::SDK {

void LocalizationSettings::Describe(TypeBuilder<LocalizationSettings>& type) {
    type.Name("Tolvar.SDK.LocalizationSettings")
        .Base<Asset>()
        .Field("UseSystemLanguageByDefault", &LocalizationSettings::UseSystemLanguageByDefault)
        .Field("DefaultLanguage", &LocalizationSettings::DefaultLanguage)
        .Field("SheetName", &LocalizationSettings::SheetName);
}

std::string LocalizationSettings::GetSheetName(LanguageCode code) const { return Format(SheetName, {NameOf(code)}); }

LanguageCode LocalizationSettings::GetLanguageEnum(std::string_view name) {
    const std::optional<LanguageCode> code = ParseLanguageCode(name);
    if (!code) Log::Error("ERORR: There is no language: [{}]", Utf8::ToUpper(name));
    // The fallback is a fixed EN and not DefaultLanguage, since a static method has no asset to
    // read that field from.
    return code.value_or(LanguageCode::EN);
}

}  // namespace Tolvar::SDK
