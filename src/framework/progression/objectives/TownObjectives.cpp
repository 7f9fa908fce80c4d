/*
 * Runs the objectives for owning buildings and for raising the population, and a retired stage
 * that just completes. The building objective counts the player's entities afresh each time;
 * building events only prompt a new count, while inventory events update whether the next purchase
 * is affordable. `currentPack` caches the shop offer behind that second answer and is cleared
 * whenever a matching building is reported. The population objective fixes its start and target
 * when it is generated, saves both, and compares the live population with them.
 */
#include "progression/objectives/TownObjectives.h"

#include <algorithm>
#include <cmath>

#include "core/config/IconManager.h"
#include "core/data/JSONHelper.h"
#include "core/localisation/ExLocalization.h"
#include "core/localisation/Language.h"
#include "engine/log/Log.h"
#include "entities/building/EntityBuilder.h"
#include "entities/building/EntityBuildingController.h"
#include "entities/map/ExShow.h"
#include "entities/population/Population.h"
#include "entities/production/ComponentJobQueue.h"
#include "entities/registry/PlayerEntities.h"
#include "entities/shop/ComponentShop.h"
#include "itemgui/shop/ShopWindow.h"
#include "items/inventory/PlayerItems.h"
#include "world/camera/GameCamera.h"

namespace Tolvar::SDK {

// QuestLogicBuild -----------------------------------------------------------------------------------------------------

void QuestLogicBuild::Describe(TypeBuilder<QuestLogicBuild>& type) {
    type.Base<QuestLogic>()
        .Constant("Name", "Quests/Build")
        .Constant("Description", "Построить указанное количество зданий.")
        .Field("SelectionType", &QuestLogicBuild::SelectionType)
        .Field("Data", &QuestLogicBuild::Data)
        .Field("Category", &QuestLogicBuild::Category)
        .Field("Count", &QuestLogicBuild::Count)
        .Field("AutomaticSpeedUp", &QuestLogicBuild::AutomaticSpeedUp)
        .Field("IncludeIncomplete", &QuestLogicBuild::IncludeIncomplete);
}

void QuestLogicBuild::OnQuestBegin() {
    QuestLogic::OnQuestBegin();
    // Turns a relative goal into an absolute one: with 5 entities owned, a Count of -3 becomes 5 +
    // 3 = 8. The result isn't negative, so a later call leaves it alone. The 64-bit subtraction
    // and the cap handle INT32_MIN, whose negation doesn't fit an int. This must come before the
    // first comparison, since any progress would satisfy a negative Count.
    if (Count < 0) Count = static_cast<int>(std::min<int64_t>(int64_t{GetProgress()} - Count, INT32_MAX));
    ListenUntilEnd(EntityBuildingController::OnComplete, [this](EntityBase& entity) { NoteBuilt(entity); });
    ListenUntilEnd(EntityBuilder::OnGlobalConfirm, [this](EntityBase& entity, bool isPlaced) {
        // Reports entities that are still under construction when placed. Their completion may
        // report them a second time, which is harmless because progress is recounted and not
        // incremented.
        if (isPlaced && IncludeIncomplete && !entity.IsComplete()) NoteBuilt(entity);
    });
    ListenUntilEnd(PlayerItems::OnGlobalItemsUpdate, [this](const ItemChange& change) {
        // Without a cached offer the relevant item is unknown, so any change triggers a refresh.
        // With one, only a change of its price item matters.
        if (currentPack == nullptr || currentPack->Item.ID() == change.id) RefreshReady();
    });
    ListenDuringQuest(EntityBuilder::OnGlobalBuilt,
                      [this](EntityBase& entity, bool isBuilt) { TrySpeedUp(entity, isBuilt); });
    // Clearing the cache makes RefreshReady look up the offer for this quest instead of reusing an
    // earlier one.
    currentPack = nullptr;
    RefreshReady();
}

void QuestLogicBuild::OnObjectiveStart() {
    // The player may already own enough entities, in which case no building event is needed.
    if (GetProgress() >= Count) Complete();
}

void QuestLogicBuild::RefreshReady() {
    // The offer is looked up on demand and kept until a matching building is reported or the quest
    // begins or ends. It comes from `Data` even when entities are selected by category; without
    // `Data` the objective is never shown as ready.
    if (currentPack == nullptr) {
        const Ref<ComponentShopData> shop = Data ? Data->GetData<ComponentShopData>() : nullptr;
        currentPack = shop ? shop->GetPack() : nullptr;
    }
    if (currentPack == nullptr) return SetProgressReady(false);
    const ItemLight& price = currentPack->Item;
    // An offer without a price item counts as affordable.
    SetProgressReady(!price.data || PlayerItems::Current()->CanRemoveItem(price.ID(), price.count));
}

void QuestLogicBuild::NoteBuilt(EntityBase& entity) {
    if (!IsSelected(entity)) return;
    // Drops the offer so that the next refresh fetches it again. Until then, any inventory change
    // leads to that refresh.
    currentPack = nullptr;
    ReportProgress(GetProgress() >= Count);
}

void QuestLogicBuild::TrySpeedUp(EntityBase& entity, bool isBuilt) const {
    if (!AutomaticSpeedUp || !isBuilt || !IsSelected(entity)) return;
    const Ref<ComponentJobQueueData> jobs = entity.GetData<ComponentJobQueueData>();
    // Only the current job is finished. An entity with an idle queue is left as it is.
    if (jobs && jobs->GotJob()) jobs->DoCurrentJob();
}

bool QuestLogicBuild::IsSelected(const EntityBase& entity) const {
    const EntityData& record = entity.EntityData();
    // A kind is matched by the address of its record, a category by hash. If `Data` is null,
    // selection by kind matches nothing.
    return SelectionType == Kind::ByCategory ? record.Category() == Category.Hash() : &record == Data.Get();
}

// An entity that the player is still dragging out of the shop isn't owned yet.
std::vector<Ref<EntityBase>> QuestLogicBuild::OwnedEntities() const {
    return PlayerEntities::Current()->FindAll(
        [this](const EntityBase& entity) { return IsSelected(entity) && !entity.IsTemporary(); });
}

int QuestLogicBuild::GetProgress() const {
    const auto counts = [this](const Ref<EntityBase>& entity) { return IncludeIncomplete || entity->IsComplete(); };
    // With three owned entities, one of them under construction, the result is 2, or 3 if
    // IncludeIncomplete is set.
    return static_cast<int>(std::ranges::count_if(OwnedEntities(), counts));
}

std::string QuestLogicBuild::ObjectiveName() const {
    if (SelectionType == Kind::ByCategory) return Category.Value();
    return Data ? Data->Name() : "null";
}

std::optional<QuestLogic::Info> QuestLogicBuild::GetObjectivesInfo() {
    const std::string subject = ObjectiveName();
    const bool isOfKind = SelectionType == Kind::ByKind && Data;
    // The progress isn't capped: a player who owns 5 of 3 required entities gets 5 as progress and
    // 3 as maximum. An objective by category has no icon.
    return Info{.Owner = this,
                .Text = Language::Get("QuestBuild") + ": " + ExLocalization::CapitalLocalize(subject),
                .progress = static_cast<double>(GetProgress()),
                .MaxProgress = static_cast<double>(Count),
                .icon = isOfKind ? Data->Icon() : nullptr,
                .Hint = Language::Get(subject + "_info")};
}

void QuestLogicBuild::Show() {
    // An entity that the player already owns, even an unfinished one, takes precedence over the
    // shop.
    if (const Ref<EntityBase> nearest = GameCamera::FindNearest(OwnedEntities())) {
        ExShow::ShowObject(&Root()->AsComponent(), *nearest);
    } else if (SelectionType == Kind::ByCategory) {
        ShopWindow::Show(Category.Hash());
    } else {
        ShopWindow::Show(Data);
    }
}

Shared<JsonObject> QuestLogicBuild::Serialize() const {
    const Shared<JsonObject> saved = QuestLogic::Serialize();
    // The converted goal has to be saved. Otherwise a loaded objective would hold the configured
    // -3 again and not the 8 computed when the quest began.
    saved->Set("c", Count);
    return saved;
}

void QuestLogicBuild::Deserialize(const Shared<JsonObject>& saved) {
    QuestLogic::Deserialize(saved);
    JSONHelper::TryGet(saved, "c", Count);
}

// QuestLogicIncreasePopulation ----------------------------------------------------------------------------------------

void QuestLogicIncreasePopulation_Objective::Describe(TypeBuilder<QuestLogicIncreasePopulation_Objective>& type) {
    type.Base<Objective>().Field("Koef", &QuestLogicIncreasePopulation_Objective::Koef);
}

void QuestLogicIncreasePopulation_Objective::OnGenerate() {
    const Population& population = *Population::Current();
    StartPopulation = population.Value();
    const auto room = static_cast<float>(population.Limit() - StartPopulation);
    // Rounds up: with a population of 40, a limit of 103 and a Koef of 0.2, the room is 63, the
    // share 12.6 and the target 53. If the population exceeds the limit, the room is negative and
    // the target isn't above the start, so GetCost falls below the default threshold and the quest
    // is abandoned.
    TargetPopulation = StartPopulation + static_cast<int>(std::ceil(Koef * room));
}

Shared<JsonObject> QuestLogicIncreasePopulation_Objective::Serialize() const {
    const Shared<JsonObject> saved = Objective::Serialize();
    // Both numbers are saved, since computing them again after loading would move the goal with
    // the current population and limit.
    saved->Set("t", TargetPopulation);
    saved->Set("s", StartPopulation);
    return saved;
}

void QuestLogicIncreasePopulation_Objective::Deserialize(const Shared<JsonObject>& saved) {
    Objective::Deserialize(saved);
    // Negative numbers of a damaged save could overflow the difference.
    TargetPopulation = std::max(JSONHelper::Get(saved, "t", TargetPopulation), 0);
    StartPopulation = std::max(JSONHelper::Get(saved, "s", StartPopulation), 0);
}

void QuestLogicIncreasePopulation::Describe(TypeBuilder<QuestLogicIncreasePopulation>& type) {
    type.Base<QuestLogicOf<QuestLogicIncreasePopulation_Objective>>()
        .Constant("Name", "Quests/IncreasePopulation")
        .Constant("Description", "Поднять население на определенный уровень относительно текущих значений")
        .Field("AbandonTreshold", &QuestLogicIncreasePopulation::AbandonTreshold)
        .Field("RewardPerMan", &QuestLogicIncreasePopulation::RewardPerMan)
        .Field("ShowMeCategory", &QuestLogicIncreasePopulation::ShowMeCategory);
}

// The population can fall again, so the displayed progress is kept up to date after the stage has ended.
void QuestLogicIncreasePopulation::OnObjectiveStart() {
    ListenDuringAct(Population::Current()->OnValuesChanged, [this] { ReportProgress(IsMet()); });
    if (IsMet()) Complete();
}

// Requires a generated objective. Overshooting the target also counts.
bool QuestLogicIncreasePopulation::IsMet() const { return Population::GetValue() >= Obj()->TargetPopulation; }

std::optional<QuestLogic::Info> QuestLogicIncreasePopulation::GetObjectivesInfo() {
    if (Obj() == nullptr) return std::nullopt;
    // Progress is measured from the start value: with a start of 40, a target of 53 and 45 people
    // now, it is 5 of 13. A population below the start gives 0.
    return Info{.Owner = this,
                .Text = Language::Get("QuestIncreasePopulation", {std::to_string(Obj()->TargetPopulation)}),
                .progress = static_cast<double>(std::max(Population::GetValue() - Obj()->StartPopulation, 0)),
                .MaxProgress = static_cast<double>(GetCost()),
                .icon = IconManager::Get(Icons::people),
                .Hint = Language::Get("QuestIncreasePopulation_hint")};
}

void QuestLogicIncreasePopulation::Show() { ShopWindow::Show(ShowMeCategory.Hash()); }

// QuestLogicDeliveryStart ---------------------------------------------------------------------------------------------

void QuestLogicDeliveryStart::Describe(TypeBuilder<QuestLogicDeliveryStart>& type) {
    type.Base<TutorialAction>().Constant("Name", "Quests/DeliveryQuests");
}

void QuestLogicDeliveryStart::Begin() {
    const SceneObject* const parent = GetObject().Parent();
    // Names the parent object to make the stage easier to find, or the object itself if it has no
    // parent. Completing afterwards keeps the retired stage from holding up its sequence.
    Log::Error("[DeliveryQuests] Удалите устаревший скрипт из {}", (parent != nullptr ? *parent : GetObject()).Name());
    Complete();
}

}  // namespace Tolvar::SDK
