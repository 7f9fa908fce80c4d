#pragma once

#include <cstdint>
#include <future>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace Engine {

/// Texts and whole numbers by key that outlast the program: one file per key, in a folder that holds nothing else.
/// Changes stay in memory until Flush. A value is read from the disk when it is first asked for.
class PreferenceStore {
public:
    explicit PreferenceStore(std::string folderPath) : folder(std::move(folderPath)) {}

    bool Has(std::string_view key) { return At(key).value.has_value(); }
    /// Empty for a missing key; a number gives its digits.
    std::string GetString(std::string_view key) { return At(key).value.value_or(""); }
    /// 0 for a missing key and for a text that is no 32-bit number.
    std::int32_t GetInt(std::string_view key);

    void SetString(std::string_view key, std::string value) { Set(key, std::move(value)); }
    /// For a text that takes long to make. Whoever reads or writes it first waits for it.
    void SetString(std::string_view key, std::shared_future<std::string> text);
    void SetInt(std::string_view key, std::int32_t value) { Set(key, std::to_string(value)); }
    void Delete(std::string_view key) { Set(key, std::nullopt); }
    void DeleteAll();

    /// Writes the changed keys. A crash leaves the old or the new value of each. False when something couldn't be
    /// written; it stays changed, so that the next flush tries again.
    bool Flush();
    /// The same on another thread. The next Flush waits for it and makes up for what failed.
    void FlushInBackground();

private:
    struct Entry {
        std::optional<std::string> value;        // none: no such key
        std::shared_future<std::string> coming;  // takes the place of the value
        bool changed = false;
    };
    using Changes = std::vector<std::pair<std::string, Entry>>;  // by file name

    Entry& At(std::string_view key);
    Entry& Place(std::string_view key);
    void Set(std::string_view key, std::optional<std::string> value);
    Changes TakeChanges();
    static int Write(const std::string& folder, const Changes& changes);

    std::string folder;
    std::unordered_map<std::string, Entry> entries;  // by file name
    std::future<Changes> writing;                    // gives what it could not write
};

}  // namespace Engine
