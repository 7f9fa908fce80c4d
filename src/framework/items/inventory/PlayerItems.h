#pragma once

#include "items/inventory/ItemChange.h"
#include "items/inventory/Storage.h"
#include "player/profile/PlayerStored.h"

namespace Tolvar::SDK {

/// The player's inventory. All adding, removing and counting of items goes through it, and quests, counters and sounds
/// subscribe to its events.
///
/// Change events pass a signed amount and the scene object that caused the change, if any.
class PlayerItems final : public PlayerStored<PlayerItems> {
public:
    static constexpr const char* NameShort = "it";
    static constexpr const char* NameFull = "Items";
    static void Describe(TypeBuilder<PlayerItems>& type);

    using Storage = SDK::Storage;

    // Events, in the order raised. Only the last is raised while the current player is loading. New code takes
    // OnGlobalItemsUpdate for changes of the inventory, and ItemUpdatedEventEndGlobal to show them. -------------------

    static StaticEvent<const ItemChange&> OnGlobalItemsUpdate;
    static StaticEvent<const ItemChange&> ItemsUpdatedEventGlobal;
    Event<int, double> ItemsUpdatedEvent;
    /// Listeners may modify how the change is displayed.
    Event<ItemChange&> ItemUpdatedEventOverride;
    /// Raised when a change should be displayed; deferred while an effect stack is open.
    static StaticEvent<const ItemChange&> ItemUpdatedEventEndGlobal;
    Event<const ItemChange&> ItemUpdatedEventEnd;
    static StaticEvent<int, double> OnAddOrRemoveItems;
    static StaticEvent<> OnDeserialized;

    /// Implemented by objects that need items, to report how many of each.
    class IItemRequester {
    public:
        virtual ~IItemRequester() = default;
        virtual double GetItemRequested(int id) const = 0;
        virtual Event<>& OnRequestsChanged() = 0;
    };

    // Reading --------------------------------------------------------------------------------------------------------

    double ItemCount(int id) const;
    double ItemCount(std::string_view name) const;
    double ItemCountInStorage(int id) const;
    /// Returns a copy of the item, or null if the player has none.
    Shared<Item> GetItem(int id) const;
    Shared<Item> GetItem(std::string_view name) const;
    /// Returns a copy of the item, even if its count is 0.
    Shared<Item> GetItemForced(int id);
    Shared<Item> Coins() { return GetItemForced(Item::CoinID()); }
    Shared<Item> Gems() { return GetItemForced(Item::GemID()); }
    Shared<Item> Experience() { return GetItemForced(Item::ExperienceID()); }
    Shared<Item> Goods() { return GetItemForced(Item::CandyID()); }
    /// Returns the stored entry itself rather than a copy, or null.
    Shared<Item> GetItemInStorage(int id) const { return GetStorage(id).GetItem(id); }
    ItemList GetItems(const std::function<bool(const Item&)>& match) const;
    double GetItemRequested(int id) const;

    // Checking -------------------------------------------------------------------------------------------------------

    bool CanRemoveItem(int id, double count) const { return count <= ItemCount(id); }
    bool CanRemoveItem(const Item& item) const { return CanRemoveItem(item.ID(), item.Count()); }
    /// Checks each entry separately; duplicate entries are not summed.
    bool CanRemoveItems(const ItemList& list) const;
    /// Returns the shortage for each entry, or an empty list if nothing is missing.
    ItemList NotEnought(const ItemList& list) const;
    double NotEnought(int id, double count) const { return std::max(count - ItemCount(id), 0.0); }
    double NotEnought(const Item& item) const { return NotEnought(item.ID(), item.Count()); }
    bool CanAddItem(int id, double count, ProcessMethod method = ProcessMethod::Reject);
    bool CanAddItems(const ItemList& list, ProcessMethod method = ProcessMethod::Reject);
    /// Returns the storage that lacks room for the items, or null if they fit.
    Storage* GetStorageTight(int id, double count, ProcessMethod method);
    Storage* GetStorageTight(const ItemList& list, ProcessMethod method);

    // Changing -------------------------------------------------------------------------------------------------------

