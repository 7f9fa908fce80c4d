#pragma once

#include <cstdint>
#include <future>
#include <string>
#include <string_view>

#include "core/Core.h"
#include "engine/store/PreferenceStore.h"

namespace Tolvar::SDK {

/// The backend of PlayerPrefs.
class PlayerPrefsWrapper {
public:
    virtual ~PlayerPrefsWrapper() = default;

    /// Returns a short name of the backend.
    virtual std::string_view GetKey() const = 0;
    virtual void Init() {}
    virtual bool Initialized() const { return true; }
    /// Takes all values from the host. The default logs an error.
    virtual void SetData(std::string_view data);

    virtual bool HasKey(std::string_view key) = 0;
    virtual std::string GetString(std::string_view key) = 0;
    virtual void SetString(std::string_view key, std::string text) = 0;
    /// Sets a value that another thread is still computing. The default waits for it.
    virtual void SetPendingString(std::string_view key, std::shared_future<std::string> text) {
        SetString(key, text.get());
    }
    virtual int32_t GetInt(std::string_view key) = 0;
    virtual void SetInt(std::string_view key, int32_t number) = 0;
    virtual void DeleteKey(std::string_view key) = 0;
    virtual void DeleteAll() = 0;
    /// Makes the values durable. Returns false on failure.
    virtual bool Save() { return true; }
    /// Saves on another thread, which sets the result. The default saves at once.
    virtual std::shared_future<bool> SaveInBackground();
};

/// The backend over the engine's preference store.
class DefaultPlayerPrefs final : public PlayerPrefsWrapper {
public:
    explicit DefaultPlayerPrefs(PreferenceStore& target) : store(target) {}

    std::string_view GetKey() const override { return "def"; }
    bool HasKey(std::string_view key) override { return store.Has(key); }
    std::string GetString(std::string_view key) override { return store.GetString(key); }
    void SetString(std::string_view key, std::string text) override { store.SetString(key, std::move(text)); }
    void SetPendingString(std::string_view key, std::shared_future<std::string> text) override {
        store.SetString(key, std::move(text));
    }
    int32_t GetInt(std::string_view key) override { return store.GetInt(key); }
    void SetInt(std::string_view key, int32_t number) override { store.SetInt(key, number); }
    void DeleteKey(std::string_view key) override { store.Delete(key); }
    void DeleteAll() override { store.DeleteAll(); }
    bool Save() override { return store.Flush(); }
    std::shared_future<bool> SaveInBackground() override { return store.FlushInBackground(); }

private:
    PreferenceStore& store;
};

}  // namespace Tolvar::SDK
