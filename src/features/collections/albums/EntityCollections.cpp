/*
 * Follows the inventory, counts completions and decides when a bonus is due. Item changes go from
 * the subscription to each ItemCollections. A successful TryComplete comes back through
 * CollectionComplete, which parks the collection in `last` and tries the bonus track; the
 * completion is announced at once only if no bonus is due. With the collections window open, that
 * window pays the bonus and then calls CallOnCollectionCompleted; otherwise both happen here.
 */
#include "collections/albums/EntityCollections.h"

#include <algorithm>

#include "collections/albums/UIPlayerItemsCollections.h"
#include "core/data/JSONHelper.h"
#include "entities/registry/PlayerEntities.h"
#include "itemgui/lootboxes/UILootboxReward.h"
#include "items/inventory/PlayerItems.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

constinit StaticEvent<ItemCollections&> EntityCollections::OnCollectionCompleted,
    EntityCollections::OnCollectionDisabled, EntityCollections::OnCollectionEnabled,
    EntityCollections::OnCollectionCanCompleted;
constinit StaticEvent<const EntityCollections::ItemUpdate&> EntityCollections::OnCollectionUpdated;

void EntityCollections::Describe(TypeBuilder<EntityCollections>& type) {
    type.Name("Tolvar.SDK.Collections.EntityCollections")
        .Base<EntityBase>()
        .Field("rewards", &EntityCollections::rewards)
        .Field("lootboxes", &EntityCollections::lootboxes);
}

Ref<EntityCollections> EntityCollections::Current() {
    return PlayerEntities::Current() ? PlayerEntities::Current()->FindFirst<EntityCollections>() : nullptr;
}

void EntityCollections::Init() {
    EntityBase::Init();
    // Deserialize runs CheckForNewData itself, which clears initLaunch, so this serves an entity
    // that starts without a save.
    if (initLaunch) CheckForNewData();
    if (Player()->IsCurrent()) Subscribe();
}

void EntityCollections::Subscribe() {
    // The copied Shared keeps a record alive while its own CheckItems runs, even if a listener
    // clears the list. The index is compared with the current size on each pass, where an iterator
    // would dangle.
    subscriptions.Add(PlayerItems::OnGlobalItemsUpdate, this, [this](const ItemChange& change) {
        // A listener may start a load, which replaces the list.
        for (size_t i = 0; i < localDataItems.size(); ++i)
            Shared(localDataItems[i])->CheckItems(change.id, change.count);
    });
    subscriptions.Add(ICollectionLootbox::OnListRequested, this, [this](ICollectionLootbox::List& list) {
        list.insert(list.end(), lootboxes.begin(), lootboxes.end());
    });
    // Pieces from a lootbox can stay pending while its reward window is up, and count as seen once
    // it closes.
    subscriptions.Add(WindowBase::OnClosed, this, [this](WindowBase& window) {
        if (dynamic_cast<UILootboxReward*>(&window) != nullptr) FlushPendingItems();
    });
}

// The collections -----------------------------------------------------------------------------------------------------

Ref<ItemCollections> EntityCollections::FindProgress(const Ref<CollectionData>& record) const {
    for (const Shared<ItemCollections>& collection : localDataItems) {
        if (&collection->Data() == record.Get()) return collection.Get();
    }
    return nullptr;
}

void EntityCollections::CheckForNewData() {
    for (const Ref<CollectionData>& record : CollectionDatabase::GetAllCollections()) {
        if (!FindProgress(record)) localDataItems.push_back(MakeShared<ItemCollections>(*record, *this));
    }
    initLaunch = false;
}

bool EntityCollections::CanComplete(std::string_view name) const {
    const Ref<ItemCollections> collection = FindProgress(CollectionDatabase::GetCollectionByName(name));
    return collection && collection->CanComplete();
}

bool EntityCollections::AnyCanComplete() const {
    return std::ranges::any_of(localDataItems, &ItemCollections::CanComplete);
}

void EntityCollections::FlushPendingItems() {
    for (const Shared<ItemCollections>& collection : localDataItems) collection->FlushPendingItems();
}

int EntityCollections::GlobalCompletedCount() const {
    int count = 0;
    for (const Shared<ItemCollections>& collection : localDataItems) count += collection->Completed();
    return count;
}

int EntityCollections::GlobalCompletedCount(int category) const {
    int count = 0;
    for (const Shared<ItemCollections>& collection : localDataItems) {
        // With 4 completions in category 7, 2 in category 9 and 1 in category 0, asking for 7
        // gives 5.
        const int own = collection->Data().CategoryId();
        if (own == category || own == 0) count += collection->Completed();
    }
    return count;
}

