#pragma once

#include <string>
#include <string_view>

#include "core/localisation/LanguageCode.h"

namespace Tolvar::SDK::ExLocalization {

/// Returns the text of `key` in the current language.
std::string Localize(std::string_view key);
/// Like Localize, but returns an empty string for a key without a text.
std::string LocalizeIfAny(std::string_view key);
/// Like Localize, with the first letter in upper case.
std::string CapitalLocalize(std::string_view key);
/// Like Localize, with all letters in upper case.
std::string FullCapitalLocalize(std::string_view key);

/// Returns the label for a language button: the code's name, or "S" and "T" for Simplified and Traditional Chinese.
std::string_view GetLanguageLabel(LanguageCode code);

}  // namespace Tolvar::SDK::ExLocalization
