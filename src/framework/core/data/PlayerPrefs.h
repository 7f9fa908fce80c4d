#pragma once

#include <cstdint>
#include <future>
#include <string>
#include <string_view>

#include "core/Core.h"

namespace Engine {
class PreferenceStore;
}

namespace Tolvar::SDK {

/// The settings and the profile that stay on the device: texts and whole numbers by key.
class PlayerPrefs {
public:
    /// Where the values are kept. Without a store every read gives its default.
    static void Use(PreferenceStore* newStore) { store = newStore; }

    static bool HasKey(std::string_view key);
    static std::string GetString(std::string_view key, std::string_view defaultText = {});
    static void SetString(std::string_view key, std::string text);
    /// For a text that takes long to make.
    static void SetString(std::string_view key, std::shared_future<std::string> text);
    static int32_t GetInt(std::string_view key, int32_t defaultNumber = 0);
    static void SetInt(std::string_view key, int32_t number);
    static void DeleteKey(std::string_view key);
    static void DeleteAll();
    /// Writes what has changed to the disk now; false when it couldn't.
    static bool Save();
    /// The same without a wait; the next Save sees to it that all is there.
    static void SaveInBackground();

private:
    static PreferenceStore* store;
};

}  // namespace Tolvar::SDK
