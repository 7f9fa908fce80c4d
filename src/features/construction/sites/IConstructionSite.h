#pragma once

#include "core/runtime/Deadline.h"
#include "engine/events/Event.h"
#include "engine/scene/SceneObject.h"
#include "items/stacks/ItemLight.h"

namespace Tolvar::SDK {

class ComponentUpgradesData;

/// A place to which the player delivers items, one kind at a time. The delivery that covers the price starts a timed
/// build. This base holds the deliveries and the timer, which are the same for all kinds of site.
class IConstructionSite {
public:
    virtual ~IConstructionSite() = default;

    Event<> OnConstructionStarted;

    virtual Ref<Sprite> Icon() const = 0;
    /// Returns null while the site isn't shown.
    virtual Ref<SceneObject> ViewGameObject() const = 0;
    /// Returns a localisation key.
    virtual std::string Title() const = 0;
    /// Returns the localised text about the next or running build.
    virtual std::string Description() const = 0;
    virtual int NeededPlayerLevel() const { return neededPlayerLevel; }
    virtual int UpgradeLevel() const = 0;
    virtual bool CanBuildMore() const { return !repaired; }
    /// Returns null if the building has no upgrades.
    virtual Ref<ComponentUpgradesData> UpgradesData() const { return nullptr; }

    /// Returns the end of the running build, which isn't set while none is running.
    const Deadline& EndTime() const { return endTime; }
    int BuildDuration() const { return buildDuration; }
    const ItemList& Price() const { return price; }
    const ItemList& BuildRewards() const { return buildRewards; }
    /// Has at most one entry for each kind of item.
    const ItemList& DepositedItems() const { return depositedItems; }
    double Deposited(int itemId) const;
    /// Returns how much of the item the site still needs.
    double Outstanding(int itemId) const;
    /// Whether the first build has been completed.
    bool Repaired() const { return repaired; }
    /// Whether a build is running or waits to be completed.
    bool UnderConstruction() const { return underConstruction; }
    bool IsReadyForComplete() const;
    bool TakesDeliveries() const { return !underConstruction && CanBuildMore(); }

    enum class Cost { Paid, Free };

    /// Delivers the whole outstanding amount of an item, and starts the build if that covers the price. A paid delivery
    /// is taken from the inventory, and does nothing unless the player has all of it.
    void DepositItem(int itemId, Cost cost = Cost::Paid);
    /// Starts the build if the deposits cover the price. A site without a price never starts.
    void StartConstruction();
    /// Skips the remaining time, for gems or free of charge. The build still has to be completed.
    void SpeedUp(Cost cost = Cost::Paid);
    /// Shows the remaining time of the running build, and offers to skip it.
    void ShowProgress();

protected:
    /// Called when a build starts and whenever its end is moved.
    virtual void OnEndTimeChanged() {}
    virtual std::string SpeedUpTag() const = 0;
    /// Fills `price` and `buildRewards` from the designer's lists.
    void UseDesignedItems();

    /// Reads a list of items from a save, merging repeated kinds and dropping unknown ones.
    static ItemList KnownItems(const ItemList& saved);

    // Set by designers.
    std::vector<ItemLight> designedPrice, designedRewards;
    int buildDuration = 0;  // seconds
    int neededPlayerLevel = 0;
    std::string description;

    ItemList price, buildRewards, depositedItems;
    Deadline endTime;
    bool underConstruction = false, repaired = false;

private:
    /// Takes the price out of the deposits and keeps any surplus. Changes nothing unless they cover all of it.
    bool SpendDepositedItems();
    void ResetEndTime();
};

/// The register of the sites that take deliveries.
class ConstructionSites {
public:
    static void Reset() { sites.clear(); }

    static void Add(IConstructionSite& site);
    static void Remove(IConstructionSite& site);
    /// Returns the sites on open land that the player may use now, by ascending player level.
    static std::vector<Ref<IConstructionSite>> GetSortedList();

private:
    static inline std::vector<Ref<IConstructionSite>> sites;
};

}  // namespace Tolvar::SDK
