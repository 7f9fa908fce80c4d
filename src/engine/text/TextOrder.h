#pragma once

#include <string_view>

namespace Engine {

/// Orders names as an English index does: blanks and signs, digits, letters. Accents and capitals matter only between
/// otherwise equal names, and so do hyphens and apostrophes. Negative when a comes first, 0 only for equal texts.
int CompareText(std::string_view a, std::string_view b);

/// For sorting.
inline bool TextBefore(std::string_view a, std::string_view b) { return CompareText(a, b) < 0; }

}  // namespace Engine
