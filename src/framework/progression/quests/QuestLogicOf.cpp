/*
 * Picks the settings entry that fits the player's level and keeps it, with its goal and progress,
 * for one quest objective. The choice is the listed object itself, so generating or loading writes
 * into the entry of the list. A template chooses first and hands both entry and list to the
 * running copy, which then generates only if it has no entry. Loading chooses again and lets the
 * record overwrite the entry.
 */
#include "progression/quests/QuestLogicOf.h"

#include "core/data/JSONHelper.h"
#include "engine/log/Log.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

Shared<JsonObject> Objective::Serialize() const {
    auto saved = MakeShared<JsonObject>();
    saved->Set("l", Level);
    return saved;
}

void Objective::Deserialize(const Shared<JsonObject>& saved) { Level = JSONHelper::Get(saved, "l", 0); }

Shared<Objective> QuestLogicByLevel::GenerateQuest(int level) const {
    const std::vector<Shared<Objective>> candidates = Candidates();
    if (candidates.empty()) Log::Error("Quests Branch/Linear does not have any objectives!");
    // The list is sorted by level, so the scan from the end finds the highest entry that applies.
    // With entries for levels 1, 5 and 10, level 7 gives the entry for 5, and level 0 gives null.
    for (size_t i = candidates.size(); i-- > 0;) {
        if (candidates[i] && candidates[i]->Level <= level) return candidates[i];
    }
    return nullptr;
}

void QuestLogicByLevel::GenerateQuest() {
    const Ref<QuestActions> act = OwnerActions();
    obj = GenerateQuest(act && act->LevelFixed > 0 ? act->LevelFixed : Player::Current()->Level());
}

void QuestLogicByLevel::InitObjectives(bool forced) {
    if (obj && !forced) return;
    GenerateQuest();
    if (obj) obj->OnGenerate();
    OnGenerate();
}

// The template takes the copy's list in return. Generating for the next quest then leaves this one's goal and progress
// alone.
void QuestLogicByLevel::CopyObjectiveTo(QuestLogic& copy) {
    // The type check is what makes the casts here and in SwapCandidates valid.
    if (!obj || typeid(copy) != typeid(*this)) return;
    auto& running = static_cast<QuestLogicByLevel&>(copy);
    running.obj = std::exchange(obj, nullptr);
    SwapCandidates(running);
}

void QuestLogicByLevel::OnBegin() {
    AddPause();
    StartOrWaitForLevel();
}

void QuestLogicByLevel::StartOrWaitForLevel() {
    InitObjectives(false);
    if (obj || IsSkipped) return QuestLogic::OnBegin();
    subscriptions.Add<&QuestLogicByLevel::OnLvlUP>(Player::OnLevelUp, this);
}

void QuestLogicByLevel::OnLvlUP() {
    // Unsubscribing comes first, because StartOrWaitForLevel subscribes again if the new level has
    // no entry either.
    subscriptions.Remove<&QuestLogicByLevel::OnLvlUP>(Player::OnLevelUp, this);
    obj = nullptr;
    StartOrWaitForLevel();
}

Shared<JsonObject> QuestLogicByLevel::Serialize() const {
    const Shared<JsonObject> saved = QuestLogic::Serialize();
    const_cast<QuestLogicByLevel*>(this)->InitObjectives(false);  // The choice is made on first use.
    if (const Shared<JsonObject> record = obj ? obj->Serialize() : nullptr) saved->Set("obj", record);
    return saved;
}

void QuestLogicByLevel::Deserialize(const Shared<JsonObject>& saved) {
    GenerateQuest();
    QuestLogic::Deserialize(saved);
    const auto record = JSONHelper::GetRecord(saved, "obj");
    // A record may exist although no entry applies to the level now. A fresh objective then holds
    // the saved state.
    if (record && !obj) obj = CreateObjective();
    if (obj) obj->Deserialize(record);
}

}  // namespace Tolvar::SDK
