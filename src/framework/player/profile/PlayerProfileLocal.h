#pragma once

#include "player/profile/PlayerProfile.h"

namespace Tolvar::SDK {

/// Stores the profile on this device, with two older copies as backups against corruption.
class PlayerProfileLocal final : public PlayerProfile {
public:
    static void Describe(TypeBuilder<PlayerProfileLocal>& type);

    static bool GotSaves();

    void Init(Player& owner) override;
    Routine<ProfileDictionary> Load() override;
    void Save(const ProfileDictionary& profile) override;
    void FinishSaving() override;
    void Delete() override;

private:
    void BackupProfile(const Player& player, bool isFirstLoad);
};

}  // namespace Tolvar::SDK
