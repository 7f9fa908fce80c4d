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
    /// Sets the default backend over this store. Without one, every read returns its default.
    static void Use(PreferenceStore* store);
    /// Switches to the backend that the current bundle's PlayerPrefsWrapperConfig names, if any, and initialises it.
    static void ChooseBackend();
    static void Init();
    static bool Initialized();
    /// Hands all values to a backend that receives them from its host.
    static void SetData(std::string_view data);

    static bool HasKey(std::string_view key);
    static std::string GetString(std::string_view key, std::string_view defaultText = {});
    static void SetString(std::string_view key, std::string text);
    /// Sets a value that is still being computed on another thread.
    static void SetString(std::string_view key, std::shared_future<std::string> text);
    static int32_t GetInt(std::string_view key, int32_t defaultNumber = 0);
    static void SetInt(std::string_view key, int32_t number);
    static void DeleteKey(std::string_view key);
    static void DeleteAll();
    /// Writes the changes to disk now. Returns false on failure.
    static bool Save();
    /// Writes the changes on another thread, which sets the result. The next save of either kind retries what failed.
    static std::shared_future<bool> SaveInBackground();
};

}  // namespace Tolvar::SDK
