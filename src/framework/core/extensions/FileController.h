#pragma once

#include <optional>
#include <string>
#include <vector>

#include "core/Core.h"
#include "engine/objects/Owned.h"
#include "engine/routines/Routine.h"

namespace Engine {
class Texture;
}

namespace Tolvar::SDK {

/// Reads and writes whole files on another thread, one at a time and in order of arrival. Failures throw.
class FileController {
public:
    using Bytes = std::vector<uint8_t>;

    /// Appends to the file, creating it if necessary. To replace a file, delete it first.
    static Routine<> SaveFile(std::string path, Bytes content);
    /// Returns nothing if there is no such file.
    static Routine<std::optional<Bytes>> LoadFile(std::string path);
    /// The text forms are for ASCII; every other character becomes "?". A missing file throws.
    static Routine<> SaveFile(std::string path, std::string_view text);
    static Routine<std::string> LoadTextFile(std::string path);

    /// Writes a PNG file, creating its folder and replacing an existing file. The pixels are taken immediately.
    static Routine<> SaveTextureAsPng(const Texture& texture, std::string path);
    /// Loads an image asynchronously, or returns none. A damaged file is deleted, so that the caller downloads it
    /// again.
    static Routine<Owned<Texture>> GetTextureAsync(std::string path);
};

/// Synchronous checks and reads of the application's own files.
namespace Tools::Files {
/// Returns the text asset for "/Resources/name", or else the file below the data folder. Throws if it is missing.
std::string LoadFromFile(const std::string& filePath);
/// Returns whether files may be created in the folder or, if it doesn't exist yet, in its nearest existing ancestor.
bool HasWritePermission(std::string directoryPath);
/// Returns whether the disk of the data folder has more than `size` free bytes. An empty `path` gives false.
bool EnoughFreeSpace(uint64_t size, std::string_view path);
}  // namespace Tools::Files

}  // namespace Tolvar::SDK
