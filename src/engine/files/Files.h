#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

/// File system helpers. None of them throws: missing or unreadable files read as empty, and failures return false.
namespace Engine::Files {

/// Returns whether a file is there; a folder doesn't count.
bool Exists(const std::string& path);
/// Returns the size in bytes, or 0 if the file is missing.
std::uint64_t Size(const std::string& path);

std::string ReadText(const std::string& path);
/// Returns none if the file can't be opened or read to its end; errno then holds the reason.
std::optional<std::string> TryReadText(const std::string& path);
std::vector<std::uint8_t> ReadBytes(const std::string& path);

/// Creates or replaces a file atomically: a crash leaves either the old or the new contents.
bool Write(const std::string& path, std::string_view text);
bool Write(const std::string& path, std::span<const std::uint8_t> bytes);
/// Adds to the end of the file, which is made when it is missing.
bool Append(const std::string& path, std::string_view text);
bool Append(const std::string& path, std::span<const std::uint8_t> bytes);

/// Deletes a file or an empty folder. Returns true if the path doesn't exist afterwards.
bool Delete(const std::string& path);

bool FolderExists(const std::string& path);
/// Creates the folder and its missing parents. Returns true if it exists afterwards.
bool MakeFolder(const std::string& path);
/// Returns the sorted names of the files in a folder, except hidden files and subfolders.
std::vector<std::string> List(const std::string& folder);
/// Returns whether this program may make files in the folder.
bool MayWrite(const std::string& folder);
/// Returns the free bytes on the disk that holds an existing folder.
std::uint64_t FreeSpace(const std::string& folder);

/// Return the current user's folders for an application's persistent data and for its cache.
std::string DataFolder(std::string_view application);
std::string CacheFolder(std::string_view application);

/// Converts an untrusted string to a file name that contains no path, fits the length limit and is unique to it.
std::string SafeName(std::string_view text);

}  // namespace Engine::Files
