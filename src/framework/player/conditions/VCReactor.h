#pragma once

#include "core/data/GameVersion.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

/// Repairs something once, when a profile from before a version of the game is first played in that version or a later
/// one. Stands in the scene that it is about.
class VCReactor : public Component {
public:
    static void Describe(TypeBuilder<VCReactor>& type);

    void OnEnable() override { Player::OnVersionChanged.Add<&VCReactor::CallVersionChanged>(this); }
    void OnDisable() override { Player::OnVersionChanged.Remove<&VCReactor::CallVersionChanged>(this); }

    /// Whether the way from the profile's version to the running one leads over the target.
    static bool IsCrossed(GameVersion target, GameVersion ofProfile) {
        return ofProfile < target && GameVersion::Current() >= target;
    }

protected:
    virtual void OnVersionChanged(Player&) {}

private:
    void CallVersionChanged(Player& player, GameVersion ofProfile) {
        if (IsCrossed(targetVersion, ofProfile)) OnVersionChanged(player);
    }

    GameVersion targetVersion;
};

/// What is to be done for one version. Heirs add their own data.
struct VCPackBase {
    bool AnyVersion = false;
    GameVersion UpdateTo;

    static void Describe(TypeBuilder<VCPackBase>& type);
};

/// Repairs things for several versions, each in a pack of its own. An heir describes itself with
/// `.Base<VCReactorOf<TPack>>()`.
template<class TPack>
class VCReactorOf : public Component {
public:
    static void Describe(TypeBuilder<VCReactorOf>& type) {
        type.template Base<Component>().Field("Packs", &VCReactorOf::packs);
    }

    void OnEnable() override { Player::OnVersionChanged.Add<&VCReactorOf::CallVersionChanged>(this); }
    void OnDisable() override { Player::OnVersionChanged.Remove<&VCReactorOf::CallVersionChanged>(this); }

protected:
    /// Comes ahead of the packs, and also when none applies.
    virtual void OnVersionChanged() {}
    virtual void ApplyPack(Player&, const TPack&) {}

private:
    void CallVersionChanged(Player& player) {
        OnVersionChanged();
        for (const TPack& pack : packs) {
            if (pack.AnyVersion || VCReactor::IsCrossed(pack.UpdateTo, player.VersionLoaded())) ApplyPack(player, pack);
        }
    }

    std::vector<TPack> packs;
};

/// Rewrites the sections of older profiles before the parts of the profile read them.
class VCSerializationConverter : public Component {
public:
    using SerializationSystem = PlayerStoredBase::SerializationSystem;

    static void Describe(TypeBuilder<VCSerializationConverter>& type);

    void OnEnable() override;
    void OnDisable() override;

protected:
    /// Comes for each part of the profile. The sections may be edited or replaced; either may be none.
    virtual void CallVersionChanged(PlayerStoredBase& component, Shared<JsonObject>& global, Shared<JsonObject>& scene,
                                    SerializationSystem systemInSave) = 0;

private:
    void ValidateSaveFile(PlayerStoredBase& component, Shared<JsonObject>& global, Shared<JsonObject>& scene,
                          SerializationSystem systemInSave);

    GameVersion targetVersion;
};

}  // namespace Tolvar::SDK
