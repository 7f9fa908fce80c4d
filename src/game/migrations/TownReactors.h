#pragma once

#include "items/stacks/ItemLight.h"
#include "player/conditions/VCReactor.h"

// Migrations that repair what older versions have left in a profile. They stand in the town's scene.

namespace Tolvar::SDK {

/// The base of reactors with plain packs that act only on the player's own profile, never on a visited one.
class VCOwnProfileReactor : public VCReactorOf<VCPackBase> {
public:
    static void Describe(TypeBuilder<VCOwnProfileReactor>& type) { type.Base<VCReactorOf>(); }

protected:
    VCOwnProfileReactor() = default;
    virtual void Apply(const VCPackBase& pack) = 0;

private:
    void ApplyPack(Player& player, const VCPackBase& pack) final {
        if (player.IsCurrent()) Apply(pack);
    }
};

/// Completes the entities that are unfinished although they aren't under construction.
class VCCompleteStateFix final : public VCOwnProfileReactor {
public:
    static void Describe(TypeBuilder<VCCompleteStateFix>& type) { type.Base<VCOwnProfileReactor>(); }

private:
    void Apply(const VCPackBase& pack) override;
};

/// Raises the level of overfilled storages until their contents fit, or until they stop growing.
class VCStorageFixBylevelUp final : public VCOwnProfileReactor {
public:
    static void Describe(TypeBuilder<VCStorageFixBylevelUp>& type) { type.Base<VCOwnProfileReactor>(); }

private:
    void Apply(const VCPackBase& pack) override;
};

/// Gives a present for the update, and shows it in a dialog.
class VCRewardForUpdate final : public VCOwnProfileReactor {
public:
    static void Describe(TypeBuilder<VCRewardForUpdate>& type);

    /// Grants the rewards.
    void Run() const;

private:
    void Apply(const VCPackBase& pack) override;
    void ShowDialog(const Action<>& showItems);

    std::string tagTitle = "update_title", tagText = "update_text";
    std::vector<ItemLight> rewards;
};

/// Removes all collectables from open land, including plants.
class VCGarbage final : public VCReactor {
public:
    static void Describe(TypeBuilder<VCGarbage>& type) { type.Base<VCReactor>(); }

private:
    void OnVersionChanged(Player& player) override;
};

/// Exchanges the player's whole stock of each source item for the target item with the same index.
class VCMineUpdate final : public VCReactor {
public:
    static void Describe(TypeBuilder<VCMineUpdate>& type);

private:
    void OnVersionChanged(Player& player) override;

    std::vector<Ref<ItemData>> sourceItems, targetItems;
};

/// Opens the locked areas that the player has evidently used: they hold something bought, or lack something placed.
class VCValidateAreas final : public VCReactor {
public:
    static void Describe(TypeBuilder<VCValidateAreas>& type) { type.Base<VCReactor>(); }

private:
    void OnVersionChanged(Player& player) override;
};

}  // namespace Tolvar::SDK
