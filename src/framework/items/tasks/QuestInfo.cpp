/*
 * Keeps a task's state, saves and restores it, and exchanges its requested items for its rewards.
 * A plain task saves a header and both item lists, while a premade one saves the header alone and
 * gets its lists from Link. Loading sets the state through SetState, so it also raises the static
 * OnStateChange event that all tasks share. After a load, requested items that no longer suit the
 * player may be redrawn from the owner's request list.
 */
#include "items/tasks/QuestInfo.h"

#include <fmt/format.h>

#include <algorithm>

#include "core/data/JSONHelper.h"
#include "engine/scene/SceneObject.h"
#include "items/inventory/PlayerItems.h"
#include "items/payment/Payment.h"
#include "items/tasks/TaskDatabase.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

namespace {

std::string JoinedNames(const ItemList& items) {
    std::string names;
    for (const Shared<Item>& item : items) names += (names.empty() ? "" : ", ") + item->Name();
    return names;
}

// Replaces `list` if the array exists. Returns whether it does.
template<class TItem>
bool ReadItems(const Shared<JsonObject>& saved, const char* key, std::vector<Shared<TItem>>& list) {
    const auto array = JSONHelper::FindList(saved, key);
    if (!array) return false;
    // Clearing waits until the array is found, so an absent key keeps the current entries while an
    // empty array empties the list.
    list.clear();
    for (const Value& entry : *array) {
        if (const Shared<JsonObject> record = JSONHelper::GetRecord(entry)) list.push_back(MakeShared<TItem>(record));
    }
    return true;
}

}  // namespace

std::string QuestReward::ToString() const { return Item::ToString() + ", " + Value(Visibility).To<std::string>(); }

Shared<JsonObject> QuestReward::Serialize() const {
    const Shared<JsonObject> saved = Item::Serialize();
    saved->Set("v", Value(Visibility).To<std::string>());
    return saved;
}

void QuestReward::Deserialize(const Shared<JsonObject>& saved) {
    Item::Deserialize(saved);
    Visibility = JSONHelper::Get(saved, "v", QuestRewardVisibility::None);
}

// QuestInfo -----------------------------------------------------------------------------------------------------------

StaticEvent<QuestInfo&> QuestInfo::OnStateChange;

void QuestInfo::SetState(QuestState newState) {
    state = newState;
    OnStateChange.Raise(*this);
}

bool QuestInfo::Ready() const { return IsComplete() || PlayerItems::Current()->CanRemoveItems(TaskItems()); }

bool QuestInfo::IsValid() const {
    const auto exists = [](const Shared<Item>& item) { return static_cast<bool>(item->Data()); };
    // Empty lists pass, because all_of is true for an empty range.
    return std::ranges::all_of(TaskItems(), exists) && std::ranges::all_of(RewardItems(), exists);
}

Ref<TaskData> QuestInfo::Owner() const { return TaskDatabase::GetGenerator(OwnerID); }
void QuestInfo::SetOwner(const Ref<TaskData>& generator) { OwnerID = generator ? generator->ID() : -1; }

// The list is new but shares the task's own entries, so changing an Item through it changes the
// task.
ItemList QuestInfo::TaskItems() const { return {Tasks.begin(), Tasks.end()}; }

ItemList QuestInfo::RewardItems() const {
    ItemList items(Rewards.begin(), Rewards.end());
    // ToString, JoinedNames and IsValid dereference each entry without a check, so the separators
    // must be gone here.
    std::erase_if(items, [](const Shared<Item>& item) { return !item; });
    return items;
}

std::string QuestInfo::ToString() const {
    std::string text = fmt::format("Quest from {}\nTasks: \n", questGiver);
    for (const Shared<QuestTask>& task : Tasks) text += task->ToString() + '\n';
    text += "Reward: \n";
    for (const Shared<Item>& reward : RewardItems()) text += reward->ToString() + '\n';
    return text;
}

std::string QuestInfo::GetLabel() const {
    std::string label = fmt::format("Quest [{}]", ID);
    if (!Tasks.empty()) label += " [ tasks: " + JoinedNames(TaskItems()) + " ]";
    if (!Rewards.empty()) label += " [ reward: " + JoinedNames(RewardItems()) + " ]";
    return label;
}

void QuestInfo::WriteHeader(JsonObject& saved) const {
    // Values left out here come back as the defaults in ReadHeader: -1 for the ids and the time,
    // false for IsDoubled. The two sets of defaults must agree.
    if (OwnerID >= 0) saved.Set("ow", OwnerID);
    if (questGiver >= 0) saved.Set("g", questGiver);
    saved.Set("st", Value(state).To<std::string>());
    if (time.IsRunning()) saved.Set("tm", time.End());
    if (IsDoubled) saved.Set("x2", true);
}

void QuestInfo::ReadHeader(const Shared<JsonObject>& saved) {
    ID = JSONHelper::Get<int16_t>(saved, "id", -1);
    OwnerID = JSONHelper::Get(saved, "ow", -1);
    questGiver = JSONHelper::Get<int8_t>(saved, "g", -1);
    time = Deadline(JSONHelper::Get<int64_t>(saved, "tm", -1));
    IsDoubled = JSONHelper::Get(saved, "x2", false);
    // The state comes last because SetState raises OnStateChange, and listeners then find the
    // other header fields filled in. Deserialize reads the item lists only after this.
    SetState(JSONHelper::Get(saved, "st", QuestState::Active));
}

