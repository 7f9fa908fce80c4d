/*
 * Counts production jobs for two kinds of quest: starting or collecting jobs at chosen entities,
 * and starting the recipe of one item. Both subscribe to global events when the quest begins, so
 * jobs count even before the objective itself is active, and the start of the objective checks
 * first whether the goal is already met. The entity quest keeps its goal, progress and picked kind
 * in a separate objective object, while the recipe quest holds its progress itself and also tracks
 * whether the player could start the recipe now.
 */
#include "progression/objectives/ProductionObjectives.h"

#include <algorithm>
#include <cmath>

#include "core/data/JSONHelper.h"
#include "core/localisation/ExLocalization.h"
#include "engine/chance/Random.h"
#include "engine/log/Log.h"
#include "entities/building/EntityBuilder.h"
#include "entities/map/ExShow.h"
#include "entities/production/ComponentJobQueue.h"
#include "entities/registry/PlayerEntities.h"
#include "gui/toasts/SoaringText.h"
#include "itemgui/shop/ShopWindow.h"
#include "items/inventory/PlayerItems.h"
#include "player/profile/Player.h"
#include "progression/objectives/ItemObjectives.h"
#include "progression/quests/QuestData.h"

namespace Tolvar::SDK {

namespace {

/// Reads a saved count. The limit keeps an edited save from overflowing it.
int ReadJobCount(const Shared<JsonObject>& saved, const char* key, int otherwise) {
    constexpr int Limit = 1'000'000'000;
    // A negative saved number becomes 0, and the fallback is clamped in the same way.
    return std::clamp(JSONHelper::Get(saved, key, otherwise), 0, Limit);
}

/// Returns whether the player owns or can buy the kind. A negative level means that it never unlocks.
bool IsAvailableKind(const EntityData& kind) {
    // Ownership is asked for only if the level test fails, so an entity that the player already
    // has still qualifies when its level is negative or too high.
    return (kind.Level() >= 0 && kind.Level() <= Player::Current()->Level()) ||
           PlayerEntities::Current()->GetEntity(kind);
}

}  // namespace

// QuestLogicDoJob -----------------------------------------------------------------------------------------------------

void QuestLogicDoJob_Objective::Describe(TypeBuilder<QuestLogicDoJob_Objective>& type) {
    // Only the tuning values are registered here. Count, Progress and EntityType are the state of
    // one running objective and go through Serialize instead.
    type.Base<Objective>()
        .Field("Koef", &QuestLogicDoJob_Objective::Koef)
        .Field("MinAdd", &QuestLogicDoJob_Objective::MinAdd)
        .Field("MaxAdd", &QuestLogicDoJob_Objective::MaxAdd);
}

void QuestLogicDoJob_Objective::GenerateCount(size_t owned) {
    // The share for owned entities is rounded up, so a small Koef still adds something. With Koef
    // 0.5 and 5 owned, 2.5 becomes 3, and a draw from 1 to 3 then gives a goal of 4 to 6.
    const auto forOwned = static_cast<int>(std::ceil(Koef * static_cast<float>(owned)));
    // The upper bound of the draw is exclusive, hence the + 1. A generated goal is at least 1,
    // which keeps it apart from the initial 0 that ShouldAbandon looks for.
    Count = std::max(Random::Shared().Whole(MinAdd, MaxAdd + 1) + forOwned, 1);
}

void QuestLogicDoJob_Objective::Generate(int32_t category) {
    GenerateCount(PlayerEntities::Current()->GetEntities(category).size());
}

void QuestLogicDoJob_Objective::Generate(const Ref<EntityData>& kind) {
    if (!kind) return;
    EntityType = kind;
    // Without a positive Koef the number of owned entities is passed as 0, which spares the lookup
    // and leaves just the random part.
    GenerateCount(Koef > 0 ? PlayerEntities::Current()->GetEntities(*kind).size() : 0);
}

Shared<JsonObject> QuestLogicDoJob_Objective::Serialize() const {
    const Shared<JsonObject> saved = Objective::Serialize();
    saved->Set("c", Count);
    saved->Set("p", Progress);
    // The key is left out when no kind was picked, as in category quests. Deserialize then reads
    // -1.
    if (EntityType) saved->Set("e", EntityType->ID());
    return saved;
}

void QuestLogicDoJob_Objective::Deserialize(const Shared<JsonObject>& saved) {
    Objective::Deserialize(saved);
    // A missing key keeps the value that the objective already has.
    Count = ReadJobCount(saved, "c", Count);
    Progress = ReadJobCount(saved, "p", Progress);
    EntityType = EntityDatabase::Instance()->Get(JSONHelper::Get(saved, "e", -1));
}

void QuestLogicDoJob::Describe(TypeBuilder<QuestLogicDoJob>& type) {
    type.Base<QuestLogicOf<QuestLogicDoJob_Objective>>()
        .Constant("Name", "Quests/DoJob")
        .Constant("Description", "Запустить производство/ Собрать урожай для категории в целом.")
        .Field("QuestKind", &QuestLogicDoJob::QuestKind)
        .Field("Category", &QuestLogicDoJob::Category)
        .Field("EntityList", &QuestLogicDoJob::EntityList)
        .Field("Job", &QuestLogicDoJob::Job)
        .Field("RequireBonusActive", &QuestLogicDoJob::RequireBonusActive)
        .Field("RewardPerAction", &QuestLogicDoJob::RewardPerAction);
}

void QuestLogicDoJob::OnGenerate() {
    if (Obj() == nullptr) return Log::Error("Objective in DoJob is Null for {}", name());
    // A category quest takes its goal from the whole category and leaves EntityType alone. It
    // makes no check of what is available.
    if (QuestKind == SelectionKind::ByCategory) return Obj()->Generate(Category.Hash());
    // Picks among the kinds that are within reach. At player level 10, kinds of level 5, 12 and -1
    // leave just the first, unless the player owns one of the others. With no candidate the
    // objective stays as it was, so a new one keeps Count at 0 and ShouldAbandon returns true.
    EntityDataList candidates;
    for (const Ref<EntityData>& kind : EntityList) {
        if (!kind) {
            Log::Error("Entity for DoJob Quest is not specified! {}", name());
        } else if (IsAvailableKind(*kind)) {
            candidates.push_back(kind);
        }
    }
    if (!candidates.empty()) Obj()->Generate(Random::Shared().Pick(candidates));
}

void QuestLogicDoJob::OnQuestBegin() {
    QuestLogic::OnQuestBegin();
    // RequireBonusActive matters only for collecting. Started jobs count whatever it says.
    if (Job == JobKind::BeginJob) {
        ListenUntilEnd(ComponentJobQueueData::OnGlobalProduceEnqueue,
                       [this](ComponentJobQueueData& jobs) { CountJob(jobs); });
    } else {
        ListenUntilEnd(ComponentJobQueueData::OnGlobalDropsClaimed, [this](ComponentJobQueueData& jobs) {
            if (!RequireBonusActive || jobs.BonusActive) CountJob(jobs);
        });
    }
}

// A saved objective whose kind of entity no longer exists could never be met.
void QuestLogicDoJob::OnObjectiveStart() {
    // Jobs done before this stage may have reached the goal already. This test comes first so that
    // a met goal still completes when its kind is gone, rather than being generated anew.
    if (Obj()->Progress >= Obj()->Count) return Complete();
    if (QuestKind == SelectionKind::ByType && !ChosenKind()) OnGenerate();
}

void QuestLogicDoJob::CountJob(const ComponentJobQueueData& jobs) {
    const Ref<DatabaseEntry> record = jobs.Entry();
    if (!record || Obj() == nullptr) return;
    // Categories are compared by hash, kinds by object identity. With no chosen kind nothing
    // matches, since the record is known to be non-null here.
    const bool isWanted = QuestKind == SelectionKind::ByCategory ? record->Category() == Category.Hash()
                                                                 : record.Get() == ChosenKind().Get();
    // Progress is raised before the comparison, so with a Count of 3 the third matching job
    // reports the goal as met.
    if (isWanted) ReportProgress(++Obj()->Progress >= Obj()->Count);
}

ItemList QuestLogicDoJob::GetBonusReward() {
    // The bonus grows with the goal, not with the progress made so far.
    return Obj() != nullptr ? Scaled(RewardPerAction, Obj()->Count) : ItemList();
}

std::optional<QuestLogic::Info> QuestLogicDoJob::GetObjectivesInfo() {
    Info info{this, {}};
    if (Obj() != nullptr) {
        info.progress = Obj()->Progress;
        info.MaxProgress = Obj()->Count;
    }
    std::string subject = "null";
    Ref<EntityData> pictured = ChosenKind();
    if (QuestKind == SelectionKind::ByCategory) {
        const EntityDatabase& database = *EntityDatabase::Instance();
        const std::string& category = database.GetCategoryName(Category.Hash());
        const EntityDataList& members = database.GetByCategory(Category.Hash());
        subject = ExLocalization::CapitalLocalize(category);
        info.Hint = Language::Get(category + "_hint");
        // A category has no picture of its own, so its first member lends the icon. An empty
        // category gets none.
        pictured = members.empty() ? nullptr : members.front();
    } else if (pictured) {
        subject = ExLocalization::CapitalLocalize(pictured->Title());
        info.Hint = Language::Get(pictured->Name() + "_info");
    }
    info.Text = Language::Get(Job == JobKind::BeginJob ? "QuestDoJob_BeginJob" : "QuestDoJob_CollectDrop", {subject});
    if (pictured) info.icon = pictured->Icon();
    return info;
}

void QuestLogicDoJob::Show() {
    const PlayerEntities& registry = *PlayerEntities::Current();
    const bool isByType = QuestKind == SelectionKind::ByType;
    std::vector<Ref<EntityBase>> owned;
    if (!isByType) owned = registry.GetEntities(Category.Hash());
    if (isByType && ChosenKind()) owned = registry.GetEntities(*ChosenKind());
    // With nothing owned to point at, the shop opens at the wanted kind or category instead.
    if (owned.empty()) return isByType ? ShopWindow::Show(ChosenKind()) : ShopWindow::Show(Category.Hash());
    ExShow::ShowObject(OwnerActions(), std::vector<Ref<IObjectGetter>>(owned.begin(), owned.end()));
}

std::string QuestLogicDoJob::GetObjectivesCorrect() {
    const Ref<QuestActions> act = OwnerActions();
    // Only lists of kinds are checked, and only when the quest is reachable, because its level is
    // the yardstick. An empty result means that nothing was found to report.
    if (!act || !act->OwnerQuest || QuestKind != SelectionKind::ByType) return {};
    if (EntityList.empty()) return "Entities are not specified!";
    std::string faults;
    // Runs from the last entry to the first. The index is tested before it is lowered, so the
    // unsigned value ends at 0 inside the loop: a list of 2 visits 1, then 0.
    for (size_t i = EntityList.size(); i-- > 0;) {
        const Ref<EntityData>& kind = EntityList[i];
        if (!kind) {
            faults += fmt::format("Entity at position {} is not specified!\n", i);
        } else if (kind->Level() > act->OwnerQuest->Level) {
            faults += fmt::format("Entity {} got level {} while quest got level {}\n", kind->Name(), kind->Level(),
                                  act->OwnerQuest->Level);
        }
    }
    return faults;
}

// QuestLogicUseRecipe -------------------------------------------------------------------------------------------------

void QuestLogicUseRecipe::Describe(TypeBuilder<QuestLogicUseRecipe>& type) {
    type.Base<QuestLogic>()
        .Constant("Name", "Quests/UseRecipe")
        .Constant("Description", "Запустить рецепт для указанного предмета указанное число раз.")
        .Field("Item", &QuestLogicUseRecipe::item)
        .Field("Count", &QuestLogicUseRecipe::Count);
}

void QuestLogicUseRecipe::OnQuestBegin() {
    // Without an item nothing is subscribed, so the progress never moves. The listeners below and
    // RefreshReady rely on this check when they dereference item.
    if (!item) return;
    producer = ComponentJobQueue::GetProducer(item->ID());
    const Ref<ItemCraftData> recipe = ExComponentJobQueue::GetRecipe(producer, item);
    recipeComponents = recipe ? recipe->Price() : ItemList();
    // An item without a producer needs no building, so that condition counts as fulfilled.
    gotProducer = !producer || PlayerEntities::Current()->GetEntity(*producer);

    ListenUntilEnd(ComponentJobQueueData::OnGlobalProduceEnqueue, [this](ComponentJobQueueData&, EntityJob& job) {
        // Jobs are matched by the item they make, wherever they were queued.
        if (job.id == item->ID()) ReportProgress(++progress >= Count);
    });
    ListenUntilEnd(EntityBuilder::OnGlobalBuilt, [this](EntityBase& entity, bool isBuilt) {
        if (!isBuilt || &entity.EntityData() != producer.Get()) return;
        gotProducer = true;
        RefreshReady();
    });
    // Inventory changes are frequent, so readiness is worked out again only when the changed item
    // is one of the components.
    ListenUntilEnd(PlayerItems::OnGlobalItemsUpdate, [this](const ItemChange& change) {
        const auto isChanged = [&](const Shared<Item>& component) { return component->ID() == change.id; };
        if (std::ranges::any_of(recipeComponents, isChanged)) RefreshReady();
    });
    // The events report only later changes, so the initial state has to be set here, after the
    // fields above are filled.
    RefreshReady();
}

void QuestLogicUseRecipe::OnQuestEnd() {
    producer = nullptr;
    recipeComponents.clear();
}

void QuestLogicUseRecipe::OnObjectiveStart() {
    if (progress >= Count) Complete();
}

void QuestLogicUseRecipe::RefreshReady() {
    // An empty component list, as left by a missing recipe, always gives false. The inventory is
    // asked last, once the other conditions hold.
    SetProgressReady(!recipeComponents.empty() && gotProducer && Player::Current()->Level() >= item->Level() &&
                     PlayerItems::Current()->CanRemoveItems(recipeComponents));
}

std::optional<QuestLogic::Info> QuestLogicUseRecipe::GetObjectivesInfo() {
    return Info{this,
                Language::Get("QuestUseRecipe") + ": " + ExLocalization::CapitalLocalize(item->Name()),
                static_cast<double>(progress),
                static_cast<double>(Count),
                item->Icon(),
                GetItemHint(item)};
}

void QuestLogicUseRecipe::Show() {
    if (!producer) return SoaringText::Show(Language::Get("QuestProducerNotFound"), 2.5f);
    // Asks the registry directly instead of reading gotProducer, so the choice between shop and
    // map follows what the player owns at this moment.
    if (!PlayerEntities::Current()->GetEntity(*producer)) return ShopWindow::Show(producer);
    ExShow::ShowObject(OwnerActions(), *producer);
}

std::string QuestLogicUseRecipe::Autoname() const { return "Use Recipe: " + (item ? item->Name() : "null"); }

Shared<JsonObject> QuestLogicUseRecipe::Serialize() const {
    const Shared<JsonObject> saved = QuestLogic::Serialize();
    // Only the progress is stored, because OnQuestBegin derives the producer and the components
    // from item.
    saved->Set("p", progress);
    return saved;
}

void QuestLogicUseRecipe::Deserialize(const Shared<JsonObject>& saved) {
    QuestLogic::Deserialize(saved);
    progress = ReadJobCount(saved, "p", 0);
}

}  // namespace Tolvar::SDK
