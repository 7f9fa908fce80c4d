#pragma once

#include "items/inventory/Storage.h"
#include "player/profile/PlayerStored.h"

namespace Tolvar::SDK {

/// All that the player owns. The one way to add, take, count and check items; quests, counters and sounds listen here.
///
/// A change is told with its sign, and with the object in the scene that it came from, if there is one.
class PlayerItems final : public PlayerStored<PlayerItems> {
public:
    static constexpr const char* NameShort = "it";
    static constexpr const char* NameFull = "Items";
    static void Describe(TypeBuilder<PlayerItems>& type);

    using Storage = SDK::Storage;

    // Events, in the order of one change. All but the last are silent while the current player is being loaded. ------

    static StaticEvent<int, double, Ref<SceneObject>> OnGlobalItemsUpdate;
    static StaticEvent<Player&, int, double> ItemsUpdatedEventGlobal;
    Event<int, double> ItemsUpdatedEvent;
    /// May rewrite what is shown.
    Event<int&, double&, Ref<SceneObject>&, DisplayType&> ItemUpdatedEventOverride;
    /// To be shown now; the flag tells whether the player gets the item for the first time. Held back while an effect
    /// stack is open.
    static StaticEvent<Player&, int, double, Ref<SceneObject>, DisplayType, bool> ItemUpdatedEventEndGlobal;
    Event<int, double, Ref<SceneObject>, DisplayType, bool> ItemUpdatedEventEnd;
    static StaticEvent<int, double> OnAddOrRemoveItems;
    static StaticEvent<> OnDeserialized;

    /// Wants items, and says how many of each.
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
    /// A copy; none when the player has none of it.
    Shared<Item> GetItem(int id) const;
    Shared<Item> GetItem(std::string_view name) const;
    /// A copy, also of 0.
    Shared<Item> GetItemForced(int id);
    Shared<Item> Coins() { return GetItemForced(Item::CoinID()); }
    Shared<Item> Gems() { return GetItemForced(Item::GemID()); }
    Shared<Item> Experience() { return GetItemForced(Item::ExperienceID()); }
    Shared<Item> Goods() { return GetItemForced(Item::CandyID()); }
    /// The live entry, or none.
    Shared<Item> GetItemInStorage(int id) const { return GetStorage(id).GetItem(id); }
    ItemList GetItems(const std::function<bool(const Item&)>& match) const;
    double GetItemRequested(int id) const;

    // Checking -------------------------------------------------------------------------------------------------------

    bool CanRemoveItem(int id, double count) const { return count <= ItemCount(id); }
    bool CanRemoveItem(const Item& item) const { return CanRemoveItem(item.ID(), item.Count()); }
    /// Each entry by itself: two of the same kind are not summed.
    bool CanRemoveItems(const ItemList& list) const;
    /// What is missing, entry by entry; empty when nothing is.
    ItemList NotEnought(const ItemList& list) const;
    double NotEnought(int id, double count) const { return std::max(count - ItemCount(id), 0.0); }
    double NotEnought(const Item& item) const { return NotEnought(item.ID(), item.Count()); }
    bool CanAddItem(int id, double count, ProcessMethod method = ProcessMethod::Reject);
    bool CanAddItems(const ItemList& list, ProcessMethod method = ProcessMethod::Reject);
    /// The storage that has no room for it; null when all is well.
    Storage* GetStorageTight(int id, double count, ProcessMethod method);
    Storage* GetStorageTight(const ItemList& list, ProcessMethod method);

    // Changing -------------------------------------------------------------------------------------------------------

    bool AddItem(int id, double count, SceneObject* object = nullptr, ProcessMethod method = ProcessMethod::Reject,
                 DisplayType display = DisplayType::Normal);
    bool AddItem(const Item& item, SceneObject* object = nullptr, ProcessMethod method = ProcessMethod::Reject,
                 DisplayType display = DisplayType::Normal) {
        return AddItem(item.ID(), item.Count(), object, method, display);
    }
    /// All of them or none.
    bool AddItems(const ItemList& list, SceneObject* object = nullptr, ProcessMethod method = ProcessMethod::Reject,
                  DisplayType display = DisplayType::Normal);
    bool RemoveItem(int id, double count, SceneObject* object = nullptr, DisplayType display = DisplayType::Normal);
    bool RemoveItem(const Item& item, SceneObject* object = nullptr, DisplayType display = DisplayType::Normal) {
        return RemoveItem(item.ID(), item.Count(), object, display);
    }
    bool RemoveItems(const ItemList& list, SceneObject* object = nullptr, DisplayType display = DisplayType::Normal);
    /// Puts everything where it belongs today.
    void RedistributeItems();
    void InitCacheForced();

    // Storages -------------------------------------------------------------------------------------------------------

    const std::vector<Shared<Storage>>& Storages() const { return storages; }
    /// The first one for an item or a name that belongs nowhere.
    Storage& GetStorage(int itemId) const;
    Storage& GetStorage(std::string_view tag) const;
    void StorageRequestUpgrade(int itemId) { GetStorage(itemId).RequestUpgrade(); }
    void StorageRequestUpgrade(const ItemList& items);

    // Effect stacks: what changes while one is open is shown later, and together -------------------------------------

    struct OnItemUpdateStack {
        int ID;
        double Count;
        Ref<SceneObject> Object;
        DisplayType Type;
        bool IsFirstItem;
    };
    class EffectStack : public Counted, public std::vector<OnItemUpdateStack> {};

    /// One that nobody closes is shown by itself after 3 seconds.
    static void EffectDelayBegin();
    /// Closes the innermost one; an empty one when none is open.
    static Shared<EffectStack> EffectDelayEnd();
    /// Shows the changes, now or after so many seconds.
    static void EffectDelayExecute(const Shared<EffectStack>& stack, double delay = 0);
    static void EffectDelayExecute(const ItemList& items, SceneObject* object, DisplayType display, double delay = 0);
    /// Shows one change that was not made here.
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
    std::vector<bool> shownItems;  // by id, as below
    std::vector<Storage*> storageBindings;
    std::vector<double> requestCount;
    std::vector<Ref<IItemRequester>> requesters;
};

}  // namespace Tolvar::SDK
