/*
 * Converts language codes to and from their names. The names are cut from the text of the code
 * list at compile time and indexed by enum value, so both need the same order, with ZU last.
 */
#include "core/localisation/LanguageCode.h"

#include <algorithm>
#include <array>

#include "engine/text/Utf8.h"
#include "engine/values/Value.h"

namespace Tolvar::SDK {

namespace {

#define TEXT_OF(...) #__VA_ARGS__
// The extra step expands the list before it becomes text; TEXT_OF alone would yield the macro's
// name.
#define EXPANDED_TEXT_OF(...) TEXT_OF(__VA_ARGS__)

constexpr size_t Count = static_cast<size_t>(LanguageCode::ZU) + 1;

constexpr std::array<std::string_view, Count> Names = [] {
    std::string_view list = EXPANDED_TEXT_OF(TOLVAR_LANGUAGE_CODES);
    std::array<std::string_view, Count> names;
    for (std::string_view& name : names) {
        name = list.substr(0, list.find(','));
        // Skips the name and the ", " behind it. The last name has no separator, hence the limit.
        list.remove_prefix(std::min(name.size() + 2, list.size()));
    }
    return names;
}();

}  // namespace

std::string_view NameOf(LanguageCode code) { return Names.at(static_cast<size_t>(code)); }

std::optional<LanguageCode> ParseLanguageCode(std::string_view name) {
    const auto found = std::ranges::find(Names, Utf8::ToUpper(name));
    if (found == Names.end()) return std::nullopt;
    return static_cast<LanguageCode>(found - Names.begin());
}

const char* FromValue(LanguageCode& code, const Engine::Value& value) {
    const std::optional<LanguageCode> parsed = ParseLanguageCode(value.Text());
    if (!parsed) return "a language code";
    code = *parsed;
    return nullptr;
}

Engine::Value ToValue(LanguageCode code) { return NameOf(code); }

}  // namespace Tolvar::SDK
