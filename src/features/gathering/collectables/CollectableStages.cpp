/*
 * Implements quests, a tutorial condition and an achievement that react to things being cleared
 * from the map. Both quests listen to a static removal event from OnQuestBegin until they end,
 * raise a saved progress counter and compare it with a target. They check the same comparison in
 * OnObjectiveStart, since loaded progress may already be enough. The garbage quest derives its
 * target from what is clickable at the time of generation, while the destruction quest keeps a
 * list of particular entities. The two conditions hold no state here and simply complete on a
 * matching collection event.
 */
#include "gathering/collectables/CollectableStages.h"

#include "core/config/IconManager.h"
#include "core/data/JSONHelper.h"
#include "core/localisation/Language.h"
#include "engine/math/Rounding.h"
#include "entities/map/ComponentMapObject.h"
#include "entities/map/ExShow.h"
#include "entities/registry/PlayerEntities.h"
#include "gathering/collectables/EntityGarbage.h"

namespace Tolvar::SDK {

namespace {

std::vector<Ref<EntityGarbage>> ClickableGarbage() {
    // Garbage that can't be tapped at the moment is left out, so it neither raises the target nor
    // gets shown to the player.
    return PlayerEntities::Current()->FindAll<EntityGarbage>(
        [](const EntityGarbage& garbage) { return garbage.GetData<ComponentMapObjectData>()->IsClickable(); });
}

template<class T>
void ShowNearestEntity(QuestLogic& logic, const std::vector<Ref<T>>& entities) {
    std::vector<Ref<SceneObject>> views;
    for (const Ref<T>& entity : entities) {
        // An entity can exist without a view, and then there is no scene object to point at.
        if (entity && entity->ViewObject()) views.push_back(entity->ViewGameObject());
    }
    if (!views.empty()) ExShow::ShowObject(&logic.Root()->AsComponent(), views);
}

}  // namespace

// QuestLogicClearGarbage ----------------------------------------------------------------------------------------------

void QuestLogicClearGarbage_Objective::Describe(TypeBuilder<QuestLogicClearGarbage_Objective>& type) {
    type.Base<Objective>()
        .Field("Koef", &QuestLogicClearGarbage_Objective::Koef)
        .Field("MinAmount", &QuestLogicClearGarbage_Objective::MinAmount)
        .Field("MaxAmount", &QuestLogicClearGarbage_Objective::MaxAmount);
}

// Asks for the minimum plus a share of the rest. With Koef 0.5, MinAmount 3 and 23 pieces, 0.5 *
// 20 + 3 gives 13, which also makes the cost 2 * 13 = 26.
void QuestLogicClearGarbage_Objective::OnGenerate() {
    const int count = static_cast<int>(ClickableGarbage().size());
    const int wanted = RoundToInt(Koef * static_cast<float>(count - MinAmount) + static_cast<float>(MinAmount));
    // Capping by count keeps the goal reachable. With 2 pieces and a minimum of 3 the result is at
    // most 2, below MinAmount, and ShouldAbandon then rejects the objective.
    GarbageCount = std::min({MaxAmount, wanted, count});
    Progress = 0;
}

Shared<JsonObject> QuestLogicClearGarbage_Objective::Serialize() const {
    const Shared<JsonObject> saved = Objective::Serialize();
    saved->Set("p", Progress);
    // The target has to be saved because it can't be computed again: the pieces cleared so far are
    // missing from the map.
    saved->Set("t", GarbageCount);
    return saved;
}

void QuestLogicClearGarbage_Objective::Deserialize(const Shared<JsonObject>& saved) {
    Objective::Deserialize(saved);
    Progress = JSONHelper::Get(saved, "p", 0);
    // A save without a target is read as one piece.
    GarbageCount = JSONHelper::Get(saved, "t", 1);
    // The minimum isn't saved, and its default must not abandon an objective that has already begun.
    MinAmount = std::min(MinAmount, GarbageCount);
}

void QuestLogicClearGarbage::Describe(TypeBuilder<QuestLogicClearGarbage>& type) {
    type.Base<QuestLogicOf>()
        .Constant("Name", "Quests/ClearGarbage")
        .Field("RewardPerClick", &QuestLogicClearGarbage::RewardPerClick);
}

void QuestLogicClearGarbage::OnQuestBegin() {
    QuestLogicOf::OnQuestBegin();
    // Any removed garbage counts, including pieces that weren't clickable when the target was set.
    // The objective is checked on each event, as it may be absent.
    ListenUntilEnd(EntityGarbage::OnRemoved, [this] {
        if (Obj() != nullptr) ReportProgress(++Obj()->Progress >= Obj()->GarbageCount);
    });
}

void QuestLogicClearGarbage::OnObjectiveStart() {
    if (Obj()->Progress >= Obj()->GarbageCount) Complete();
}

std::optional<QuestLogic::Info> QuestLogicClearGarbage::GetObjectivesInfo() {
    if (Obj() == nullptr) return {};
    return Info{.Owner = this,
                .Text = Language::Get("QuestClearGarbage"),
                .progress = static_cast<double>(Obj()->Progress),
                .MaxProgress = static_cast<double>(Obj()->GarbageCount),
                .icon = IconManager::Get(Icons::basket_start),
                .Hint = Language::Get("QuestClearGarbage_hint")};
}

void QuestLogicClearGarbage::Show() { ShowNearestEntity(*this, ClickableGarbage()); }

// QuestLogicDestroyObject ---------------------------------------------------------------------------------------------

void QuestLogicDestroyObject::Describe(TypeBuilder<QuestLogicDestroyObject>& type) {
    type.Base<QuestLogic>()
        .Constant("Name", "Quests/DestroyObject")
        .Field("local", &QuestLogicDestroyObject::local)
        .Field("TargetsCount", &QuestLogicDestroyObject::targetsCount)
        .Field("Type", &QuestLogicDestroyObject::sortType)
        .Field("data", &QuestLogicDestroyObject::data);
}

// Searches the map afresh on each call and leaves the members alone. OnQuestBegin keeps a result
// as targets, while GetObjectivesInfo only borrows one for its icon.
std::vector<Ref<EntityBase>> QuestLogicDestroyObject::FindTargets() const {
    std::vector<Ref<EntityBase>> found;
    TutorialActionSetTarget::GetTargets(found, sortType, TutorialActionSetTarget::OrderType::NoChanged, data);
    return found;
}

void QuestLogicDestroyObject::OnQuestBegin() {
    QuestLogic::OnQuestBegin();
    targets = FindTargets();
    // With targets chosen by ID the number of selectors replaces the configured count: three
    // selectors mean three entities to destroy. ShouldAbandon therefore doesn't look at the count
    // in that mode.
    if (IsById()) targetsCount = static_cast<int>(data.size());
    ListenUntilEnd(EntityBase::OnEntityDestroy, [this](EntityBase& entity, bool isClearing) {
        // Erasing the entity from targets makes it count once at most and takes it out of what
        // Show points at. Destruction flagged as clearing is ignored, so it earns no progress.
        if (!isClearing && std::erase(targets, Ref(&entity)) > 0) ReportProgress(++progress >= targetsCount);
    });
}

void QuestLogicDestroyObject::OnObjectiveStart() {
    if (progress >= targetsCount) Complete();
}

std::optional<QuestLogic::Info> QuestLogicDestroyObject::GetObjectivesInfo() {
    const std::vector<Ref<EntityBase>> found = FindTargets();
    return Info{.Owner = this,
                .Text = Language::Get(local),
                .progress = static_cast<double>(progress),
                .MaxProgress = static_cast<double>(targetsCount),
                .icon = found.empty() ? nullptr : found.front()->EntityData().Icon(),
                .Hint = Language::Get(local + "_hint")};
}

void QuestLogicDestroyObject::Show() { ShowNearestEntity(*this, targets); }

// The list of targets isn't saved. It is searched for again when the quest begins, and since
// destroyed entities no longer turn up there, the counter is the only record of them.
Shared<JsonObject> QuestLogicDestroyObject::Serialize() const {
    const Shared<JsonObject> saved = QuestLogic::Serialize();
    saved->Set("p", progress);
    return saved;
}

void QuestLogicDestroyObject::Deserialize(const Shared<JsonObject>& saved) {
    QuestLogic::Deserialize(saved);
    progress = JSONHelper::Get(saved, "p", 0);
}

// Conditions ----------------------------------------------------------------------------------------------------------

void TutorialConditionEntityCollected::Describe(TypeBuilder<TutorialConditionEntityCollected>& type) {
    type.Base<TutorialCondition>().Constant("Name", "Conditions/EntityCollected");
}

void TutorialConditionEntityCollected::Begin() {
    Listen(EntityCollectable::OnCollected, [this](EntityCollectable& collected) {
        // Compares by identity through the projection to raw pointers, so another entity of the
        // same kind doesn't complete the condition. The targets are read at the time of the event,
        // not when the condition begins.
        if (std::ranges::count(Targets(), &collected, &Ref<EntityBase>::Get) > 0) Complete();
    });
}

void AchievementConditionDestroy::Describe(TypeBuilder<AchievementConditionDestroy>& type) {
    type.Base<WithEntityFilter>()
        .Constant("Name", "Achievements/Destroy")
        .Constant("Description", "Убрать необходимые сущности для выполнения условия достижения.");
}

void AchievementConditionDestroy::Begin() {
    Listen(EntityCollectable::OnCollected, [this](EntityCollectable& collected) {
        // The filter of the base class decides here, whereas the tutorial condition above looks
        // for the entity among the tutorial's targets.
        if (IsListed(collected)) Complete();
    });
}

}  // namespace Tolvar::SDK
