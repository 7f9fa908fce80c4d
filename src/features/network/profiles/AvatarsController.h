#pragma once

#include <string>
#include <vector>

#include "core/Core.h"
#include "engine/drawing/Texture.h"
#include "engine/events/Event.h"
#include "engine/objects/Owned.h"
#include "engine/routines/Routine.h"

namespace Tolvar::SDK::Network {

/// Downloads the avatars that the game server offers, and keeps them on disk and in memory.
class AvatarsController {
public:
    /// Start-up hook, after the first scene.
    static void Init();
    static void Reset() { avatars.clear(); }

    struct Avatar {
        std::string key;
        Owned<Texture> texture;  // none if the file is missing or damaged
    };

    /// Raised when a download run has finished and the cache is filled.
    static inline StaticEvent<> OnIndexComplete;

    /// Returns the folder of the files, with a final slash.
    static std::string BasePath();
    /// Downloads the missing avatars, or all of them if the server's version is newer, and refills the cache.
    static Routine<> SaveAvatars();
    /// Fills the cache from the files, unless it has entries already.
    static Routine<> GetAvatars();
    /// Returns the cache, in the server's order.
    static const std::vector<Avatar>& Avatars() { return avatars; }
    static Routine<Owned<Texture>> LoadAvatar(std::string key);
    /// Returns the cached picture for an identifier such as "def:cat", or none.
    static Ref<Texture> GetAvatar(std::string_view identifier);

private:
    static Routine<std::vector<Avatar>> LoadAvatars();

    static inline std::vector<Avatar> avatars;
};

}  // namespace Tolvar::SDK::Network
