#pragma once

#include <vector>

#include "network/social/SocialData.h"

namespace Tolvar::SDK::Network {

/// A player's account and friends, as written in a file that players edit by hand:
///
///     {"id": "anna", "name": "Anna", "friends": [{"id": "ben"}]}
struct AccountFile {
    /// Throws a JsonError with the line of the first thing that doesn't belong there. Nothing is skipped, because a
    /// misplaced line could otherwise cost the player the account or a friend unnoticed.
    static AccountFile Read(std::string_view text);

    SocialData user;
    std::vector<SocialData> friends;  // without repetitions
};

}  // namespace Tolvar::SDK::Network
