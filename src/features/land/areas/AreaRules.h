#pragma once

#include "core/localisation/StringLocale.h"
#include "engine/assets/Template.h"
#include "items/stacks/ItemDynamic.h"
#include "items/stacks/ItemLight.h"
#include "land/areas/AreaInfoController.h"

namespace Tolvar::SDK {

/// Sells areas by a table with one row for each purchase. The last row serves all further purchases.
class AreaInfoByOrder final : public AreaInfoController {
public:
    struct UnlockInfo {
        static void Describe(TypeBuilder<UnlockInfo>& type);

        int Level = 0, Population = 0;
        int UnlockTime = 0;  // in seconds
        std::vector<ItemLight> Price;
        /// An area counts as bought when it opens, so this is the reward of the purchase before this row's.
        std::vector<ItemLight> Rewards;
    };

    static void Describe(TypeBuilder<AreaInfoByOrder>& type);
    /// Returns the controller of this class that was created last, or null.
    static const Ref<AreaInfoByOrder>& Instance() { return instance; }

    /// The terms of the first, second, third... purchase. The last row also serves all further ones.
    const std::vector<std::optional<UnlockInfo>>& OrderedInfo() const { return orderedInfo; }
    /// Returns the row of the next purchase, or null if there is no row or it is empty.
    const UnlockInfo* CurrentInfo() const;
    /// Logs the prices and rewards that name no item. Returns whether there are any.
    bool ReportMissingItems() const;

    std::optional<std::string> GetAreaUnlockable(Area& area) override;
    ItemList GetAreaPrice(Area& area, const ItemList& customPrice) override;
    ItemList GetAreaReward(Area& area, const ItemList& customReward) override;
    int GetAreaUnlockTime(Area& area, int customTime) override;

    void OnCreate() override { instance = this; }

private:
    /// Returns the row for a player who has `taken` areas, including those that are open from the start.
    const UnlockInfo* RowAfter(int taken) const;

    static inline constinit Ref<AreaInfoByOrder> instance;

    // For design tools.
    int areasUnlocked = 0;
    Ref<Template> fencePrefab;

    StringLocale populationNeedTag = "population_need", levelNeededTag = "Level_needed";
    std::vector<std::optional<UnlockInfo>> orderedInfo{std::nullopt};
};

/// Sells areas by formulas. "S" is the area's size in cells, "C" the number of areas that are open or paid for, and "T"
/// the size of all bought areas. Rewards know only "S".
class AreaInfoBySize final : public AreaInfoController {
public:
    static void Describe(TypeBuilder<AreaInfoBySize>& type);
    /// Returns the controller of this class that was created last, or null.
    static const Ref<AreaInfoBySize>& Instance() { return instance; }

    static float TotalSpaceUnlocked();

    std::optional<std::string> GetAreaUnlockable(Area& area) override;
    ItemList GetAreaPrice(Area& area, const ItemList& customPrice) override;
    ItemList GetAreaReward(Area& area, const ItemList& customReward) override;
    int GetAreaUnlockTime(Area& area, int customTime) override;

    void OnCreate() override { instance = this; }

private:
    static std::array<Expression::Arg, 3> Arguments(const Area& area);

    static inline constinit Ref<AreaInfoBySize> instance;

    Ref<Template> fencePrefab;  // for design tools
    std::vector<ItemDynamic> areaPrice, areaReward;
    Expression unlockTime = "(S + T/50) * 180";
};

}  // namespace Tolvar::SDK