Shared<JsonObject> QuestInfo::Serialize() const {
    const auto saved = MakeShared<JsonObject>();
    if (ID >= 0) saved->Set("id", ID);
    WriteHeader(*saved);
    saved->Set("task", JSONHelper::Serialize(Tasks));
    saved->Set("rew", JSONHelper::Serialize(Rewards));
    return saved;
}

void QuestInfo::Deserialize(const Shared<JsonObject>& saved) {
    ReadHeader(saved);
    if (ReadItems(saved, "task", Tasks) && Player::IsAtHome()) ReplaceInvalidTasks();
    ReadItems(saved, "rew", Rewards);
}

void QuestInfo::ReplaceInvalidTasks() {
    constexpr int MostDraws = 10;
    const Ref<TaskData> generator = Owner();
    if (!generator) return;
    WeightedItemList& list = generator->RequestList;
    for (Shared<QuestTask>& task : Tasks) {
        const Ref<ItemData>& data = task->Data();
        // Keeps an entry whose item exists and, if the list checks levels, is not above the
        // player. At player level 5, an item of level 5 stays and one of level 7 is redrawn.
        if (data && !(list.CheckItemLevels && data->Level() > TaskData::ReferenceLevel())) continue;
        Ref<ItemData> drawn;
        // Captures `drawn` by reference, so each call tests the latest draw. The entry being
        // replaced is left out of the comparison.
        const auto requestsDrawn = [&](const Shared<QuestTask>& other) {
            return other != task && other->Data() == drawn;
        };
        // The limit ends the search when the list has too few different items. If all ten draws
        // collide with other entries, the last one is used and a duplicate remains.
        for (int draw = 0; draw < MostDraws; ++draw) {
            drawn = list.FindRandom(Expression());
            // With nothing to draw, the whole pass stops, and this entry and the later ones stay
            // as they were.
            if (!drawn) return;
            if (std::ranges::none_of(Tasks, requestsDrawn)) break;
        }
        // The new entry asks for 1, whatever count the old one had.
        task = MakeShared<QuestTask>(drawn, 1);
    }
}

// PremadeQuest --------------------------------------------------------------------------------------------------------

void PremadeQuest::Describe(TypeBuilder<PremadeQuest>& type) {
    // In content, "Tasks" and "Rewards" fill the private designer lists, not the public members of
    // the same names. Those stay empty until Link builds them.
    type.Name("Tolvar.SDK.Quests.PremadeQuest")
        .Field("ID", &PremadeQuest::ID)
        .Field("questGiver", &PremadeQuest::questGiver)
        .Field("Tasks", &PremadeQuest::requested)
        .Field("Rewards", &PremadeQuest::rewards)
        .Field("HiddenRewards", &PremadeQuest::hiddenRewards)
        .Field("MysteryRewards", &PremadeQuest::mysteryRewards)
        .Field("IsSkipable", &PremadeQuest::IsSkipable)
        .Field("IsBuyable", &PremadeQuest::IsBuyable)
        .Field("Level", &PremadeQuest::Level)
        .Field("PreviousQuests", &PremadeQuest::PreviousQuests)
        .Field("RequiredQuests", &PremadeQuest::RequiredQuests);
}

void PremadeQuest::Link(int generatorId) {
    OwnerID = generatorId;
    // Both lists are cleared before being filled, so calling Link again doesn't double the
    // entries.
    Tasks.clear();
    for (const ItemLight& item : requested) Tasks.push_back(MakeShared<QuestTask>(item.data, item.count));
    Rewards.clear();
    const auto addRewards = [&](const std::vector<ItemLight>& items, QuestRewardVisibility visibility) {
        for (const ItemLight& item : items)
            Rewards.push_back(MakeShared<QuestReward>(item.data, item.count, visibility));
    };
    addRewards(rewards, QuestRewardVisibility::Normal);
    addRewards(hiddenRewards, QuestRewardVisibility::Hidden);
    addRewards(mysteryRewards, QuestRewardVisibility::Mystery);
}

Shared<JsonObject> PremadeQuest::Serialize() const {
    const auto saved = MakeShared<JsonObject>();
    saved->Set("id", ID);
    WriteHeader(*saved);
    return saved;
}

void QuestHelper::TryExchangeItems(const QuestInfo& quest, Exchange exchange) {
    const Ref<PlayerItems> inventory = PlayerItems::Get(exchange.player ? exchange.player : Player::Current());
    const ItemList price = ToItems(quest.Tasks), rewards = ToItems(quest.Rewards);
    // A saved task may request an item that no longer exists, which can't be offered for sale.
    if (std::ranges::any_of(price, [](const Shared<Item>& item) { return !item->Data(); })) {
        if (exchange.onReject) exchange.onReject();
        return;
    }
    // Space is checked here only if the player can already pay; the exchange is then rejected
    // before anything is charged. With items missing, this test is skipped and Payment::Pay
    // decides.
    if (inventory->CanRemoveItems(price) && !inventory->CanAddItems(rewards, exchange.method)) {
        inventory->StorageRequestUpgrade(rewards);
        if (exchange.onReject) exchange.onReject();
        return;
    }
    // Rewards are added only when this action runs, and onSuccess follows them. It captures by
    // value, so it doesn't depend on this function's locals still existing.
    const Action<> payRewards(inventory.Get(), [inventory, rewards, exchange] {
        inventory->AddItems(rewards, exchange.target.Get(), ProcessMethod::NoCheck);
        if (exchange.onSuccess) exchange.onSuccess();
    });
    Payment::Pay(price, payRewards, exchange.onReject, {}, exchange.target.Get());
}

}  // namespace Tolvar::SDK
