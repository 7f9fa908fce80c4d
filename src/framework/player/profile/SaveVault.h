#pragma once

#include "core/data/GameVersion.h"
#include "engine/scene/Component.h"
#include "player/profile/ProfileDictionary.h"

namespace Tolvar::SDK {

class Player;

/// Keeps snapshots of the profile from before the last few updates, inside the profile itself. The game never restores
/// them; they allow a faulty migration to be repaired by hand.
class SaveVault final : public Component {
public:
    static void Describe(TypeBuilder<SaveVault>& type);
    static constexpr const char* Key = "save_vault";

    struct Save {
        GameVersion gameVersion;     // the version that wrote the profile
        GameVersion gameVersionNew;  // the version that took the snapshot
        std::string data;            // the encoded profile, without earlier snapshots

        std::string ToString() const;
    };

    /// Returns the snapshots, oldest first.
    const std::vector<Save>& Snapshots() const { return vault; }

    void OnCreate() override;
    void OnDestroy() override;

private:
    void KeepProfile(const Player& player);
    void TakeSnapshot(const Player& player);
    Value Serialize() const;
    void Deserialize(Player& player, const Value& saved);

    int numberSlots = 3;  // how many snapshots a load keeps
    std::vector<Save> vault;
    ProfileDictionary profileBefore;  // the profile being loaded, before anything changes it
};

}  // namespace Tolvar::SDK
