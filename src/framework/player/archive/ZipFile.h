#pragma once

#include <string_view>

#include "core/Core.h"
#include "player/profile/ProfileDictionary.h"

namespace Tolvar::SDK {

/// Texts out of a zip archive, by the names of its entries. A profile is kept and sent as such an archive.
class ZipFile final : public ProfileDictionary {
public:
    /// Any thread may do it. Without a password the archive is open to all.
    static std::string Save(const ProfileDictionary& texts, std::string_view password);

    /// False when it doesn't open: wrong password, damage. What was read before the damage stays here.
    /// An archive that breaks off counts as its first entries.
    bool Load(std::string_view archive, std::string_view password);
    /// Whether the last archive opened and had its end.
    bool IsWhole() const { return isWhole; }

private:
    bool isWhole = false;
};

}  // namespace Tolvar::SDK
