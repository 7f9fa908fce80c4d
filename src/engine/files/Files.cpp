/*
 * Reads, replaces, extends and lists files, and reports file system errors through return values.
 * ReadText and ReadBytes share a template that sizes the buffer up front, while TryReadText loops
 * over raw reads to tell an error from an empty file. Replacing a file goes through FolderUpdate;
 * appending changes the file in place.
 */
#include "engine/files/Files.h"

#include <fcntl.h>
#include <fmt/format.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstdlib>
#include <filesystem>
#include <fstream>

#include "engine/files/FolderUpdate.h"
#include "engine/text/Digest.h"

namespace Engine::Files {

namespace fs = std::filesystem;

namespace {

template<class Content>
Content Read(const std::string& path) {
    // The size is only an upper limit: the content is cut to the bytes received, so a file that
    // shrinks meanwhile or can't be opened leaves no padding.
    Content content(Size(path), {});
    std::ifstream file(path, std::ios::binary);
    file.read(reinterpret_cast<char*>(content.data()), static_cast<std::streamsize>(content.size()));
    content.resize(static_cast<std::size_t>(file.gcount()));
    return content;
}

std::string_view AsText(std::span<const std::uint8_t> bytes) {
    return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
}

// Relative paths are ignored, because they would depend on the working directory.
std::string UserFolder(const char* variable, const char* usual, std::string_view application) {
    // An unset, empty or relative value falls back to HOME: with HOME=/root, ".cache" and "game"
    // give /root/.cache/game.
    const char* chosen = std::getenv(variable);
    if (chosen && *chosen == '/') return fmt::format("{}/{}", chosen, application);
    const char* home = std::getenv("HOME");
    return fmt::format("{}/{}/{}", home ? home : "", usual, application);
}

}  // namespace

bool Exists(const std::string& path) {
    std::error_code error;
    return fs::is_regular_file(path, error);
}

std::uint64_t Size(const std::string& path) {
    std::error_code error;
    const auto size = fs::file_size(path, error);
    return error ? 0 : size;
}

std::string ReadText(const std::string& path) { return Read<std::string>(path); }

std::optional<std::string> TryReadText(const std::string& path) {
    const int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
    if (file < 0) return {};
    std::string text;
    char block[16384];
    ssize_t count = 0;
    // A read interrupted by a signal is repeated. Zero means the end of the file, and any other
    // negative count is an error.
    while ((count = read(file, block, sizeof block)) > 0 || (count < 0 && errno == EINTR)) {
        if (count > 0) text.append(block, static_cast<std::size_t>(count));
    }
    // close may overwrite errno, which the caller reads when the result is none.
    const int reason = errno;
    close(file);
    errno = reason;
    if (count < 0) return {};
    return text;
}

std::vector<std::uint8_t> ReadBytes(const std::string& path) { return Read<std::vector<std::uint8_t>>(path); }

bool Write(const std::string& path, std::string_view text) {
    const fs::path place(path);
    // A bare name such as "save.txt" has no parent path and goes to the working directory.
    FolderUpdate folder(place.has_parent_path() ? place.parent_path().string() : ".");
    // If only Finish fails, this returns false although the new contents are already in place.
    return folder.Write(place.filename().string(), text) && folder.Finish();
}

bool Write(const std::string& path, std::span<const std::uint8_t> bytes) { return Write(path, AsText(bytes)); }

bool Append(const std::string& path, std::string_view text) {
    std::ofstream file(path, std::ios::binary | std::ios::app);
    file.write(text.data(), static_cast<std::streamsize>(text.size()));
    // Closing flushes the buffer, so a full disk may show only now.
    file.close();
    return !file.fail();
}

bool Append(const std::string& path, std::span<const std::uint8_t> bytes) { return Append(path, AsText(bytes)); }

bool Delete(const std::string& path) {
    std::error_code error;
    fs::remove(path, error);
    return !error;
}

bool FolderExists(const std::string& path) {
    std::error_code error;
    return fs::is_directory(path, error);
}

bool MakeFolder(const std::string& path) {
    std::error_code error;
    fs::create_directories(path, error);
    // The folder's presence decides, not the error, so one that another process makes meanwhile
    // counts as success.
    return FolderExists(path);
}

std::vector<std::string> List(const std::string& folder) {
    std::vector<std::string> names;
    std::error_code error;
    for (fs::directory_iterator entry(folder, error), end; !error && entry != end; entry.increment(error)) {
        // Kept apart from the loop's error, so that a file that vanishes during the listing is
        // skipped without ending it.
        std::error_code gone;
        std::string name = entry->path().filename().string();
        if (name[0] != '.' && entry->is_regular_file(gone)) names.push_back(std::move(name));
    }
    std::ranges::sort(names);
    return names;
}

bool MayWrite(const std::string& folder) { return FolderExists(folder) && access(folder.c_str(), W_OK | X_OK) == 0; }

std::uint64_t FreeSpace(const std::string& folder) {
    std::error_code error;
    // Takes the space open to ordinary processes, which can be less than all free space.
    const fs::space_info space = fs::space(folder, error);
    return error ? 0 : space.available;
}

std::string DataFolder(std::string_view application) {
    return UserFolder("XDG_DATA_HOME", ".local/share", application);
}

std::string CacheFolder(std::string_view application) { return UserFolder("XDG_CACHE_HOME", ".cache", application); }

std::string SafeName(std::string_view text) {
    constexpr std::size_t LongestName = 200;  // file systems allow 255 bytes
    constexpr std::size_t KeptOfLongOnes = 100;

    std::string name;
    for (const char c : text) {
        // A leading dot is escaped, so no result is hidden or means a parent folder: "../a b"
        // becomes "%2E.%2Fa%20b". The percent sign is escaped too, which keeps different texts
        // apart.
        const bool plain = (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '_' ||
                           c == '-' || (c == '.' && !name.empty());
        if (plain) {
            name += c;
        } else {
            name += fmt::format("%{:02X}", static_cast<unsigned char>(c));
        }
    }
    // No other text gives a lone "%", because escapes have two digits.
    if (name.empty()) return "%";
    if (name.size() <= LongestName) return name;
    // The digest covers the whole text, so long names with the same start differ. Shorter names
    // can't contain "~", as it is escaped.
    return name.substr(0, KeptOfLongOnes) + '~' + Sha256(text);
}

}  // namespace Engine::Files
