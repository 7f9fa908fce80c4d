#include "player/profile/PlayerProfileLocal.h"

#include <ranges>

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
void Keep(const std::string& text, std::string_view damage) {
    const std::string key = "data_unreadable_" + StringUtils::Md5Sum(damage, "");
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

bool IsSound(std::string_view section) {
    try {
        DamageDetector detector;
        JsonReader(section).ReadLeniently(detector);
        return !detector.isDamaged;
    } catch (const JsonError&) {
        return false;
    }
}

// Returns the sections that can't be parsed. The player's name and avatar are plain text, whatever they start with.
std::string DamagedSections(const ProfileDictionary& profile) {
    std::string damaged;
    for (const auto& [key, text] : profile) {
        if (text.starts_with('{') && key != "nick" && key != "avatar" && !IsSound(text)) damaged += key + text;
    }
    return damaged;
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

Routine<ProfileDictionary> PlayerProfileLocal::LoadBackup() {
    const std::string text = PlayerPrefs::GetString(Copies[loaded]);
    Keep(text, text);
    co_return LoadFrom(loaded + 1);
}

// Returns the newest whole profile, or the most complete one, of the copies from `newest` on.
ProfileDictionary PlayerProfileLocal::LoadFrom(size_t newest) {
    loaded = 0;
    isCut = false;
    ProfileDictionary profile;
    const auto copies = std::views::drop(Copies, newest);
    if (std::ranges::all_of(copies, [](std::string_view copy) { return PlayerPrefs::GetString(copy).empty(); }))
        return profile;

    const std::string password = GetPassword();
    for (size_t copy = newest; copy < std::size(Copies); copy++) {
        ZipFile archive;
        LoadFromPrefs(archive, password, Copies[copy]);
        const bool isReadable = archive.IsWhole();
        const std::string damage = DamagedSections(archive);
        const bool isWhole = isReadable && damage.empty();
        if (isWhole || archive.size() > profile.size()) {
            profile = std::move(archive);
            loaded = copy;
            isCut = !isReadable;
        }
        if (isWhole) break;
        Log::Error("Failed to load Profile #{}", copy);
        const std::string text = PlayerPrefs::GetString(Copies[copy]);
        // A damaged section stays the same while the rest of the profile changes with each save.
        Keep(text, isReadable ? damage : text);
    }
    isLost = profile.empty() || (isCut && !profile.contains("lvl"));  // without its level, the town begins anew
    return profile;
}

// Backups are made from the newer copies, and a damaged one must never push out a good one.
void PlayerProfileLocal::DropNewerCopies() {
    if (loaded == 0) return;
    const std::string text = PlayerPrefs::GetString(Copies[loaded]);
    while (loaded > 0) PlayerPrefs::SetString(Copies[--loaded], text);
    Player::OnProblem.Raise(Player::Problem::Outdated);
}

std::shared_future<bool> PlayerProfileLocal::Save(const ProfileDictionary& profile) {
    DropNewerCopies();
    SaveToPrefs(profile, GetPassword(), Copies[0]);
    return PlayerPrefs::SaveInBackground();
}

void PlayerProfileLocal::FinishSaving() { PlayerPrefs::Save(); }

void PlayerProfileLocal::Delete() {
    for (const std::string_view copy : Copies) PlayerPrefs::SetString(copy, "");
    PlayerPrefs::Save();
}

void PlayerProfileLocal::KeepAside(const ProfileDictionary& profile, std::string_view damage) {
    Keep(EncodeProfile(profile), damage);
}

void PlayerProfileLocal::BackupProfile(const Player& player, bool isFirstLoad) {
    if (!player.Loaded() || !player.IsCurrent()) return;
    const bool wasCut = std::exchange(isCut, false);
    if (!isFirstLoad) return;
    DropNewerCopies();
    if (std::exchange(isLost, false)) {
        Player::OnProblem.Raise(Player::Problem::Lost);
    } else if (wasCut) {
        Player::OnProblem.Raise(Player::Problem::Damaged);
    }
    for (const size_t older : {2, 1}) {
        if (PlayerPrefs::HasKey(Copies[older - 1]))
            PlayerPrefs::SetString(Copies[older], PlayerPrefs::GetString(Copies[older - 1]));
    }
    PlayerPrefs::SaveInBackground();
}

}  // namespace Tolvar::SDK
