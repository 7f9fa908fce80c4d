/*
 * Implements the quest objectives that ask for items: reaching a set amount, earning currency,
 * owning a chosen item, and finding one as a random drop. They share one pattern: check at the
 * start whether the goal is already met, and follow the item updates of PlayerItems to report
 * progress. Some count changes in a saved field, while others read the inventory afresh, so their
 * progress can fall again. The currency and drop quests keep their generated amounts in Obj(),
 * which can be null and is tested where that may happen.
 */
#include "progression/objectives/ItemObjectives.h"

#include <algorithm>
#include <cmath>

#include "core/data/JSONHelper.h"
#include "core/data/NumberShortener.h"
#include "core/localisation/ExLocalization.h"
#include "engine/chance/Random.h"
#include "entities/map/ExShow.h"
#include "entities/production/ComponentJobQueue.h"
#include "entities/production/EntityProducer.h"
#include "entities/registry/PlayerEntities.h"
#include "gui/toasts/SoaringText.h"
#include "gui/windows/GUIController.h"
#include "itemgui/widgets/ExItems.h"
#include "player/profile/Player.h"
#include "progression/quests/QuestActionsOrder.h"

namespace Tolvar::SDK {

namespace {

double CountOwned(int itemId) { return PlayerItems::Current()->ItemCount(itemId); }

/// Reads a saved amount, which is a whole number.
double ReadAmount(const Shared<JsonObject>& saved, const char* key) {
    // A missing key gives 0, and a fraction is cut off, so 12.7 is read as 12.
    return std::trunc(JSONHelper::Get(saved, key, 0.0));
}

/// Returns a text such as "Collect: Egg".
std::string TaskWithItem(const std::string& key, const Ref<ItemData>& item) {
    return Language::Get(key) + ": " + (item ? ExLocalization::CapitalLocalize(item->Name()) : "null");
}

// A producer's Jobs is still null when the quests start after a load.
Ref<ItemCraftData> RecipeOf(const EntityProducer& producer, const Ref<ItemData>& item) {
    return ExComponentJobQueue::GetRecipe(producer.GetData<ComponentJobQueueData>(), item);
}

// The recipe found serves as the test, so a producer without one for this item is left out.
// Callers rely on this when they use RecipeOf on the results without a null test.
std::vector<Ref<EntityProducer>> ProducersOf(const Ref<ItemData>& item) {
    return PlayerEntities::Current()->FindAll<EntityProducer>(
        [&](const EntityProducer& producer) { return RecipeOf(producer, item); });
}

/// Points at the nearest of the producers that are ready, or else at the nearest of all. Returns whether one is ready.
bool ShowReadyFirst(const ExShow::Owner& owner, const std::vector<Ref<EntityProducer>>& producers) {
    const bool isAnyReady = std::ranges::any_of(producers, [](const auto& producer) { return producer->IsReady(); });
    std::vector<Ref<IObjectGetter>> shown;
    for (const Ref<EntityProducer>& producer : producers) {
        // If none is ready, isAnyReady is false and the same comparison keeps them all.
        if (producer->IsReady() == isAnyReady) shown.emplace_back(producer.Get());
    }
    if (!shown.empty()) ExShow::ShowObject(owner, shown);
    return isAnyReady;
}

}  // namespace

// Chooses the most useful hint: the name of the building that makes the item, or the item's own
// description if no producer is known. A null item gives an empty text.
std::string GetItemHint(const Ref<ItemData>& item) {
    if (!item) return {};
    const Ref<EntityData> producer = ComponentJobQueue::GetProducer(item->ID());
    if (!producer) return ExItemDescription::GetDecription(*item, ItemDescription::Type::info).text;
    return Language::Get("made_by") + " " + ExLocalization::CapitalLocalize(producer->Title());
}

// QuestLogicCollect ---------------------------------------------------------------------------------------------------

void QuestLogicCollect::Describe(TypeBuilder<QuestLogicCollect>& type) {
    type.Base<QuestLogic>()
        .Constant("Name", "Quests/Collect")
        .Constant("Description", "Собрать указанное количество предметов. Разные варианты логики.")
        .Field("QuestKind", &QuestLogicCollect::QuestKind)
        .Field("Item", &QuestLogicCollect::item)
        .Field("ShowEntity", &QuestLogicCollect::shownEntity);
}

// Listens for the whole quest and not just from the start of the objective, so changes are counted
// in progress before that too.
void QuestLogicCollect::OnQuestBegin() {
    ListenDuringQuest(PlayerItems::Current()->ItemsUpdatedEvent,
                      [this](int id, double change) { HandleItems(id, change); });
    if (QuestKind != Kind::Bring || !OwnerActions()) return;
    // Bring hands the items over at payment. Until then they only have to be owned, and the player
    // may still use them.
    ListenDuringQuest(OwnerActions()->Orders->OnPaid,
                      [this] { PlayerItems::Current()->RemoveItem(item.ID(), item.count); });
}

void QuestLogicCollect::OnObjectiveStart() {
    if (Progress() >= item.count) Complete();
}

// Adds only movement in the wanted direction. For Spend, a change of -3 adds 3 and a change of +3
// adds 0; for the other kinds it is the reverse. The sum therefore never falls.
void QuestLogicCollect::HandleItems(int id, double change) {
    if (id != item.ID() || change == 0) return;
    progress += std::max(QuestKind == Kind::Spend ? -change : change, 0.0);
    // Progress() is asked again because kinds that aren't counted compare the owned amount, which
    // may have dropped below the goal.
    ReportProgress(Progress() >= item.count);
}

double QuestLogicCollect::Progress() const { return IsCounted() ? progress : CountOwned(item.ID()); }

std::optional<QuestLogic::Info> QuestLogicCollect::GetObjectivesInfo() {
    // The text key is "Quest" followed by the name of the kind, so a new or renamed kind needs a
    // text to match.
    const std::string key = fmt::format("Quest{}", Enumeration::Of<Kind>().NameOf(static_cast<int>(QuestKind)));
    const Ref<Sprite> icon = item.data ? item.data->Icon() : nullptr;
    return Info{this, TaskWithItem(key, item.data), Progress(), item.count, icon, GetItemHint(item.data)};
}

// An entity set in the data takes precedence. Spend has no other target, since a producer would
// yield the item, not use it up.
void QuestLogicCollect::Show() {
    if (shownEntity) return ExShow::ShowObject(OwnerActions(), *shownEntity);
    if (QuestKind != Kind::Spend) ExItems::ShowProducerDefault(item.data);
}

std::string QuestLogicCollect::Autoname() const { return "Collect: " + (item.data ? item.data->Name() : "null"); }

Shared<JsonObject> QuestLogicCollect::Serialize() const {
    const Shared<JsonObject> saved = QuestLogic::Serialize();
    // Kinds that aren't counted take their progress from the inventory, so there is nothing to
    // save for them.
    if (IsCounted()) saved->Set("p", progress);
    return saved;
}

void QuestLogicCollect::Deserialize(const Shared<JsonObject>& saved) {
    QuestLogic::Deserialize(saved);
    // A save without an amount is from a version in which this objective was of the kind Store.
    const bool wasStored = saved && QuestKind == Kind::Collect && saved->Get("p").IsNone();
    // In that case the owned amount becomes the starting count: a player with 7 of 10 goes on from
    // 7. This reads PlayerItems, so the inventory has to be available before the quest is
    // restored.
    progress = wasStored ? CountOwned(item.ID()) : ReadAmount(saved, "p");
}

// QuestLogicCollectMoney ----------------------------------------------------------------------------------------------

void ObjectiveMoney::Describe(TypeBuilder<ObjectiveMoney>& type) {
    type.Base<Objective>().Field("Koef", &ObjectiveMoney::Koef);
}

// Sizes the goal by what the player's producers yield in one round. With two producers giving 30
// and 45 and a Koef of 2, the sum of 75 becomes 150, which is rounded up to a full hundred, 200,
// and ClickCount is 2 * 2 = 4. Without producers both are 0, and the objective completes as soon
// as it starts.
void ObjectiveMoney::Generate(const Ref<ItemData>& currency) {
    const std::vector<Ref<EntityProducer>> producers = ProducersOf(currency);
    double yield = 0;
    for (const Ref<EntityProducer>& producer : producers) yield += RecipeOf(*producer, currency)->Item.count;
    Progress = 0;
    Required = std::ceil(yield * Koef * 0.01f) * 100;
    ClickCount = static_cast<int>(std::ceil(Koef * static_cast<float>(producers.size())));
}

Shared<JsonObject> ObjectiveMoney::Serialize() const {
    const Shared<JsonObject> saved = Objective::Serialize();
    saved->Set("p", Progress);
    saved->Set("m", Required);
    saved->Set("c", ClickCount);
    return saved;
}

void ObjectiveMoney::Deserialize(const Shared<JsonObject>& saved) {
    Objective::Deserialize(saved);
    Progress = ReadAmount(saved, "p");
    Required = ReadAmount(saved, "m");
    ClickCount = JSONHelper::Get(saved, "c", -1);
    // A missing count reads as -1, and like a saved 0 it is estimated again below.
    if (ClickCount > 0) return;
    // The currency isn't known here, so this counts the producers of all items. With 5 of them and
    // a Koef of 0.5, the result is 2.5 rounded up to 3.
    const size_t producers = PlayerEntities::Current()->FindAll<EntityProducer>().size();
    ClickCount = static_cast<int>(std::ceil(Koef * static_cast<float>(producers)));
}

void QuestLogicCollectMoney::Describe(TypeBuilder<QuestLogicCollectMoney>& type) {
    type.Base<QuestLogicOf<ObjectiveMoney>>()
        .Constant("Name", "Quests/CollectByRecipe")
        .Constant("Description",
                  "Игрок должен иметь на счету определенное количество предметов чтобы завершить данный квест.")
        .Field("ItemType", &QuestLogicCollectMoney::ItemType)
        .Field("RewardPerClick", &QuestLogicCollectMoney::RewardPerClick);
}

void QuestLogicCollectMoney::OnGenerate() {
    if (Obj() != nullptr) Obj()->Generate(ItemType);
}

void QuestLogicCollectMoney::OnObjectiveStart() {
    // Returns before subscribing, so a goal that is already reached is reported only once.
    if (Obj()->Progress >= Obj()->Required) return Complete();
    Listen(PlayerItems::Current()->ItemsUpdatedEvent, [this](int id, double change) {
        // Only income counts. Spending the currency doesn't take progress away, unlike in
        // objectives that compare the owned amount.
        if (change < 0 || id != ItemType->ID()) return;
        Obj()->Progress += change;
        ReportProgress(Obj()->Progress >= Obj()->Required);
    });
}

// The number of collections expected for the goal serves as the cost, and GetBonusReward scales
// the reward by the same number. Before generation the cost is a negative marker.
int QuestLogicCollectMoney::GetCost() const {
    constexpr int NotGenerated = -100;
    return Obj() != nullptr ? Obj()->ClickCount : NotGenerated;
}

ItemList QuestLogicCollectMoney::GetBonusReward() {
    return Obj() != nullptr ? Scaled(RewardPerClick, Obj()->ClickCount) : ItemList();
}

// Can be called before generation, when it shows a placeholder goal and no progress.
std::optional<QuestLogic::Info> QuestLogicCollectMoney::GetObjectivesInfo() {
    constexpr double GoalBeforeGeneration = 500;
    const double goal = Obj() != nullptr ? Obj()->Required : GoalBeforeGeneration;
    const std::string& name = ItemType->Name();
    return Info{this,
                Language::Get("QuestMoneyCollect", {ExLocalization::CapitalLocalize(name), ShortenNumber(goal)}),
                Obj() != nullptr ? Obj()->Progress : 0,
                goal,
                ItemType->Icon(),
                ExItemDescription::GetDecription(*ItemType, ItemDescription::Type::info).text};
}

// Leads a player without a fitting producer to the shop. Otherwise it points at a producer, and if
// none is ready yet, a short message says so as well.
void QuestLogicCollectMoney::Show() {
    if (!OwnerActions()) return;
    const std::vector<Ref<EntityProducer>> producers = ProducersOf(ItemType);
    if (producers.empty()) return GUIController::ShowShop();
    if (!ShowReadyFirst(OwnerActions(), producers)) SoaringText::Show(Language::Get("QuestMoneyNoTargets"), 2.5f);
}

// QuestLogicGetDrop ---------------------------------------------------------------------------------------------------

void QuestLogicGetDrop_Objective::Describe(TypeBuilder<QuestLogicGetDrop_Objective>& type) {
    type.Base<Objective>().Field("Koef", &QuestLogicGetDrop_Objective::Koef);
}

// Creates a single coin as the target if none was generated or loaded, so callers always get a
// valid reference.
Item& QuestLogicGetDrop_Objective::Target() {
    if (!target) target = MakeShared<Item>(Item::Coin(), 1);
    return *target;
}

void QuestLogicGetDrop_Objective::Generate(const Ref<ItemData>& item) {
    constexpr float CollectionsPerDrop = 10;
    // Rounds up, so a Koef of 25 asks for 25 / 10 = 2.5, that is 3 pieces. A null item leaves the
    // earlier target in place.
    if (item) target = MakeShared<Item>(item, std::ceil(Koef / CollectionsPerDrop));
}

Shared<JsonObject> QuestLogicGetDrop_Objective::Serialize() const {
    const Shared<JsonObject> saved = Objective::Serialize();
    // Repeats the default of Target(), which this const method can't call because it may create
    // the item.
    saved->Set("i", target ? target->Serialize() : Item(Item::Coin(), 1).Serialize());
    return saved;
}

void QuestLogicGetDrop_Objective::Deserialize(const Shared<JsonObject>& saved) {
    Objective::Deserialize(saved);
    target = MakeShared<Item>(JSONHelper::GetRecord(saved, "i"));
}

void QuestLogicGetDrop::ItemLevelInfo::Describe(TypeBuilder<ItemLevelInfo>& type) {
    type.Field("Item", &ItemLevelInfo::Item).Field("MinLevel", &ItemLevelInfo::MinLevel);
}

void QuestLogicGetDrop::Describe(TypeBuilder<QuestLogicGetDrop>& type) {
    type.Base<QuestLogicOf<QuestLogicGetDrop_Objective>>()
        .Constant("Name", "Quests/GetDrop")
        .Constant("Description",
                  "Получить предмет определенного типа. Количество генерируется относительно шанса случайного дропа с "
                  "непремиум зданий.")
        .Field("PossibleItems", &QuestLogicGetDrop::PossibleItems)
        .Field("RewardPerItem", &QuestLogicGetDrop::RewardPerItem);
}

// Picks at random among the items whose MinLevel the player has reached. If there are none,
// nothing is generated and Target() falls back to its coin.
void QuestLogicGetDrop::OnGenerate() {
    std::vector<Ref<ItemData>> candidates;
    for (const ItemLevelInfo& possible : PossibleItems) {
        if (possible.MinLevel <= Player::Current()->Level()) candidates.push_back(possible.Item);
    }
    if (Obj() != nullptr && !candidates.empty()) Obj()->Generate(Random::Shared().Pick(candidates));
}

bool QuestLogicGetDrop::ShouldAbandon() {
    // Catches a restored target whose item has no data, or whose amount asks for nothing.
    // OnOwnerEnd uses the same test before it removes items.
    return Obj() != nullptr && (!Obj()->Target().Data() || Obj()->Target().Count() <= 0);
}

// Looks at the inventory on each call and remembers nothing, so the objective is no longer met
// once the item has been spent.
bool QuestLogicGetDrop::IsMet() const { return PlayerItems::Current()->CanRemoveItem(Obj()->Target()); }

void QuestLogicGetDrop::OnObjectiveStart() {
    // Subscribes even if the goal is met already, because a later loss of the item has to be
    // reported too.
    ListenDuringAct(PlayerItems::Current()->ItemsUpdatedEvent, [this](int id) {
        if (id == Obj()->Target().ID()) ReportProgress(IsMet());
    });
    if (IsMet()) Complete();
}

// Takes the items when the owner ends, not when the objective is met, so the player holds them
// until then.
void QuestLogicGetDrop::OnOwnerEnd() {
    if (Obj() != nullptr && !ShouldAbandon()) PlayerItems::Current()->RemoveItem(Obj()->Target());
}

ItemList QuestLogicGetDrop::GetBonusReward() {
    return Obj() != nullptr ? Scaled(RewardPerItem, Obj()->Target().Count()) : ItemList();
}

std::optional<QuestLogic::Info> QuestLogicGetDrop::GetObjectivesInfo() {
    if (Obj() == nullptr) return Info{this, Language::Get("QuestGetDrop")};
    const Item& target = Obj()->Target();
    return Info{.Owner = this,
                .Text = TaskWithItem("QuestGetDrop", target.Data()),
                .progress = CountOwned(target.ID()),
                .MaxProgress = target.Count(),
                .Hint = Language::Get("QuestGetDrop_hint")};
}

// QuestLogicGetRandomDrop ---------------------------------------------------------------------------------------------

void QuestLogicGetRandomDrop::Describe(TypeBuilder<QuestLogicGetRandomDrop>& type) {
    type.Base<QuestLogic>()
        .Constant("Name", "Quests/GetRandomDrop")
        .Constant("Description",
                  "Требуется собрать определенное количество предметов, которые становятся случайным дропом со зданий "
                  "пока квест активен.")
        .Field("ItemToGet", &QuestLogicGetRandomDrop::ItemToGet)
        .Field("DropChance", &QuestLogicGetRandomDrop::DropChance);
}

// Once found, the item may be used before the reward is taken.
bool QuestLogicGetRandomDrop::IsMet() {
    isFound = isFound || CountOwned(ItemToGet.ID()) >= ItemToGet.count;
    return isFound;
}

void QuestLogicGetRandomDrop::OnQuestBegin() {
    ListenDuringQuest(EntityProducer::OnCollect, [this] {
        // Rolls once per collection until the goal has been met. With a DropChance of 0.2, a roll
        // of 0.15 gives an item and one of 0.5 doesn't.
        if (IsMet() || Random::Shared().Unit() > DropChance) return;
        // Progress isn't reported here, as the item update reaches the listener below.
        PlayerItems::Current()->AddItem(ItemToGet.ID(), 1, nullptr, ProcessMethod::NoCheck);
    });
    // The item may also come from elsewhere, such as a reward.
    ListenDuringQuest(PlayerItems::Current()->ItemsUpdatedEvent, [this](int id) {
        if (id == ItemToGet.ID()) ReportProgress(IsMet());
    });
}

void QuestLogicGetRandomDrop::OnObjectiveStart() {
    if (IsMet()) Complete();
}

// Once the goal has been met, the full amount is shown even if some of the items have been used
// since.
std::optional<QuestLogic::Info> QuestLogicGetRandomDrop::GetObjectivesInfo() {
    return Info{this,
                Language::Get("QuestGetRandomDrop") + ": " + ExLocalization::Localize(ItemToGet.data->Name()),
                isFound ? ItemToGet.count : CountOwned(ItemToGet.ID()),
                ItemToGet.count,
                ItemToGet.data->Icon(),
                Language::Get("QuestGetRandomDrop_hint")};
}

// Any producer will do as a target, since a collection from any of them can yield the drop.
void QuestLogicGetRandomDrop::Show() { ShowReadyFirst({}, PlayerEntities::Current()->FindAll<EntityProducer>()); }

Shared<JsonObject> QuestLogicGetRandomDrop::Serialize() const {
    const Shared<JsonObject> saved = QuestLogic::Serialize();
    // Only the flag is saved. The amount found so far is read from the inventory, but the flag
    // can't be recovered from it once the items are used.
    saved->Set("c", isFound);
    return saved;
}

void QuestLogicGetRandomDrop::Deserialize(const Shared<JsonObject>& saved) {
    QuestLogic::Deserialize(saved);
    isFound = JSONHelper::Get(saved, "c", false);
}

}  // namespace Tolvar::SDK
