#pragma once

#include "player/profile/PlayerProfile.h"

namespace Tolvar::SDK {

class ZipFile;

/// Stores the profile on this device, with two older copies as backups against corruption.
class PlayerProfileLocal final : public PlayerProfile {
public:
    static void Describe(TypeBuilder<PlayerProfileLocal>& type);

    static bool GotSaves();
    /// Stores the encoded profile under a key of the preferences. The encoding runs when they are written to disk.
    static void SaveToPrefs(const ProfileDictionary& profile, const std::string& password, std::string_view key);
    /// Returns false and an empty profile if there is no such key. A truncated archive gives what is left of it.
    static bool LoadFromPrefs(ZipFile& profile, const std::string& password, std::string_view key);

    void Init(Player& owner) override;
    Routine<ProfileDictionary> Load() override { co_return LoadFrom(0); }
    bool IsWhole() const override { return !isCut; }
    Routine<ProfileDictionary> LoadBackup() override;
    std::shared_future<bool> Save(const ProfileDictionary& profile) override;
    void FinishSaving() override;
    void Delete() override;
    void KeepAside(const ProfileDictionary& profile, std::string_view damage) override;

private:
    ProfileDictionary LoadFrom(size_t newest);
    void DropNewerCopies();
    void BackupProfile(const Player& player, bool isFirstLoad);

    size_t loaded = 0;    // the copy that was loaded last; 0 is the newest
    bool isLost = false;  // there were copies, but in none could even the player's level be read
    bool isCut = false;   // only a part of the loaded copy could be read
};

}  // namespace Tolvar::SDK
