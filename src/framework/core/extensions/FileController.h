#pragma once

#include <string>

#include "core/Core.h"
#include "engine/objects/Owned.h"
#include "engine/routines/Routine.h"

namespace Engine {
class Texture;
}

namespace Tolvar::SDK {

/// Keeps pictures that came from outside, such as portraits, in files of the application.
class FileController {
public:
    /// In place of an older file, and in a new folder if need be; false when it can't be written.
    static bool SaveTextureAsPng(const Texture& texture, const std::string& path);
    /// Reads it while the game goes on; none when there is no picture. A damaged file is deleted, so that its owner
    /// fetches it again.
    static Routine<Owned<Texture>> GetTextureAsync(std::string path);
};

}  // namespace Tolvar::SDK
