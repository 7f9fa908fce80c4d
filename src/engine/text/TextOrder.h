#pragma once

#include <string_view>

namespace Engine {

/// Compares in English dictionary order: spaces and punctuation, digits, letters. Accents, case, hyphens and
/// apostrophes only break ties. Returns a negative number if `a` comes first, and 0 only for identical strings.
int CompareText(std::string_view a, std::string_view b);

/// A less-than predicate for sorting with CompareText.
inline bool TextBefore(std::string_view a, std::string_view b) { return CompareText(a, b) < 0; }

}  // namespace Engine
