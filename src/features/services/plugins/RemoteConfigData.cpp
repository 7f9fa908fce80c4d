/*
 * Keeps the remote values in one static list, filled from the profile's section and written back
 * to it on saving. The getters search that list and convert the text on each call. The component
 * also calls UpdateValues after the start of the analytics service, after a load and on each
 * return to the game, provided that the service is ready.
 */
#include "services/plugins/RemoteConfigData.h"

#include "engine/frame/Application.h"
#include "engine/text/NumberText.h"
#include "engine/text/Utf8.h"
#include "player/profile/Player.h"
#include "player/profile/PlayerData.h"
#include "services/plugins/FirebaseController.h"

namespace Tolvar::SDK {

namespace {

constexpr const char* RemoteSection = "remote";

void UpdateIfServiceIsReady() {
    if (FirebaseController::IsInitializationSuccessful()) RemoteConfigData::UpdateValues();
}

}  // namespace

constinit StaticEvent<> RemoteConfigData::OnDataLoad;

void RemoteConfigData::Describe(TypeBuilder<RemoteConfigData>& type) {
    type.Name("Tolvar.SDK.Plugins.RemoteConfigData").Base<Component>();
}

bool RemoteConfigData::GetRemoteBool(std::string_view key, bool otherwise) {
    const std::string text = Utf8::ToLower(Utf8::Trim(GetRemoteString(key, "")));
    // Case and surrounding spaces don't matter, so " TRUE " counts as true. A text that is neither
    // word, such as "yes", gives `otherwise`.
    return text == "true" || (text != "false" && otherwise);
}

int32_t RemoteConfigData::GetRemoteInt(std::string_view key, int32_t otherwise) {
    return ParseInteger<int32_t>(Utf8::Trim(GetRemoteString(key, ""))).value_or(otherwise);
}

std::string RemoteConfigData::GetRemoteString(std::string_view key, std::string_view otherwise) {
    for (const auto& [name, text] : RemoteValues) {
        if (name == key) return text;
    }
    return std::string(otherwise);
}

void RemoteConfigData::OnCreate() {
    // The result is kept so that OnDestroy gives up the section only if this instance obtained it.
    ownsSection = PlayerData::SerializationSubscribe(RemoteSection, Bind<&RemoteConfigData::Write>(this),
                                                     Bind<&RemoteConfigData::Read>(this));
    UpdateIfServiceIsReady();
    // If the start-up is already over, the call above has dealt with it and there is no event left
    // to wait for.
    if (!FirebaseController::IsInitializationOver())
        subscriptions.Add<&RemoteConfigData::HandleInitialized>(FirebaseController::OnInitialized, this);
    subscriptions.Add<&RemoteConfigData::HandlePause>(Application::OnPause, this);
}

void RemoteConfigData::OnDestroy() {
    subscriptions.Clear();
    if (ownsSection) PlayerData::SerializationUnsubscribe(RemoteSection);
}

void RemoteConfigData::HandleInitialized() {
    subscriptions.Remove<&RemoteConfigData::HandleInitialized>(FirebaseController::OnInitialized, this);
    // The event also comes after a failed start, so the status is checked again.
    UpdateIfServiceIsReady();
}

void RemoteConfigData::HandlePause(bool isPaused) {
    if (!isPaused) UpdateIfServiceIsReady();
}

Value RemoteConfigData::Write(Player&) {
    const auto section = MakeShared<JsonObject>();
    for (const auto& [name, text] : RemoteValues) section->Set(std::string_view(name), text);
    return section;
}

void RemoteConfigData::Read(Player& player, const Value& section) {
    // The list is shared by the whole game, so loading a profile that isn't the current one must
    // not replace it.
    if (!player.IsCurrent()) return;
    // Cleared before the section is checked, so that a profile without one doesn't inherit the
    // values of the previous profile.
    RemoteValues.clear();
    if (section.Map() == nullptr) return;
    for (const auto& [name, value] : *section.Map()) {
        // For a list or an object, the key is kept but the content is not.
        const bool isNested = value.List() != nullptr || value.Map() != nullptr;
        RemoteValues.emplace_back(name.ToString(), isNested ? "" : value.To<std::string>());
    }
    UpdateIfServiceIsReady();
}

}  // namespace Tolvar::SDK
