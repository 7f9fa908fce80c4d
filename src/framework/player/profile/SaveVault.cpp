#include "player/profile/SaveVault.h"

#include <fmt/format.h>

#include "core/data/PlayerPrefs.h"
#include "player/profile/Player.h"
#include "player/profile/PlayerData.h"

namespace Tolvar::SDK {

namespace {

// Returns the stored profile without its snapshots, or unchanged if it can't be read.
std::string WithoutSnapshots(const std::string& stored) {
    ProfileDictionary profile;
    if (!PlayerProfile::DecodeProfile(profile, stored)) return stored;
    const auto section = profile.find(PlayerData::NameShort);
    if (section == profile.end()) return stored;
    try {
        const auto data = Json::ReadLeniently(section->second).To<Shared<JsonObject>>();
        if (!data) return stored;
        data->Remove(SaveVault::Key);
        section->second = Json::Write(data);
    } catch (const std::exception&) {
        return stored;
    }
    return PlayerProfile::EncodeProfile(profile);
}

std::optional<GameVersion> ReadSnapshotVersion(const Value& saved) {
    GameVersion version;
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
    Player::OnVersionChanged.Add<&SaveVault::TakeSnapshot>(this);
}

void SaveVault::OnDestroy() { PlayerData::SerializationUnsubscribe(Key); }

void SaveVault::TakeSnapshot(Player& player, GameVersion ofProfile) {
    if (!player.IsCurrent()) return;
    vault.push_back({ofProfile, GameVersion::Current(), WithoutSnapshots(PlayerPrefs::GetString("data_0"))});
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
    vault.clear();
    if (saved.List() == nullptr) return;
    for (const Value& element : *saved.List()) {
        const JsonObject* snapshot = element.Map();
        if (snapshot == nullptr) continue;
        const auto before = ReadSnapshotVersion(snapshot->Get("lv")), after = ReadSnapshotVersion(snapshot->Get("nv"));
        if (before && after) vault.push_back({*before, *after, std::string(snapshot->Get("sv").Text())});
    }
    const auto kept = std::clamp<std::ptrdiff_t>(numberSlots, 0, std::ssize(vault));
    vault.erase(vault.begin(), vault.end() - kept);
}

}  // namespace Tolvar::SDK