    bool AddItem(int id, double count, SceneObject* object = nullptr, ProcessMethod method = ProcessMethod::Reject,
                 DisplayType display = DisplayType::Normal);
    bool AddItem(const Item& item, SceneObject* object = nullptr, ProcessMethod method = ProcessMethod::Reject,
                 DisplayType display = DisplayType::Normal) {
        return AddItem(item.ID(), item.Count(), object, method, display);
    }
    /// Adds either all of the items or none.
    bool AddItems(const ItemList& list, SceneObject* object = nullptr, ProcessMethod method = ProcessMethod::Reject,
                  DisplayType display = DisplayType::Normal);
    bool RemoveItem(int id, double count, SceneObject* object = nullptr, DisplayType display = DisplayType::Normal);
    bool RemoveItem(const Item& item, SceneObject* object = nullptr, DisplayType display = DisplayType::Normal) {
        return RemoveItem(item.ID(), item.Count(), object, display);
    }
    bool RemoveItems(const ItemList& list, SceneObject* object = nullptr, DisplayType display = DisplayType::Normal);
    /// Moves every item to the storage that its filters currently assign it to.
    void RedistributeItems();
    void InitCacheForced();

    // Storages -------------------------------------------------------------------------------------------------------

    const std::vector<Shared<Storage>>& Storages() const { return storages; }
    /// Falls back to the first storage if none matches the item or tag.
    Storage& GetStorage(int itemId) const;
    Storage& GetStorage(std::string_view tag) const;
    void StorageRequestUpgrade(int itemId) { GetStorage(itemId).RequestUpgrade(); }
    void StorageRequestUpgrade(const ItemList& items);

    // Effect stacks. Changes made while a stack is open are displayed later, together. -------------------------------

    struct OnItemUpdateStack {
        int ID;
        double Count;
        Ref<SceneObject> Object;
        DisplayType Type;
        bool IsFirstItem;
    };
    class EffectStack : public Counted, public std::vector<OnItemUpdateStack> {};

    /// Opens an effect stack. If it isn't closed within 3 seconds, it is displayed automatically.
    static void EffectDelayBegin();
    /// Closes and returns the innermost stack. Returns an empty stack if none is open.
    static Shared<EffectStack> EffectDelayEnd();
    /// Displays the changes after `delay` seconds.
    static void EffectDelayExecute(const Shared<EffectStack>& stack, double delay = 0);
    static void EffectDelayExecute(const ItemList& items, SceneObject* object, DisplayType display, double delay = 0);
    /// Displays a change without modifying the inventory.
    void EffectPlay(int id, double count, SceneObject* object, DisplayType display, bool isFirst);

    bool IsMultiplayer() const override { return true; }
    bool CanSave() const override { return true; }
    Shared<JsonObject> Serialize() const override;
    void BeforeDeserialize(const Shared<JsonObject>& saved) override;
    void Deserialize(const Shared<JsonObject>& saved) override;
    bool LaunchPadTest() override;

    void OnCreate() override;
    void OnStart() override;
    void OnDestroy() override;

private:
    void OnItemsUpdate(int id, double count, Ref<SceneObject> object, DisplayType display, bool isFirst);
    void HandleExternal(int sign, const Item& item) {
        OnItemsUpdate(item.ID(), sign * item.Count(), nullptr, DisplayType::Hidden, false);
    }
    bool HaveRoomForAll(const ItemList& list) const;
    void ClearStorages();
    ItemList RestoreStorages(const JsonArray& saved);
    void RestoreShownItems(const Shared<JsonArray>& saved);
    void ForgetRequests() { requestCount.assign(requestCount.size(), 0); }
    void SumUpRequests();
    Routine<> ShowLater(Shared<EffectStack> stack, double delay);

    static std::vector<Shared<EffectStack>> tempStack;  // the innermost one last

    std::vector<ItemLight> itemsDefault;
    std::vector<Shared<Storage>> storages;
    std::vector<bool> shownItems;  // indexed by item id, as below
    std::vector<Storage*> storageBindings;
    std::vector<double> requestCount;
    std::vector<Ref<IItemRequester>> requesters;
};

}  // namespace Tolvar::SDK
