/*
 * Turns changes in the current player's items into rewards. The two counters derive from
 * CCItemCounter: a change reaches Check, IncrementCounter decides whether it counts, and TryOpen
 * pays the rewards once SpendEnough agrees. CCPayItemForLootbox instead trades held items for
 * boxes, on item changes and after loading. Paying and trading change the inventory themselves, so
 * isPaying and isConverting keep those changes from starting the same work again.
 */
#include "collections/albums/CollectionComponents.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "core/data/JSONHelper.h"
#include "core/extensions/FlagScope.h"
#include "entities/base/EntityBase.h"
#include "entities/repair/ComponentRepairable.h"
#include "itemgui/lootboxes/LootboxController.h"
#include "items/inventory/PlayerItems.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

// CCItemCounter -------------------------------------------------------------------------------------------------------

void CCItemCounter::Describe(TypeBuilder<CCItemCounter>& type) {
    type.Base<CustomComponent>()
        .Field("rewards", &CCItemCounter::rewards)
        .Field("addMethod", &CCItemCounter::addMethod);
}

void CCItemCounter::Init(EntityBase& entity) {
    CustomComponent::Init(entity);
    // Without this, a repeated Init would listen twice and count each change double.
    subscriptions.Clear();
    if (!entity.Player()->IsCurrent()) return;
    subscriptions.Add<&CCItemCounter::Check>(PlayerItems::Current()->ItemsUpdatedEvent, this);
    subscriptions.Add(Player::OnAfterLoaded, this,
                      [this] { ccrepairable = Owner()->GetData<ComponentRepairableData>(); });
}

void CCItemCounter::DeInit() {
    subscriptions.Clear();
    CustomComponent::DeInit();
}

void CCItemCounter::Check(int id, double change) {
    const Ref<ItemData>& item = Item::Get(id);
    // IncrementCounter comes last in the chain, so changes that arrive before the repair data is
    // fetched or the owner is repaired aren't counted, nor made up for later.
    if (ccrepairable && ccrepairable->IsRepaired() && item && IncrementCounter(*item, change)) TryOpen();
}

bool CCItemCounter::TryOpen() {
    if (isPaying || !SpendEnough()) return false;
    const FlagScope paying(isPaying);
    // The count is flushed before the rewards are added, so whatever they add to it belongs to the
    // next round.
    Flush();
    PlayerItems::Current()->AddItems(ItemLight::AsItems(rewards), nullptr, ProcessMethod::NoCheck, RewardDisplay());
    return true;
}

// CCGiveItemsForCollecting --------------------------------------------------------------------------------------------

void CCGiveItemsForCollecting::Describe(TypeBuilder<CCGiveItemsForCollecting>& type) {
    type.Name("CCGiveItemsForCollecting")
        .Base<CCItemCounter>()
        .Field("TagMask", &CCGiveItemsForCollecting::TagMask)
        .Field("targetCount", &CCGiveItemsForCollecting::targetCount);
}

bool CCGiveItemsForCollecting::IncrementCounter(const ItemData& item, double change) {
    // The item must share a tag bit with TagMask. With a mask of 6, an item tagged 4 passes (4 & 6
    // = 4) and one tagged 1 doesn't (1 & 6 = 0).
    if (change <= 0 || (static_cast<int32_t>(item.TagMask) & TagMask) < 1) return false;
    counter += change;
    return true;
}

Shared<JsonObject> CCGiveItemsForCollecting::Serialize() const {
    const auto saved = MakeShared<JsonObject>();
    saved->Set("c", counter);
    // The empty list is a marker: Deserialize reads the counter only if it finds this key.
    saved->Set("cd", MakeShared<JsonArray>());
    return saved;
}

void CCGiveItemsForCollecting::Deserialize(const Shared<JsonObject>& saved) {
    if (JSONHelper::FindList(saved, "cd")) counter = JSONHelper::Get(saved, "c", 0.0);
}

// CCGiveItemsForSpending ----------------------------------------------------------------------------------------------

void CCGiveItemsForSpending::Describe(TypeBuilder<CCGiveItemsForSpending>& type) {
    type.Name("CCGiveItemsForSpending").Base<CCItemCounter>().Field("requests", &CCGiveItemsForSpending::requests);
}

// Creates a counter at 0 for each requested item, since IncrementCounter ignores items without
// one. Counters that already exist, such as loaded ones, keep their value.
void CCGiveItemsForSpending::Init(EntityBase& entity) {
    CCItemCounter::Init(entity);
    for (const ItemLight& request : requests) FindOrAddCounter(request.ID());
}

CCGiveItemsForSpending::Counter& CCGiveItemsForSpending::FindOrAddCounter(int id) {
    const auto found = std::ranges::find(counters, id, &Counter::id);
    return found != counters.end() ? *found : counters.emplace_back(Counter{.id = id});
}

bool CCGiveItemsForSpending::IncrementCounter(const ItemData& item, double change) {
    const auto counter = std::ranges::find(counters, item.ID(), &Counter::id);
    if (change > 0 || counter == counters.end()) return false;
    // Spending arrives as a negative change, so subtracting it adds up: 2 spent and a change of -3
    // make 5.
    counter->spent -= change;
    return true;
}

