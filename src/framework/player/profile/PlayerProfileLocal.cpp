#include "player/profile/PlayerProfileLocal.h"

#include "core/data/PlayerPrefs.h"
#include "core/data/StringUtils.h"
#include "engine/log/Log.h"
#include "engine/text/JsonReader.h"
#include "player/archive/ZipFile.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

namespace {

// The newest first.
constexpr std::string_view Copies[] = {"data_0", "data_1", "data_2"};

// Keeps a copy of an unreadable profile, so that it can be recovered by hand.
void KeepAside(const std::string& text) {
    const std::string key = "data_unreadable_" + StringUtils::Md5Sum(text, "");
    if (text.empty() || PlayerPrefs::HasKey(key)) return;
    PlayerPrefs::SetString(key, text);
    PlayerPrefs::SaveInBackground();
    Log::Warning("A profile that can't be read is kept as {}", key);
}

/// A JSON handler that builds nothing and only notes damage that the lenient reader would pass over.
struct DamageDetector {
    void Null() {}
    void Bool(bool) {}
    void Number(auto) {}
    void Text(std::string_view) {}
    void Key(std::string_view) {}
    void StartArray() {}
    void EndArray() {}
    void StartObject() {}
    void EndObject() {}
    void Drop() { isDamaged = true; }

    bool isDamaged = false;
};

// Returns whether every section can be parsed. The player's name and avatar are plain text, whatever they start with.
bool HasSoundSections(const ProfileDictionary& profile) {
    return std::ranges::all_of(profile, [](const auto& entry) {
        const auto& [key, text] = entry;
        if (!text.starts_with('{') || key == "nick" || key == "avatar") return true;
        try {
            DamageDetector detector;
            JsonReader(text).ReadLeniently(detector);
            return !detector.isDamaged;
        } catch (const JsonError&) {
            return false;
        }
    });
}

}  // namespace

void PlayerProfileLocal::Describe(TypeBuilder<PlayerProfileLocal>& type) {
    type.Name("Tolvar.SDK.PlayerProfileLocal").Base<PlayerProfile>();
}

bool PlayerProfileLocal::GotSaves() { return std::ranges::any_of(Copies, &PlayerPrefs::HasKey); }

void PlayerProfileLocal::SaveToPrefs(const ProfileDictionary& profile, const std::string& password,
                                     std::string_view key) {
    PlayerPrefs::SetString(key, std::async(std::launch::deferred, &EncodeProfile, profile, password));
}

bool PlayerProfileLocal::LoadFromPrefs(ZipFile& profile, const std::string& password, std::string_view key) {
    return profile.Load(StringUtils::Decode(PlayerPrefs::GetString(key)), password);
}

void PlayerProfileLocal::Init(Player& owner) {
    PlayerProfile::Init(owner);
    Player::OnLoadFinished.Add<&PlayerProfileLocal::BackupProfile>(this);
}

Routine<ProfileDictionary> PlayerProfileLocal::Load() {
    ProfileDictionary profile;
    if (std::ranges::all_of(Copies, [](std::string_view copy) { return PlayerPrefs::GetString(copy).empty(); }))
        co_return profile;

    const std::string password = GetPassword();
    size_t best = 0;
    for (size_t copy = 0; copy < std::size(Copies); copy++) {
        ZipFile archive;
        LoadFromPrefs(archive, password, Copies[copy]);
        const bool isWhole = archive.IsWhole() && HasSoundSections(archive);
        if (isWhole || archive.size() > profile.size()) {
            profile = std::move(archive);
            best = copy;
        }
        if (isWhole) break;
        Log::Error("Failed to load Profile #{}", copy);
        KeepAside(PlayerPrefs::GetString(Copies[copy]));
    }
    // Backups are made from the newer copies, and a damaged one must never push out a good one.
    for (size_t copy = 0; copy < best; copy++)
        PlayerPrefs::SetString(Copies[copy], PlayerPrefs::GetString(Copies[best]));
    co_return profile;
}

void PlayerProfileLocal::Save(const ProfileDictionary& profile) {
    SaveToPrefs(profile, GetPassword(), Copies[0]);
    PlayerPrefs::SaveInBackground();
}

void PlayerProfileLocal::FinishSaving() { PlayerPrefs::Save(); }

void PlayerProfileLocal::Delete() {
    for (const std::string_view copy : Copies) PlayerPrefs::SetString(copy, "");
    PlayerPrefs::Save();
}

void PlayerProfileLocal::BackupProfile(const Player& player, bool isFirstLoad) {
    if (!isFirstLoad || !player.Loaded() || !player.IsCurrent()) return;
    for (const size_t older : {2, 1}) {
        if (PlayerPrefs::HasKey(Copies[older - 1]))
            PlayerPrefs::SetString(Copies[older], PlayerPrefs::GetString(Copies[older - 1]));
    }
    PlayerPrefs::SaveInBackground();
}

}  // namespace Tolvar::SDK
