// The save sections of QuestManager, and the records of its groups.

#include <algorithm>

#include "core/data/JSONHelper.h"
#include "engine/log/Log.h"
#include "player/profile/Player.h"
#include "progression/quests/QuestManager.h"

namespace Tolvar::SDK {

namespace {

template<class Quests>
Shared<JsonArray> QuestIds(const Quests& quests) {
    auto ids = MakeShared<JsonArray>();
    for (const Ref<QuestData>& quest : quests) {
        if (quest) ids->push_back(quest->ID());
    }
    return ids;
}

}  // namespace

// Groups --------------------------------------------------------------------------------------------------------------

Shared<JsonObject> QuestList::Serialize() {
    // Away from home, a loaded player gets back the record built by the last Serialize, without
    // changes made since. Deserialize clears that record and a multiplayer group never stores one,
    // so in both cases it is built afresh.
    if (!multiplayerQuests && lastJson && !Player::IsAtHome() && Player::Current()->IsLoaded()) return lastJson;

    auto saved = MakeShared<JsonObject>();
    saved->Set("c", QuestIds(completeLocal));
    if (customOrder) {
        const Shared<JsonArray> ids = QuestIds(*customOrder);
        if (ids->size() < customOrder->size()) Log::Error("Null quests in custom quest order!");
        saved->Set("o", ids);
    }
    // The order of writing matters if an id occurs twice, because Deserialize keeps the first
    // record it meets: running quests come first, then queued ones, then leftover savegames.
    auto started = MakeShared<JsonArray>();
    for (const Ref<QuestActionsOrder>& order : active) {
        if (const Shared<JsonObject> record = SerializeRunning(order)) started->push_back(record);
    }
    for (const Ref<QuestData>& quest : queued) {
        // A restored quest that hasn't begun yet keeps its progress.
        const Shared<JsonObject> record = GotSavegame(quest) ? GetSavegame(quest) : MakeShared<JsonObject>();
        record->Set("_i", quest->ID());
        started->push_back(record);
    }
    // So does one that could not begin, because a later version may be able to run it.
    for (const auto& [id, record] : savegames) {
        const Ref<QuestData> quest = QuestDatabase::GetQuest(id);
        // Queued quests were already written above with the same record, so they are left out
        // here. The progress of a completed quest is dropped.
        if (!IsComplete(quest) && std::ranges::count(queued, quest) == 0) started->push_back(record);
    }
    saved->Set("s", started);
    if (!multiplayerQuests) lastJson = saved;
    return saved;
}

// Gives null, after logging the cause, if the order is null, yields no record or has no OwnerQuest
// to take the id from. Serialize leaves such an entry out and still saves the other quests.
Shared<JsonObject> QuestList::SerializeRunning(const Ref<QuestActionsOrder>& order) {
    Shared<JsonObject> record;
    if (order) Guard(order.Get(), [&] { record = order->Serialize(); });
    if (!order) {
        Log::Error("Quest from active list is null. Saves may become corrupt");
    } else if (!record) {
        Log::Error("Trying to serialize inactive quest! What is it doing in active quest's list?");
    } else if (!order->OwnerQuest) {
        Log::Error("Quest's OwnerQuest is not specified for some weird reason.");
    } else {
        record->Set("_i", order->OwnerQuest->ID());
        return record;
    }
    return nullptr;
}

// A null list counts as empty, and an entry that is no whole number is looked up as -1. Unknown
// ids are dropped, while order and duplicates stay: 7, 7, 9 with 9 unknown gives quest 7 twice.
std::vector<Ref<QuestData>> QuestList::ReadQuests(const Shared<JsonArray>& ids) {
    std::vector<Ref<QuestData>> found;
    for (size_t i = 0; ids && i < ids->size(); ++i) {
        if (const Ref<QuestData> quest = QuestDatabase::GetQuest((*ids)[i].Whole().value_or(-1)))
            found.push_back(quest);
    }
    return found;
}

void QuestList::Deserialize(const Shared<JsonObject>& saved) {
    lastJson = nullptr;
    Stop();
    completeLocal = ReadQuests(JSONHelper::FindList(saved, "c"));

    // No list under "o" means no custom order, and Serialize then writes none. An empty list gives
    // an order without quests, which is written back as an empty list.
    customOrder.reset();
    if (const auto ids = JSONHelper::FindList(saved, "o")) {
        customOrder.emplace();
        for (const Value& entry : *ids) {
            const int64_t id = entry.Whole().value_or(0);
            if (const Ref<QuestData> quest = QuestDatabase::GetQuest(id)) {
                customOrder->push_back(quest);
            } else {
                Log::Error("Failed to load custom quest order! Quest with id {} not found!", id);
            }
        }
    }

    queued.clear();
    savegames.clear();
    const auto started = JSONHelper::GetList(saved, "s");
    for (const Value& entry : *started) {
        const Shared<JsonObject> record = JSONHelper::GetRecord(entry);
        const Ref<QuestData> quest = QuestDatabase::GetQuest(record ? record->Get("_i").Whole().value_or(-1) : -1);
        // emplace fails for an id that is already there, so a repeated record neither replaces the
        // first one nor queues the quest twice. Nothing is started here: the quests wait in
        // queued, with their progress in savegames.
        if (quest && savegames.emplace(quest->ID(), record).second) queued.push_back(quest);
    }
}

Shared<JsonObject> QuestList::GetSavegame(const Ref<QuestData>& quest) const {
    const auto found = quest ? savegames.find(quest->ID()) : savegames.end();
    return found != savegames.end() ? found->second : nullptr;
}

// The manager ---------------------------------------------------------------------------------------------------------

// If two groups share a key, the earlier one is kept.
Shared<JsonObject> QuestManager::SerializeGroups(const Groups& groups) {
    auto section = MakeShared<JsonObject>();
    // Going backwards lets an earlier group overwrite a later one with the same key. Three groups
    // are visited as 2, 1, 0; with none, the test fails before the index is used.
    for (size_t i = groups.size(); i-- > 0;) {
        if (groups[i]) section->Set(groups[i]->Key, groups[i]->Serialize());
    }
    return section;
}

Shared<JsonObject> QuestManager::Serialize() const {
    const Shared<JsonObject> section = SerializeGroups(QuestGroups);
    std::vector<Ref<QuestData>> complete(completeQuests.begin(), completeQuests.end());
    // Sorting by id makes the list independent of the order in completeQuests. The projection
    // dereferences each quest, so that set must hold no null.
    std::ranges::sort(complete, {}, [](const Ref<QuestData>& quest) { return quest->ID(); });
    section->Set("_cmp", QuestIds(complete));
    return section;
}

Shared<JsonObject> QuestManager::SerializeScene() {
    const Groups groups = SceneQuestGroups();
    return groups.empty() ? nullptr : SerializeGroups(groups);
}

void QuestManager::BeforeDeserialize(const Shared<JsonObject>&) {
    if (IsOfCurrentPlayer()) CacheAllQuests();
}

// Returns false, with nothing changed, unless this manager belongs to the current player.
// Completed quests are added to completeQuests and don't replace what it holds, so scene groups
// and QuestGroups can be loaded one after the other.
bool QuestManager::DeserializeGroups(const Groups& groups, const Shared<JsonObject>& section) {
    if (!IsOfCurrentPlayer()) return false;
    for (const Shared<QuestList>& group : groups) {
        if (!group) continue;
        group->Owner = this;
        group->Deserialize(JSONHelper::GetRecord(section, group->Key));
        completeQuests.insert(group->completeLocal.begin(), group->completeLocal.end());
    }
    return true;
}

void QuestManager::DeserializeScene(const Shared<JsonObject>& saved) { DeserializeGroups(SceneQuestGroups(), saved); }

void QuestManager::Deserialize(const Shared<JsonObject>& saved) {
    if (!DeserializeGroups(QuestGroups, saved)) return;
    isLoaded = true;
    const auto ids = JSONHelper::FindList(saved, "_cmp");
    if (!ids) return AddCompleteOfAllScenes();
    for (const Ref<QuestData>& quest : QuestList::ReadQuests(ids)) completeQuests.insert(quest);
}

// Older profiles list their completed quests only in the groups.
void QuestManager::AddCompleteOfAllScenes() {
    const ProfileDictionary* const profile = Player::GetCurrentlyLoadingProfile();
    if (profile == nullptr) return;
    for (const Player::Section& section : Player::GetComponentData(*this, *profile, false, true)) {
        if (!section.data) continue;
        for (const auto& [key, group] : *section.data) {
            const auto ids = JSONHelper::Get<Shared<JsonArray>>(Shared<JsonObject>(group.Map()), "c");
            for (const Ref<QuestData>& quest : QuestList::ReadQuests(ids)) completeQuests.insert(quest);
        }
    }
}

void QuestManager::DeserializeCompatibility(const Shared<JsonObject>& data, const Shared<JsonObject>& sceneData,
                                            bool isMainScene, SerializationSystem previous) {
    // The main scene of a LegacySingleScene profile reads its groups from data, and any other case
    // reads sceneData. Deserialize(data) follows either way, and both calls add to the same
    // completeQuests.
    DeserializeScene(isMainScene && previous == SerializationSystem::LegacySingleScene ? data : sceneData);
    Deserialize(data);
}

}  // namespace Tolvar::SDK
