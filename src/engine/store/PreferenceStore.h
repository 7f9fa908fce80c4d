#pragma once

#include <cstdint>
#include <future>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>

namespace Engine {

/// Persistent strings and integers, stored as one file per key in a dedicated folder. Changes stay in memory until
/// Flush. A value is read from disk on first access.
class PreferenceStore {
public:
    explicit PreferenceStore(std::string folderPath) : folder(std::move(folderPath)) {}
    PreferenceStore(const PreferenceStore&) = delete;
    PreferenceStore& operator=(const PreferenceStore&) = delete;
    ~PreferenceStore();

    /// Reserves the folder for this process until the store is destroyed. Returns false if another process has reserved
    /// it. If that one is about to end, waits up to `patience` seconds for it.
    bool Claim(double patience = 0);
    /// Call this when the game begins to quit. From then on, `Claim` in another process waits for this one instead of
    /// failing at once.
    void PrepareRelease();
    /// Returns the path of a stored value that can't be read, or an empty string.
    std::string FindUnreadable();

    bool Has(std::string_view key) { return At(key).value.has_value(); }
    /// Returns an empty string for a missing key. An integer is returned as its digits.
    std::string GetString(std::string_view key) { return At(key).value.value_or(""); }
    /// Returns 0 if the key is missing or its value isn't a 32-bit integer.
    std::int32_t GetInt(std::string_view key);

    void SetString(std::string_view key, std::string value) { Set(key, std::move(value)); }
    /// Sets a value that is still being computed. The first read or flush waits for it. If the computation throws, the
    /// stored value stays.
    void SetString(std::string_view key, std::shared_future<std::string> text);
    void SetInt(std::string_view key, std::int32_t value) { Set(key, std::to_string(value)); }
    void Delete(std::string_view key) { Set(key, std::nullopt); }
    void DeleteAll();

    /// Writes the changed keys. A crash leaves the old or the new value of each. False when something couldn't be
    /// written; it stays changed, so that the next flush of either kind tries again.
    bool Flush();
    /// Flushes on another thread, which sets the result.
    std::shared_future<bool> FlushInBackground();

private:
    struct Entry {
        std::optional<std::string> value;        // none: no such key
        std::shared_future<std::string> coming;  // a pending replacement for the value
        bool changed = false;
        bool isUnreadable = false;  // its file exists but could not be read, so it is never replaced
    };
    using Changes = std::unordered_map<std::string, Entry>;  // by file name

    Entry& At(std::string_view key);
    Entry& Place(std::string_view key);
    Entry& EntryOfFile(const std::string& file);
    void Set(std::string_view key, std::optional<std::string> value);
    Changes TakeChanges();
    static int Write(const std::string& folder, const Changes& changes);
    static std::string Describe(const std::string& folder, int problem);

    std::string folder;
    int lockFile = -1, playFile = -1;                // PrepareRelease gives up the lock on playFile.
    std::unordered_map<std::string, Entry> entries;  // by file name
    std::future<Changes> writing;                    // yields the changes that could not be written
};

}  // namespace Engine
