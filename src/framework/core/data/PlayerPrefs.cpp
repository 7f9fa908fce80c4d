#include "core/data/PlayerPrefs.h"

#include "engine/store/PreferenceStore.h"

namespace Tolvar::SDK {

PreferenceStore* PlayerPrefs::store = nullptr;

bool PlayerPrefs::HasKey(std::string_view key) { return store != nullptr && store->Has(key); }

std::string PlayerPrefs::GetString(std::string_view key, std::string_view defaultText) {
    return HasKey(key) ? store->GetString(key) : std::string(defaultText);
}

void PlayerPrefs::SetString(std::string_view key, std::string text) {
    if (store != nullptr) store->SetString(key, std::move(text));
}

void PlayerPrefs::SetString(std::string_view key, std::shared_future<std::string> text) {
    if (store != nullptr) store->SetString(key, std::move(text));
}

int32_t PlayerPrefs::GetInt(std::string_view key, int32_t defaultNumber) {
    return HasKey(key) ? store->GetInt(key) : defaultNumber;
}

void PlayerPrefs::SetInt(std::string_view key, int32_t number) {
    if (store != nullptr) store->SetInt(key, number);
}

void PlayerPrefs::DeleteKey(std::string_view key) {
    if (store != nullptr) store->Delete(key);
}

void PlayerPrefs::DeleteAll() {
    if (store != nullptr) store->DeleteAll();
}

bool PlayerPrefs::Save() { return store != nullptr && store->Flush(); }

void PlayerPrefs::SaveInBackground() {
    if (store != nullptr) store->FlushInBackground();
}

}  // namespace Tolvar::SDK
