#pragma once

#include <string>

#include "core/Core.h"
#include "engine/objects/Owned.h"
#include "engine/routines/Routine.h"

namespace Engine {
class Texture;
}

namespace Tolvar::SDK {

/// Saves and loads downloaded images, such as portraits.
class FileController {
public:
    /// Writes a PNG file, creating its folder and replacing an existing file. Returns false on failure.
    static bool SaveTextureAsPng(const Texture& texture, const std::string& path);
    /// Loads an image asynchronously, or returns none. A damaged file is deleted, so that the caller downloads it
    /// again.
    static Routine<Owned<Texture>> GetTextureAsync(std::string path);
};

}  // namespace Tolvar::SDK