bool CCGiveItemsForSpending::SpendEnough() const {
    return std::ranges::all_of(requests, [this](const ItemLight& request) {
        const auto isEnough = [&](const Counter& counter) { return counter.spent >= request.count; };
        return std::ranges::count_if(counters, isEnough) >= std::ssize(requests);
    });
}

// Spending beyond a request isn't carried over: 12 spent of 10 starts again at 0, not at 2. The
// counters are created anew at once so that IncrementCounter finds them.
void CCGiveItemsForSpending::Flush() {
    counters.clear();
    for (const ItemLight& request : requests) FindOrAddCounter(request.ID());
}

Shared<JsonObject> CCGiveItemsForSpending::Counter::Serialize() const {
    const auto saved = MakeShared<JsonObject>();
    saved->Set("k", id);
    saved->Set("v", spent);
    return saved;
}

void CCGiveItemsForSpending::Counter::Deserialize(const Shared<JsonObject>& saved) {
    id = JSONHelper::Get(saved, "k", 0);
    spent = JSONHelper::Get(saved, "v", 0.0);
}

Shared<JsonObject> CCGiveItemsForSpending::Serialize() const {
    const auto saved = MakeShared<JsonObject>();
    saved->Set("cd", JSONHelper::Serialize(counters));
    return saved;
}

// A loaded counter replaces the one with its id or is added, so the loaded values hold whether
// this runs before or after Init.
void CCGiveItemsForSpending::Deserialize(const Shared<JsonObject>& saved) {
    for (const Counter& loaded : JSONHelper::Deserialize<Counter>(saved, "cd")) FindOrAddCounter(loaded.id) = loaded;
}

// CCPayItemForLootbox -------------------------------------------------------------------------------------------------

void CCPayItemForLootbox::LootboxRequest::Describe(TypeBuilder<LootboxRequest>& type) {
    type.Field("items", &LootboxRequest::Items)
        .Field("lootbox", &LootboxRequest::Lootbox)
        .Field("forcedOpen", &LootboxRequest::ForcedOpen);
}

void CCPayItemForLootbox::Describe(TypeBuilder<CCPayItemForLootbox>& type) {
    type.Name("CCPayItemForLootbox")
        .Base<CustomComponent>()
        .Field("settings", &CCPayItemForLootbox::settings)
        .Field("removeMethod", &CCPayItemForLootbox::removeMethod);
}

void CCPayItemForLootbox::Init(EntityBase& entity) {
    CustomComponent::Init(entity);
    subscriptions.Clear();
    if (!entity.Player()->IsCurrent()) return;
    subscriptions.Add(PlayerItems::OnGlobalItemsUpdate, this, [this](const ItemChange& change) { Check(change.id); });
    // Items may also arrive while the owner isn't loaded, such as those that are earned in another scene.
    subscriptions.Add(Player::OnLoadFinished, this, [this] {
        for (const LootboxRequest& request : settings) Convert(request);
    });
}

void CCPayItemForLootbox::DeInit() {
    subscriptions.Clear();
    CustomComponent::DeInit();
}

// If several requests list the item, the first one is tried.
void CCPayItemForLootbox::Check(int id) {
    const auto request = std::ranges::find_if(settings, [id](const LootboxRequest& candidate) {
        return std::ranges::count(candidate.Items, id, &ItemLight::ID) > 0;
    });
    if (request != settings.end()) Convert(*request);
}

void CCPayItemForLootbox::Convert(const LootboxRequest& request) {
    // The box is looked up before the payment, so an unknown one costs no items.
    if (isConverting || LootboxData::GetLootboxRecord(request.Lootbox) == nullptr) return;

    ItemList price;
    // Entries of one item are joined, so the stock is divided by their sum: 2 and 3 of an item
    // with 10 in stock allow 10 / 5 = 2 sets, whereas taken apart they would suggest 3.
    AddItemsToListWithoutDuplicates(ItemLight::AsItems(request.Items), price);
    // A count of 0 would lead to a division by zero below, and an empty price would leave the
    // number of sets infinite.
    std::erase_if(price, [](const Shared<Item>& item) { return item->Count() <= 0; });
    if (price.empty()) return;

    // Only the sets that are held now are converted, because a box may contain the items of another set.
    PlayerItems& items = *PlayerItems::Current();
    double sets = std::numeric_limits<double>::infinity();
    // The scarcest item sets the limit: a price of 2 and 3 with 7 of each in stock gives min(3, 2)
    // = 2 sets.
    for (const Shared<Item>& item : price)
        sets = std::min(sets, std::floor(items.ItemCount(item->ID()) / item->Count()));
    const FlagScope converting(isConverting);
    // The number of sets is only an upper limit. A failed removal ends the loop, so a box is
    // opened only after its price was taken.
    for (; sets >= 1 && items.RemoveItems(price, nullptr, removeMethod); --sets) {
        LootboxBuilder(request.Lootbox).SetOpenInQueue(!request.ForcedOpen).TryOpen();
    }
}

}  // namespace Tolvar::SDK