void EntityCollections::CollectionComplete(ItemCollections& collection) {
    // Set before the bonus check, because CheckBonusRewards may itself announce the completion
    // through CallOnCollectionCompleted.
    last = &collection;
    if (!CheckBonusRewards(collection.Data().CategoryId())) CallOnCollectionCompleted();
}

void EntityCollections::CallOnCollectionCompleted() {
    // `last` is emptied before the event, so a second call announces nothing, and a listener that
    // completes another collection can set it afresh.
    if (const Ref<ItemCollections> completed = std::exchange(last, nullptr)) OnCollectionCompleted.Raise(*completed);
}

// The bonus track -----------------------------------------------------------------------------------------------------

CollectionBonuses EntityCollections::CurrentRewardsByCategory(int categoryId) const {
    // The list is a copy but its bonuses are shared, so taking one marks it in `rewards` too. A
    // bonus that names no category at all drops out.
    CollectionBonuses track = rewards;
    std::erase_if(track, [&](const Shared<CollectionsRewardData>& bonus) {
        return std::ranges::none_of(bonus->CategoriesHashed(),
                                    [&](int hash) { return hash == categoryId || hash == 0; });
    });
    return track;
}

bool EntityCollections::CheckBonusRewards(int category) {
    const CollectionBonuses track = CurrentRewardsByCategory(category);
    const int length = BonusTrackLength(track);
    if (length == 0) return false;

    const int completed = GlobalCompletedCount(), place = BonusTrackPlace(completed, length);
    const CollectionsRewardData& top = **std::ranges::find(track, length, &CollectionsRewardData::RequireCompleted);
    // With a length of 10, the 10th completion has place 10 and the 11th has place 1. The marks
    // stay until the 11th, or the top bonus would be due again while the place is still 10; then
    // they are cleared and the track repeats.
    if (top.IsTaken() && completed > length) needToFlush = true;
    if (needToFlush && place != length) {
        for (const Shared<CollectionsRewardData>& bonus : rewards) bonus->Flush();
        needToFlush = false;
    }

    // One bonus is handed out per call: if thresholds 2 and 5 are both unpaid at place 6, the
    // first in list order is due and the other waits for the next check.
    const auto due = std::ranges::find_if(track, [&](const Shared<CollectionsRewardData>& bonus) {
        return bonus->RequireCompleted() <= place && !bonus->IsTaken();
    });
    if (due == track.end()) return false;
    if ((*due)->RequireCompleted() == length) needToFlush = true;
    // The window may present the bonus first and pay it later, so it takes over the announcement
    // as well.
    if (const auto window = GUIManager::GetOpened<UIPlayerItemsCollections>()) {
        window->CollectBonusReward(**due);
    } else {
        (*due)->Collect();
        CallOnCollectionCompleted();
    }
    return true;
}

// Saving --------------------------------------------------------------------------------------------------------------

Shared<JsonObject> EntityCollections::Serialize() {
    Shared<JsonObject> saved = EntityBase::Serialize();
    if (!saved) saved = MakeShared<JsonObject>();
    saved->Set("flsh", needToFlush);
    saved->Set("ini", initLaunch);
    saved->Set("coll", JSONHelper::Serialize(localDataItems));
    saved->Set("rew", JSONHelper::Serialize(rewards));
    return saved;
}

void EntityCollections::Deserialize(const Shared<JsonObject>& saved) {
    localDataItems.clear();
    EntityBase::Deserialize(saved);
    needToFlush = JSONHelper::Get(saved, "flsh", false);

    const Shared<JsonArray> collections = JSONHelper::GetList(saved, "coll");
    for (const Value& element : *collections) {
        const Shared<JsonObject> entry = JSONHelper::GetRecord(element);
        const auto record = CollectionDatabase::GetCollectionByName(JSONHelper::Get<std::string>(entry, "name"));
        if (record) localDataItems.emplace_back(MakeShared<ItemCollections>(*record, *this))->Deserialize(entry);
    }
    const Shared<JsonArray> bonuses = JSONHelper::GetList(saved, "rew");
    // Marks are matched by position, so the order of `rewards` must stay as it was when saved.
    // Bonuses past the end of the saved list keep their state.
    for (size_t i = 0; i < std::min(bonuses->size(), rewards.size()); ++i) {
        rewards[i]->Deserialize(JSONHelper::GetRecord((*bonuses)[i]));
    }
    // Runs after the saved records are in place, so it adds empty ones just for collections that
    // the save lacks. Run earlier, it would give the saved ones a second record.
    CheckForNewData();
}

}  // namespace Tolvar::SDK
