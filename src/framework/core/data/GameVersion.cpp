/*
 * Parses and compares game versions. Text from the running application or a data file goes through
 * the constructor, which throws on a bad part, and FromValue turns that throw into an error text
 * for the loader.
 */
#include "core/data/GameVersion.h"

#include <cmath>
#include <stdexcept>

#include "engine/device/Device.h"
#include "engine/text/NumberText.h"

namespace Tolvar::SDK {

GameVersion::GameVersion(std::string_view text) {
    const size_t point = text.find_first_of(".,");
    const auto parse = [text](std::string_view part) {
        const auto number = ParseInteger<int>(part);
        if (!number) throw std::invalid_argument("\"" + std::string(text) + "\" is no version");
        return *number;
    };
    Major = parse(text.substr(0, point));
    // Without a separator Minor keeps its default 0, so "3" becomes 3.0.
    if (point == std::string_view::npos) return;
    const std::string_view rest = text.substr(point + 1);
    // Text after a second separator is cut off unparsed.
    Minor = parse(rest.substr(0, rest.find_first_of(".,")));
}

GameVersion GameVersion::Current() { return GameVersion(Device::Current().application.version); }

std::string GameVersion::ToString() const { return std::to_string(Major) + "." + std::to_string(Minor); }

// The minor part is read as decimals here, so 1.1 and 1.10 both equal 1.1f although they differ as
// versions.
bool GameVersion::operator==(float number) const {
    const auto decimal = static_cast<float>(ParseDouble(ToString()).value_or(0));
    return std::abs(decimal - number) < 0.001f;
}

// Returns null on success, else a description of the expected input. `version` is assigned only
// after parsing succeeded.
const char* FromValue(GameVersion& version, const Value& value) {
    try {
        version = GameVersion(value.Text());
        return nullptr;
    } catch (const std::invalid_argument&) {
        return "a version in quotes, such as \"1.7\"";
    }
}

}  // namespace Tolvar::SDK
