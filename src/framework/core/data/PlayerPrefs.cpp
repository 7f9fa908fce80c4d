/*
 * Forwards static preference calls to one replaceable backend. Use installs the default backend
 * for a store, then ChooseBackend may swap in the configured one and initialises whichever is in
 * place. Without a backend, reads return the caller's default, writes are dropped and saving
 * reports false.
 */
#include "core/data/PlayerPrefs.h"

#include "core/config/BundleManager.h"
#include "core/data/PlayerPrefsWrapperConfig.h"
#include "core/runtime/InBackground.h"
#include "engine/log/Log.h"

namespace Tolvar::SDK {

namespace {

// The store is only borrowed and must stay alive while it is in use here; the backend is owned.
constinit PreferenceStore* prefsStore = nullptr;
constinit std::unique_ptr<PlayerPrefsWrapper> prefsBackend;

}  // namespace

void PlayerPrefsWrapper::SetData(std::string_view) { Log::Error("PlayerPrefs Data recieve not supported"); }

// This base version saves before it returns, so the future is already complete.
std::shared_future<bool> PlayerPrefsWrapper::SaveInBackground() { return ReadyFuture(Save()); }

void PlayerPrefs::Use(PreferenceStore* store) {
    prefsStore = store;
    // The new backend isn't initialised yet; ChooseBackend or Init does that.
    prefsBackend = store != nullptr ? PlayerPrefsTag::Default(*store) : nullptr;
}

void PlayerPrefs::ChooseBackend() {
    const Ref<PlayerPrefsWrapperConfig> config = BundleManager::GetData<PlayerPrefsWrapperConfig>();
    const MakePlayerPrefs make = config ? config->playerPrefsWrapper.Get() : nullptr;
    // Needs an earlier Use, because the factory builds on its store.
    auto chosen = make != nullptr && prefsStore != nullptr ? make(*prefsStore) : nullptr;
    // If nothing is configured or the factory returns null, the default backend stays.
    if (chosen) prefsBackend = std::move(chosen);
    Init();
}

void PlayerPrefs::Init() {
    if (prefsBackend) prefsBackend->Init();
}

bool PlayerPrefs::Initialized() { return prefsBackend && prefsBackend->Initialized(); }

void PlayerPrefs::SetData(std::string_view data) {
    if (prefsBackend) prefsBackend->SetData(data);
}

bool PlayerPrefs::HasKey(std::string_view key) { return prefsBackend && prefsBackend->HasKey(key); }

std::string PlayerPrefs::GetString(std::string_view key, std::string_view defaultText) {
    // HasKey is false without a backend, so it also guards the pointer.
    return HasKey(key) ? prefsBackend->GetString(key) : std::string(defaultText);
}

void PlayerPrefs::SetString(std::string_view key, std::string text) {
    if (prefsBackend) prefsBackend->SetString(key, std::move(text));
}

void PlayerPrefs::SetString(std::string_view key, std::shared_future<std::string> text) {
    if (prefsBackend) prefsBackend->SetPendingString(key, std::move(text));
}

int32_t PlayerPrefs::GetInt(std::string_view key, int32_t defaultNumber) {
    return HasKey(key) ? prefsBackend->GetInt(key) : defaultNumber;
}

void PlayerPrefs::SetInt(std::string_view key, int32_t number) {
    if (prefsBackend) prefsBackend->SetInt(key, number);
}

void PlayerPrefs::DeleteKey(std::string_view key) {
    if (prefsBackend) prefsBackend->DeleteKey(key);
}

void PlayerPrefs::DeleteAll() {
    if (prefsBackend) prefsBackend->DeleteAll();
}

bool PlayerPrefs::Save() { return prefsBackend && prefsBackend->Save(); }

std::shared_future<bool> PlayerPrefs::SaveInBackground() {
    // A completed future keeps callers from waiting for a save that never starts.
    return prefsBackend ? prefsBackend->SaveInBackground() : ReadyFuture(false);
}

}  // namespace Tolvar::SDK
