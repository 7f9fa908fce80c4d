/*
 * Mirrors the server's avatar pictures in a folder and in a memory cache. Each successful
 * connection starts SaveAvatars, which reads the key list and version from the registration's
 * global values, downloads what the folder lacks and rebuilds the cache from the files. GetAvatars
 * fills an empty cache from the same files without downloading, and GetAvatar only searches the
 * cache, so it finds nothing until one of the two has run. The cache is shared, and it can change
 * during each co_await.
 */
#include "network/profiles/AvatarsController.h"

#include "core/data/PlayerPrefs.h"
#include "core/extensions/FileController.h"
#include "core/runtime/Delay.h"
#include "engine/device/Device.h"
#include "engine/files/Files.h"
#include "engine/log/Log.h"
#include "engine/text/NumberText.h"
#include "network/profiles/ProfileController.h"
#include "network/server/NetworkConfig.h"
#include "network/server/ServerText.h"

namespace Tolvar::SDK::Network {

namespace {

constexpr std::string_view AvatarVersionKey = "avatars_version";
constexpr size_t MostAvatars = 200;

std::vector<std::string> AvatarKeys() {
    std::vector<std::string> keys;
    if (const Shared<JsonArray> listed = ProfileController::GetData("avatars")) {
        for (const Value& key : *listed) {
            // The limit counts accepted keys, so rejected names don't use it up. A key becomes
            // part of a file path and an address, hence the check on the name.
            if (keys.size() < MostAvatars && ServerText::IsSafeFileName(key.Text())) keys.emplace_back(key.Text());
        }
    }
    return keys;
}

std::string AvatarFile(const std::string& key) { return AvatarsController::BasePath() + key + ".png"; }

}  // namespace

void AvatarsController::Init() {
    ProfileController::OnConnectionSuccess.Add([] { Delay::Coroutine(SaveAvatars()); });
}

std::string AvatarsController::BasePath() { return Device::Current().application.dataFolder + "/Loaded/Avatars/"; }

Routine<> AvatarsController::SaveAvatars() {
    const Shared<JsonArray> source = ProfileController::GetData("avatars_data");
    // The first element is the address pattern relative to the server, the second the version as
    // text. Without both, the cache and the files stay as they are.
    if (!source || source->size() < 2) co_return;
    const std::string pattern = fmt::format("{}/{}", NetworkConfig::ServerUrl(), source->at(0).Text());
    const std::optional<int> version = ParseInteger<int>(source->at(1).Text());
    if (!version) co_return;
    avatars.clear();
    if (!ProfileController::GetData("avatars")) co_return;

    // With 3 stored and 4 sent, each listed file is deleted and fetched again. The next run
    // compares 4 with 4 and fetches only missing files. A picture that failed to arrive has no
    // file, so it is tried again then, although the version has been stored.
    const bool isOutdated = PlayerPrefs::GetInt(AvatarVersionKey) < *version;
    for (const std::string& key : AvatarKeys()) {
        // Leaves before the version is stored, so an interrupted renewal starts over in a later
        // run.
        if (Player::IsQuitting()) co_return;
        const std::string file = AvatarFile(key);
        if (isOutdated) Files::Delete(file);
        if (Files::Exists(file)) continue;
        const std::string url = ServerText::FillAddress(pattern, key);
        const Owned<Texture> picture = co_await NetworkController::GetTextureFromUrl(url);
        // A failed write costs only this picture, and the loop goes on with the next key.
        try {
            if (picture) co_await FileController::SaveTextureAsPng(*picture, file);
        } catch (const std::exception& error) {
            Log::Warning("{}", error.what());
        }
    }
    PlayerPrefs::SetInt(AvatarVersionKey, *version);
    // A window that was opened meanwhile has filled the cache without the pictures that have arrived since.
    avatars = co_await LoadAvatars();
    OnIndexComplete.RaiseAndLog("error while OnIndexComplete ");
}

Routine<> AvatarsController::GetAvatars() {
    if (!avatars.empty()) co_return;
    std::vector<Avatar> loaded = co_await LoadAvatars();
    // Another call may have finished first, and windows may already show its textures.
    if (avatars.empty()) avatars = std::move(loaded);
}

Routine<std::vector<AvatarsController::Avatar>> AvatarsController::LoadAvatars() {
    std::vector<Avatar> loaded;
    for (const std::string& key : AvatarKeys()) {
        Owned<Texture> texture = co_await LoadAvatar(key);
        // A key without a picture gets an entry too. This keeps the server's order, and a cache of
        // nothing but such entries still counts as filled for GetAvatars.
        loaded.push_back({key, std::move(texture)});
    }
    co_return loaded;
}

Routine<Owned<Texture>> AvatarsController::LoadAvatar(std::string key) {
    // LoadAvatar is public, so a key may come from elsewhere than AvatarKeys and has to be checked
    // before it enters a path.
    if (!ServerText::IsSafeFileName(key)) co_return {};
    co_return co_await FileController::GetTextureAsync(AvatarFile(key));
}

Ref<Texture> AvatarsController::GetAvatar(std::string_view identifier) {
    // Cuts as many characters as the prefix has, without comparing them. The minimum keeps the cut
    // within the text: a shorter identifier becomes empty instead of causing undefined behaviour.
    identifier.remove_prefix(std::min(identifier.size(), ProfileInfo::AvatarPrefix.size()));
    const auto found = std::ranges::find(avatars, identifier, &Avatar::key);
    return found != avatars.end() ? found->texture.Get() : nullptr;
}

}  // namespace Tolvar::SDK::Network
