#pragma once

#include <string_view>

#include "core/Core.h"
#include "player/profile/ProfileDictionary.h"

namespace Tolvar::SDK {

/// The contents of a zip archive, as strings keyed by entry name. Profiles are stored and sent in this format.
class ZipFile final : public ProfileDictionary {
public:
    /// Packs `texts` into an archive; an empty password disables encryption. Can be called from any thread.
    static std::string Save(const ProfileDictionary& texts, std::string_view password);

    /// Returns false if the password is wrong or the data is corrupt; entries read before the error are kept. A
    /// truncated archive loads as its complete entries.
    bool Load(std::string_view archive, std::string_view password);
    /// Returns whether the last archive loaded and was not truncated.
    bool IsWhole() const { return isWhole; }

private:
    bool isWhole = false;
};

}  // namespace Tolvar::SDK
