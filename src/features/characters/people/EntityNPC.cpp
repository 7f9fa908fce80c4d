/*
 * Keeps a character's quests, passes its events on to game-wide listeners, and borrows its view
 * from a pool. A quest ends through TryCompleteQuest or TryRejectQuest: both call the virtual
 * CompleteQuest, which drops it from `quests`, and then raise OnQuestComplete, which RelayQuestEnd
 * forwards to the static event. ViewObjectInstantiate sets `unit`, which the walking methods need,
 * and ViewObjectDestructor clears it before the view goes back to the pool. Saving stores the
 * whole quest list, while loading also accepts a single quest.
 */
#include "characters/people/EntityNPC.h"

#include "core/data/JSONHelper.h"
#include "engine/assets/Template.h"
#include "engine/pools/Pool.h"
#include "entities/map/ComponentMapObject.h"
#include "entities/registry/PlayerEntities.h"
#include "items/inventory/PlayerItems.h"
#include "items/tasks/Tasks.h"
#include "units/walking/TownUnit.h"
#include "world/bubbles/Bubbles.h"

namespace Tolvar::SDK {

// `constinit` makes the events ready before any dynamic initialization, so a listener added by
// another static object finds them usable.
constinit StaticEvent<EntityNPC&> EntityNPC::OnNPCCreate, EntityNPC::OnNPCDestroy, EntityNPC::OnGlobalArrived;
constinit StaticEvent<EntityNPC&, const Shared<QuestInfo>&> EntityNPC::OnGlobalQuestChanged, EntityNPC::OnQuestRemind;
constinit StaticEvent<const EntityNPC::QuestEnd&> EntityNPC::OnGlobalQuestComplete;

void EntityNPC::Describe(TypeBuilder<EntityNPC>& type) { type.Name("EntityNPC").Base<EntityBase>(); }

void EntityNPC::Init() {
    EntityBase::Init();
    mapData = GetData<ComponentMapObjectData>();
    if (mapData) {
        mapData->IsDynamic = true;
        mapData->SetDraggable(false);
    }
    OnNPCCreate.Raise(*this);
    OnQuestComplete.Add<&EntityNPC::RelayQuestEnd>(this);
    OnArrived.Add<&EntityNPC::RelayArrival>();
}

void EntityNPC::Destroy(EntityDestruction destruction) {
    if (IsDestroyed()) return;
    const Shared self(this);
    // During clearing, the quests are left without a rejection. Otherwise the loop runs over a
    // copy, because TryRejectQuest erases from `quests`.
    if (!destruction.isClearing) {
        for (const Shared<QuestInfo>& quest : std::vector(quests)) TryRejectQuest(quest);
    }
    OnNPCDestroy.Raise(*this);
    EntityBase::Destroy(destruction);
}

// Quests --------------------------------------------------------------------------------------------------------------

void EntityNPC::SetQuest(const Shared<QuestInfo>& quest) {
    if (quest == Quest()) return;
    // A list of two or more quests is left as it is. A shorter one is replaced, and null empties
    // it.
    if (quests.size() < 2) quests = quest ? std::vector{quest} : std::vector<Shared<QuestInfo>>();
    OnGlobalQuestChanged.Raise(*this, Quest());
}

void EntityNPC::SetQuests(std::vector<Shared<QuestInfo>> list) {
    if (list == quests) return;
    quests = std::move(list);
    OnGlobalQuestChanged.Raise(*this, Quest());
}

// `quest` is taken by value so that it outlives its removal from `quests`, as the event at the end
// still reads it.
bool EntityNPC::TryCompleteQuest(Shared<QuestInfo> quest) {
    const Shared self(this);  // A listener may destroy the character.
    if (!Tasks::Get(Player())->QuestComplete(quest)) return false;
    for (const Shared<QuestReward>& reward : quest->Rewards) {
        if (!reward) continue;
        const bool isMystery = reward->Visibility == QuestRewardVisibility::Mystery;
        PlayerItems::Get(Player())->AddItem(*reward, ViewGameObject().Get(), ProcessMethod::NoCheck,
                                            isMystery ? DisplayType::Drop : DisplayType::Normal);
    }
    // The quest leaves the list before the event is raised, so listeners already see the character
    // without it.
    CompleteQuest(quest, false);
    OnQuestComplete.Raise({*this, *quest, true});
    return true;
}

bool EntityNPC::TryRejectQuest(Shared<QuestInfo> quest) {
    if (!quest) return false;
    const Shared self(this);
    CancelQuest(quest);
    CompleteQuest(quest, true);
    OnQuestComplete.Raise({*this, *quest, false});
    return true;
}

void EntityNPC::CancelQuest(const Shared<QuestInfo>& quest) {
    if (quest) Tasks::Get(Player())->QuestCancel(quest);
}

void EntityNPC::CompleteQuest(const Shared<QuestInfo>& quest, bool isCanceled) {
    if (quest && !isCanceled) quest->SetState(QuestState::Complete);
    // The copy is needed because `quest` may refer to an element of `quests`: erasing moves later
    // elements forward and would change the value that is being compared.
    std::erase(quests, Shared(quest));
}

void EntityNPC::RelayQuestEnd(const QuestEnd& end) {
    OnGlobalQuestComplete.Raise(end);
    SendRequestComplete(end);
}

// Walking -------------------------------------------------------------------------------------------------------------

bool EntityNPC::CanMove() const {
    return CurrentEntityState() != EntityState::IDLE && CurrentEntityState() != EntityState::STATIC;
}

// This only raises the reminder. The walk itself is left to overrides such as the one in
// EntityCitizen.
void EntityNPC::StartMoving() {
    if (unit && !unit->IsMoving() && CanMove() && !quests.empty() && ViewObject()) RemindOfQuest();
}

void EntityNPC::StopMoving() {
    if (unit) unit->Stop();
}

void EntityNPC::OnStop(Unit&) {
    if (IsWaitingForQuest()) RemindOfQuest();
}

void EntityNPC::ApplyOnStop() {
    // The flag allows one subscription at a time, as a second would run OnStop twice per stop.
    // Without a unit the flag is not set, so a later call with a unit still subscribes.
    if (!unit || std::exchange(onStopApplied, true)) return;
    unit->OnStop.Add<&EntityNPC::OnStop>(this);
    unit->OnMoveStop.Add<&EntityNPC::OnMoveStop>(this);
}

void EntityNPC::DisapplyOnStop() {
    if (!std::exchange(onStopApplied, false) || !unit) return;
    unit->OnStop.Remove<&EntityNPC::OnStop>(this);
    unit->OnMoveStop.Remove<&EntityNPC::OnMoveStop>(this);
}

// The view ------------------------------------------------------------------------------------------------------------

Ref<SceneObject> EntityNPC::ViewObjectInstantiate(const SDK::EntityData& shown) {
    if (!shown.ViewTemplate()) return nullptr;
    const SceneObject& original = shown.ViewTemplate()->Root();
    const Place place{&Controller()->GetObject(), ViewObjectWorldPosition(), Quaternion()};
    Pool& pool = Pool::FindOrMake(PoolName);
    Ref<SceneObject> object = pool.Take(original.Name(), place);
    if (!object) {  // The template is new to the pool, or has been unloaded since.
        pool.Register(original);
        object = pool.Take(original.Name(), place);
    }
    object->SetActive(false);
    // A pooled view may still carry the TownUnit added for an earlier character, so one is added
    // only if no unit is found.
    unit = object->Find<Unit>();
    if (!unit) unit = &object->Add<TownUnit>();
    return object;
}

void EntityNPC::ViewObjectDestructor() {
    // This has to come before `unit` is cleared, as it needs the unit to remove the listeners. A
    // pooled unit would otherwise keep calling this character.
    DisapplyOnStop();
    unit = nullptr;
    SceneObject& object = ViewObject()->GetObject();
    const Ref<Pool> pool = Pool::Find(PoolName);
    const bool isReusable = pool && pool->Owns(object) && object.IsActiveInScene() && !object.IsMarkedForDestruction();
    if (!isReusable) return EntityBase::ViewObjectDestructor();

    // The next character that gets this view must not inherit its bubbles.
    if (const Ref<BubbleNode> node = object.FindBelow<BubbleNode>(Search::All)) {
        // The loop runs over a copy because removing a group can change the node's own list.
        for (const Ref<BubbleGroup>& group : std::vector(node->Groups())) {
            if (group) group->RemoveGroupForced();
        }
        node->UpdateHidden();
    }
    pool->Return(object);
}

// Saving --------------------------------------------------------------------------------------------------------------

Shared<JsonObject> EntityNPC::Serialize() {
    const Shared<JsonObject> saved = EntityBase::Serialize();
    saved->Set("qsts", JSONHelper::Serialize(quests));
    return saved;
}

void EntityNPC::Deserialize(const Shared<JsonObject>& saved) {
    const auto restore = [this](const Value& record) -> Shared<QuestInfo> {
        const Shared<JsonObject> fields = JSONHelper::GetRecord(record);
        return fields ? Tasks::Get(Player())->AddQuest(fields) : nullptr;
    };
    if (const auto records = JSONHelper::FindList(saved, "qsts")) {
        for (const Value& record : *records) {
            // A record that yields no quest is skipped, so no null entry gets into `quests`.
            if (const Shared<QuestInfo> quest = restore(record)) quests.push_back(quest);
        }
    } else if (const Shared<QuestInfo> quest = restore(saved->Get("qst"))) {  // The older format holds one quest.
        SetQuest(quest);
    }
    EntityBase::Deserialize(saved);
}

}  // namespace Tolvar::SDK
