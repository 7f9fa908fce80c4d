/*
 * Runs the tutorial stages that hand out, reset and await characters' quests. The actions do their
 * work inside Begin and then complete, while the conditions subscribe to events there and complete
 * once a handler or a first check succeeds. The giving stage builds its quests from a cloned stock
 * of inventory items, enters each in the task store and hands the same object to a citizen. A
 * condition that finds no characters among its targets completes at once instead of waiting for
 * events that can't come.
 */
#include "characters/people/NPCStages.h"

#include <algorithm>

#include "characters/people/EntityCitizen.h"
#include "engine/chance/Random.h"
#include "engine/log/Log.h"
#include "entities/registry/PlayerEntities.h"
#include "items/inventory/PlayerItems.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

namespace {

// A null quest counts as not premade, so citizens without a quest pass the filter in
// TutorialActionGiveQuest::Begin.
bool IsPremadeQuest(const Shared<QuestInfo>& quest) { return dynamic_cast<PremadeQuest*>(quest.Get()) != nullptr; }

/// Returns the characters among the stage's targets, and logs an error if there are none.
std::vector<Ref<EntityNPC>> RequireCharacters(TutorialStage& stage) {
    std::vector<Ref<EntityNPC>> characters = stage.GetTargets<EntityNPC>();
    // The two messages tell a stage without targets from one whose targets aren't characters. The
    // list is empty in both cases, and callers must handle that.
    if (stage.Targets().empty()) {
        Log::Error("No targets selected. Can't select a quest");
    } else if (characters.empty()) {
        Log::Error("No customers selected! Aborting!");
    }
    return characters;
}

}  // namespace

void TutorialActionGiveQuest::Describe(TypeBuilder<TutorialActionGiveQuest>& type) {
    type.Base<TutorialAction>()
        .Constant("Name", "Misc/GiveQuests")
        .Field("QuestType", &TutorialActionGiveQuest::QuestType)
        .Field("RequiredQuests", &TutorialActionGiveQuest::RequiredQuests)
        .Field("RandomQuestCategory", &TutorialActionGiveQuest::RandomQuestCategory);
}

Tasks::QuestList TutorialActionGiveQuest::MakeQuests(const Tasks& store) const {
    ItemList stock = PlayerItems::Current()->GetItems([this](const Item& item) {
        return item.Count() > 0 && item.Data() && item.Data()->Category() == RandomQuestCategory.Hash();
    });
    // The loop below lowers the counts as it uses up the stock, so it works on clones and leaves
    // the items returned by GetItems unchanged.
    for (Shared<Item>& item : stock) item = item->Clone();

    Tasks::QuestList made;
    // With 3 required and 1 premade quest active, 2 are made. The result is negative if more are
    // active than required, which the signed comparison below turns into no quests at all.
    const auto missing = RequiredQuests - std::ranges::count_if(store.ActiveQuests(), IsPremadeQuest);
    while (std::ssize(made) < missing && !stock.empty()) {
        Item& item = *Random::Shared().Pick(stock);
        made.push_back(MakeShared<QuestInfo>());
        made.back()->Tasks.push_back(MakeShared<QuestTask>(item.ID(), 1.0));
        item.SetCount(item.Count() - 1);
        // Each quest uses up one unit, so a stock of 2 of one item and 1 of another allows at most
        // 3 quests. The reference `item` may dangle after this line.
        std::erase_if(stock, [](const Shared<Item>& each) { return each->Count() <= 0; });
    }
    return made;
}

void TutorialActionGiveQuest::Begin() {
    const Ref<PlayerStoredBase> part = QuestType != nullptr ? Player::Current()->GetComponent(*QuestType) : nullptr;
    auto* const store = dynamic_cast<Tasks*>(part.Get());
    if (store == nullptr) return Complete();

    const Tasks::QuestList made = MakeQuests(*store);
    auto citizens = PlayerEntities::Current()->FindAll<EntityCitizen>(
        [](const EntityCitizen& citizen) { return !IsPremadeQuest(citizen.Quest()); });
    // Citizens who already have a quest come first and get theirs replaced. With 2 quests made and
    // one of three citizens busy, the busy one gets the first quest and the first idle one the
    // second.
    std::ranges::stable_partition(citizens, [](const auto& citizen) { return !citizen->Quests().empty(); });
    // Quests beyond the number of citizens are dropped without entering the store.
    for (size_t i = 0; i < std::min(made.size(), citizens.size()); ++i) {
        store->AddQuest(made[i]);
        citizens[i]->GiveQuest(made[i]);
    }
    Complete();
}

void TutorialActionNPCResetQuest::Describe(TypeBuilder<TutorialActionNPCResetQuest>& type) {
    type.Base<TutorialAction>().Constant("Name", "Misc/NPCResetQuest");
}

void TutorialActionNPCResetQuest::Begin() {
    // The base GiveQuest does nothing, so only characters whose class overrides it react.
    for (const Ref<EntityNPC>& npc : GetTargets<EntityNPC>()) npc->GiveQuest(nullptr);
    Complete();
}

void TutorialActionNPCStopMove::Describe(TypeBuilder<TutorialActionNPCStopMove>& type) {
    type.Base<TutorialAction>().Constant("Name", "Misc/NPCStopMoving");
}

void TutorialActionNPCStopMove::Begin() {
    for (const Ref<EntityNPC>& npc : GetTargets<EntityNPC>()) npc->StopMoving();
    Complete();
}

void TutorialConditionQuestDone::Describe(TypeBuilder<TutorialConditionQuestDone>& type) {
    type.Base<TutorialCondition>().Constant("Name", "Conditions/NPCQuestReady");
}

void TutorialConditionQuestDone::Begin() {
    const std::vector<Ref<EntityNPC>> customers = RequireCharacters(*this);
    if (customers.empty()) return Complete();
    // The handlers outlive Begin, so the list is captured by value. A reference may have become
    // null by the time a handler runs.
    const auto check = [this, customers] {
        const auto isReady = [](const Ref<EntityNPC>& npc) {
            return npc && npc->IsWaitingForQuest() && npc->Quest()->Ready();
        };
        if (std::ranges::any_of(customers, isReady)) Complete();
    };
    // Readiness can change through the inventory or through a character's arrival. The direct
    // check covers a quest that is ready already, and comes last so that no listener is added
    // after completion.
    Listen(PlayerItems::Current()->ItemsUpdatedEvent, check);
    for (const Ref<EntityNPC>& npc : customers) Listen(npc->OnArrived, check);
    check();
}

void TutorialConditionCitizenQuestDone::Describe(TypeBuilder<TutorialConditionCitizenQuestDone>& type) {
    type.Base<TutorialCondition>().Constant("Name", "Conditions/QuestCompleteNPC");
}

void TutorialConditionCitizenQuestDone::Begin() {
    const std::vector<Ref<EntityNPC>> citizens = RequireCharacters(*this);
    if (citizens.empty()) return Complete();
    for (const Ref<EntityNPC>& npc : citizens) {
        // Only completions from now on count, as nothing here looks at quests that ended earlier.
        Listen(npc->OnQuestComplete, [this](const EntityNPC::QuestEnd& end) {
            if (end.isCompleted) Complete();
        });
    }
}

}  // namespace Tolvar::SDK
