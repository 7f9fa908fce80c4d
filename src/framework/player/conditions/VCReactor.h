#pragma once

#include "core/data/GameVersion.h"
#include "engine/log/Log.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

/// Runs a one-time migration when a scene saved before a target version is first loaded in that version or later. Place
/// it in the scene that it migrates, or in the main scene if it concerns all of them.
class VCReactor : public Component {
public:
    static void Describe(TypeBuilder<VCReactor>& type);

    void OnEnable() override { Player::OnVersionChanged.Add<&VCReactor::CallVersionChanged>(this); }
    void OnDisable() override { Player::OnVersionChanged.Remove<&VCReactor::CallVersionChanged>(this); }

    /// Returns whether `target` is newer than the save's version and not newer than the running version.
    static bool IsCrossed(GameVersion target, GameVersion ofSave) {
        return ofSave < target && GameVersion::Current() >= target;
    }

protected:
    virtual void OnVersionChanged(Player&) {}

    GameVersion targetVersion;

private:
    void CallVersionChanged(Player& player, GameVersion ofSave) {
        if (IsCrossed(targetVersion, ofSave)) OnVersionChanged(player);
    }
};

/// Describes the migration for one version. Subclasses add their own data.
struct VCPackBase {
    bool AnyVersion = false;
    GameVersion UpdateTo;

    static void Describe(TypeBuilder<VCPackBase>& type);
};

/// Runs migrations for several versions, one pack per version. Subclasses register with `.Base<VCReactorOf<TPack>>()`.
template<class TPack>
class VCReactorOf : public Component {
public:
    static void Describe(TypeBuilder<VCReactorOf>& type) {
        type.template Base<Component>().Field("Packs", &VCReactorOf::packs);
    }

    void OnEnable() override { Player::OnVersionChanged.Add<&VCReactorOf::CallVersionChanged>(this); }
    void OnDisable() override { Player::OnVersionChanged.Remove<&VCReactorOf::CallVersionChanged>(this); }

protected:
    /// Called before the packs are applied, even if none applies.
    virtual void OnVersionChanged() {}
    virtual void ApplyPack(Player&, const TPack&) {}

private:
    void CallVersionChanged(Player& player, GameVersion ofSave) {
        OnVersionChanged();
        for (const TPack& pack : packs) {
            if (!pack.AnyVersion && !VCReactor::IsCrossed(pack.UpdateTo, ofSave)) continue;
            Guard(this, [&] { ApplyPack(player, pack); });
        }
    }

    std::vector<TPack> packs;
};

/// Converts the sections of older profiles before the profile components read them.
class VCSerializationConverter : public Component {
public:
    using SerializationSystem = PlayerStoredBase::SerializationSystem;

    static void Describe(TypeBuilder<VCSerializationConverter>& type);

    void OnEnable() override;
    void OnDisable() override;

protected:
    /// Called for each profile component. It may edit or replace the sections; either may be null.
    virtual void CallVersionChanged(PlayerStoredBase& component, Shared<JsonObject>& global, Shared<JsonObject>& scene,
                                    SerializationSystem systemInSave) = 0;

private:
    void ValidateSaveFile(const Player::SavedSections& saved);

    GameVersion targetVersion;
};

}  // namespace Tolvar::SDK
