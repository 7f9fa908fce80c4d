/*
 * Copies the profile when a load begins and turns the copy into a snapshot if the version turns
 * out to have changed; the copy is dropped when the load has finished. The snapshots are saved and
 * read back through PlayerData's section, so a new one is stored with the next save. Profiles of
 * players other than the current one are ignored.
 */
#include "player/profile/SaveVault.h"

#include <fmt/format.h>

#include "player/profile/Player.h"
#include "player/profile/PlayerData.h"

namespace Tolvar::SDK {

namespace {

// Leaves a section that can't be read as it is.
void RemoveSnapshots(ProfileDictionary& profile) {
    const auto section = profile.find(PlayerData::NameShort);
    if (section == profile.end()) return;
    try {
        const Shared<JsonObject> data = JsonObject::FromJson(section->second);
        // Without the removal, each snapshot would contain all earlier ones. A section without the
        // key keeps its exact text.
        if (data && data->Remove(SaveVault::Key)) section->second = Json::Write(data);
    } catch (const std::exception&) {
    }
}

std::optional<GameVersion> ReadSnapshotVersion(const Value& saved) {
    GameVersion version;
    // FromValue returns null on success. Deserialize drops an entry if either of its versions is
    // missing or unreadable.
    return !saved.IsNone() && FromValue(version, saved) == nullptr ? std::optional(version) : std::nullopt;
}

}  // namespace

std::string SaveVault::Save::ToString() const {
    return fmt::format("{} => {}: {:>10}", gameVersion.ToString(), gameVersionNew.ToString(), data);
}

void SaveVault::Describe(TypeBuilder<SaveVault>& type) {
    type.Name("Tolvar.SDK.SaveVault").Base<Component>().Field("numberSlots", &SaveVault::numberSlots);
}

void SaveVault::OnCreate() {
    PlayerData::SerializationSubscribe(Key, Bind<&SaveVault::Serialize>(this), Bind<&SaveVault::Deserialize>(this));
    Player::OnBeforeLoad.Add<&SaveVault::KeepProfile>(this);
    Player::OnVersionChanged.Add<&SaveVault::TakeSnapshot>(this);
    Player::OnLoadFinished.Add(this, [this] { profileBefore.clear(); });
}

void SaveVault::OnDestroy() { PlayerData::SerializationUnsubscribe(Key); }

// Converters change the profile while it is loaded. The stored copies may be those of another game.
void SaveVault::KeepProfile(const Player& player) {
    if (player.IsCurrent()) profileBefore = *Player::GetCurrentlyLoadingProfile();
}

void SaveVault::TakeSnapshot(const Player& player) {
    const bool isOnlyOfScene = !player.IsVersionChanged();
    if (!player.IsCurrent() || isOnlyOfScene) return;
    RemoveSnapshots(profileBefore);
    // Deserialize clears the vault, so this has to run after it. Nothing is trimmed here: with
    // three slots, the vault can hold four snapshots until the next load.
    vault.push_back({player.VersionLoaded(), GameVersion::Current(), PlayerProfile::EncodeProfile(profileBefore)});
}

Value SaveVault::Serialize() const {
    const auto saved = MakeShared<JsonArray>();
    for (const Save& snapshot : vault) {
        saved->push_back(MakeShared<JsonObject>(JsonObject{{"lv", snapshot.gameVersion.ToString()},
                                                           {"nv", snapshot.gameVersionNew.ToString()},
                                                           {"sv", snapshot.data}}));
    }
    return saved;
}

void SaveVault::Deserialize(Player& player, const Value& saved) {
    if (!player.IsCurrent()) return;
    // Cleared even if the profile has no snapshots; otherwise those of the previously loaded
    // profile would be saved into this one.
    vault.clear();
    if (saved.List() == nullptr) return;
    for (const Value& element : *saved.List()) {
        const JsonObject* snapshot = element.Map();
        if (snapshot == nullptr) continue;
        const auto before = ReadSnapshotVersion(snapshot->Get("lv")), after = ReadSnapshotVersion(snapshot->Get("nv"));
        if (before && after) vault.push_back({*before, *after, std::string(snapshot->Get("sv").Text())});
    }
    // The oldest are at the front: with three slots and five snapshots, `kept` is 3 and the first
    // two are erased. A negative setting counts as 0 and erases all.
    const auto kept = std::clamp<std::ptrdiff_t>(numberSlots, 0, std::ssize(vault));
    vault.erase(vault.begin(), vault.end() - kept);
}

}  // namespace Tolvar::SDK
