#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

/// Files and folders by path. Nothing here throws: what is missing or unreadable reads as empty, what fails says false.
namespace Engine::Files {

/// Whether a file is there; a folder doesn't count.
bool Exists(const std::string& path);
/// In bytes; 0 without the file.
std::uint64_t Size(const std::string& path);

std::string ReadText(const std::string& path);
std::vector<std::uint8_t> ReadBytes(const std::string& path);

/// Puts a new file in place of the old one, if any. A crash leaves one of the two, whole.
bool Write(const std::string& path, std::string_view text);
bool Write(const std::string& path, std::span<const std::uint8_t> bytes);
/// Adds to the end of the file, which is made when it is missing.
bool Append(const std::string& path, std::string_view text);
bool Append(const std::string& path, std::span<const std::uint8_t> bytes);

/// Deletes a file or an empty folder; true when nothing is there afterwards.
bool Delete(const std::string& path);

bool FolderExists(const std::string& path);
/// Makes the folder with its missing parents; true when it is there afterwards.
bool MakeFolder(const std::string& path);
/// The names of the files in a folder, in order, without hidden ones and subfolders.
std::vector<std::string> List(const std::string& folder);
/// Whether this program may make files in the folder.
bool MayWrite(const std::string& folder);
/// Bytes that this program can still write to the disk of an existing folder.
std::uint64_t FreeSpace(const std::string& folder);

/// Where an application keeps what must last, and what it can make again, for the user who runs it.
std::string DataFolder(std::string_view application);
std::string CacheFolder(std::string_view application);

/// A file name for any text from outside: never a path, short enough for the disk, and another one for another text.
std::string SafeName(std::string_view text);

}  // namespace Engine::Files
