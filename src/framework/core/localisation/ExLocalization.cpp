/*
 * Looks up texts through Language and optionally changes their case. LocalizeIfAny tests for the
 * key first; the others pass on the "#!#key#!#" marker of an unknown key, with the same case
 * change applied.
 */
#include "core/localisation/ExLocalization.h"

#include "core/localisation/Language.h"
#include "engine/text/Utf8.h"

namespace Tolvar::SDK::ExLocalization {

std::string Localize(std::string_view key) { return Language::Get(key); }
std::string LocalizeIfAny(std::string_view key) { return Language::Has(key) ? Language::Get(key) : ""; }
std::string CapitalLocalize(std::string_view key) { return Utf8::Capitalize(Localize(key)); }
std::string FullCapitalLocalize(std::string_view key) { return Utf8::ToUpper(Localize(key)); }

std::string_view GetLanguageLabel(LanguageCode code) {
    if (code == LanguageCode::ZH) return "S";
    if (code == LanguageCode::TW) return "T";
    return NameOf(code);
}

}  // namespace Tolvar::SDK::ExLocalization
