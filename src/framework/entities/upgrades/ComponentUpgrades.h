#pragma once

#include "entities/components/ComponentController.h"
#include "entities/upgrades/UpgradeData.h"
#include "items/inventory/DisplayType.h"
#include "items/stacks/ItemDynamic.h"
#include "items/stacks/ItemLight.h"

namespace Tolvar::SDK {

class ComponentUpgradesData;

class ComponentUpgradesSettings final : public ComponentSettings {
public:
    static void Describe(TypeBuilder<ComponentUpgradesSettings>& type);

    /// The number of packs of every entity in the folder. A record's list is cut or padded to this length.
    int UpgradeCount = 0;
};

/// The component kind for buildings that can be upgraded level by level.
class ComponentUpgrades final : public ComponentControllerOf<ComponentUpgradesSettings, ComponentUpgradesData> {
public:
    static void Describe(TypeBuilder<ComponentUpgrades>& type);

    std::string_view NameShort() const override { return "UPG"; }
    std::string_view NameFull() const override { return "Upgrades"; }

    /// Returns the price of the upgrade with the index `level` in hard currency.
    Shared<Item> GetBuyUpgradePrice(int level) const;

private:
    Expression buyUpgradePrice = "(l+2)*(l+1)";  // "L" is the player's level, and "l" the upgrade's index.
    int buyUpgradeCurrency = 0;                  // an item id
};

/// An entity's upgrades ("packs") in the order of their levels. A pack is either taken at once, or built through the
/// entity's construction site.
class ComponentUpgradesData final : public ComponentDataOf<ComponentUpgrades, ComponentUpgradesSettings> {
public:
    static void Describe(TypeBuilder<ComponentUpgradesData>& type);

    struct UpgradePack {
        static void Describe(TypeBuilder<UpgradePack>& type);

        bool GotReward() const { return !Rewards.empty(); }

        Shared<UpgradeData> Upgrade;  // A pack without an effect is never offered.
        bool ForAd = false;           // The player watches a video instead of paying.
        std::string AdTag = "ad_upgrade";
        /// The price. In its formulas, "L" is the player's level and "I" is the entity's index among those of its
        /// record.
        std::vector<ItemDynamic> ItemDynamics;
        std::vector<ItemLight> Items;  // A fixed price, which fills `ItemDynamics` if that is empty.
        std::vector<ItemLight> Rewards;
        DisplayType displayType = DisplayType::Normal;
        // Only construction sites use these two.
        int BuildDuration = 0, NeededPlayerLevel = 0;
    };

    enum class CanTakeUpgradeResult { Error = -1, Success = 0, NeedItems = 2, NoAd = 3 };
    enum class Cost { Paid, Free };

    /// Raised by `TakeUpgrade` with the pack's index and by `ForceSetLevel` with the level, but not by a construction
    /// site.
    static StaticEvent<ComponentUpgradesData&, int> OnUpgradeRecieved;
    /// Supplies further arguments for the price formulas.
    static StaticEvent<Expression::Arg()> OnGetCustomParameter;

    /// Returns the entity's data, or null if none of its packs has an effect.
    static Ref<ComponentUpgradesData> Of(const EntityBase& entity);

    const std::vector<UpgradePack>& Upgrades() const { return upgrades; }
    int UpgradeCount() const { return static_cast<int>(upgrades.size()); }
    /// Returns null if `index` is out of range.
    const UpgradePack* GetUpgrade(int index) const;
    /// Returns the index of the first pack whose effect has never been active, or -1.
    int NextUpgradeIndex() const;
    const UpgradePack* NextUpgrade() const { return GetUpgrade(NextUpgradeIndex()); }
    /// Returns the index of the next pack, or the number of packs if none is left.
    int UpgradeLevel() const;
    /// Returns whether the pack's effect is active. An effect that a later one has replaced doesn't count.
    bool IsUpgradeTaken(int index) const;

    ItemList GetRequiredItems(const UpgradePack& pack) const;
    /// Returns null if `index` is out of range.
    Shared<Item> GetUpgradeHardPrice(int index) const;
    CanTakeUpgradeResult CanTakeUpgrade(const UpgradePack* pack) const;
    /// Charges the pack, grants its rewards and activates its effect in addition to the earlier ones. For a paid video
    /// pack it returns `Error`, and takes the pack once the video has been watched.
    CanTakeUpgradeResult TakeUpgrade(const UpgradePack* pack, Cost cost = Cost::Paid);
    /// Activates the pack's effect in place of the earlier effects of the same class.
    void ActivateReplacing(int index);
    /// Activates the packs below `level` like `ActivateReplacing`, and deactivates the others for good.
    void ForceSetLevel(int level);

    void OnInit() override;
    void OnDestroy() override;
    Shared<JsonObject> Serialize() const override;
    void Deserialize(const Shared<JsonObject>& saved) override;

private:
    void ShowVideo(int index);

    std::vector<UpgradePack> upgrades;
};

}  // namespace Tolvar::SDK
