/*
 * Turns game events into achievement progress. A condition's Begin subscribes handlers through
 * Listen, and a handler filters its event before it calls Complete, or CompleteWith with an
 * amount. Two classes differ: the day count makes a delayed call instead of listening, and the
 * count of placed entities is worked out in End. Conditions whose IsIncremental returns false
 * report a total, the others an amount to add. The Describe methods give each class its name and
 * description and register the lists that it filters by.
 */
#include "progression/achievements/AchievementConditionKinds.h"

#include "core/runtime/Delay.h"
#include "entities/building/EntityBuilder.h"
#include "entities/population/Population.h"
#include "entities/production/ComponentJobQueue.h"
#include "entities/production/EntityProducer.h"
#include "entities/registry/PlayerEntities.h"
#include "entities/shop/ComponentShop.h"
#include "items/tasks/Tasks.h"

namespace Tolvar::SDK {

void AchievementConditionEmpty::Describe(TypeBuilder<AchievementConditionEmpty>& type) {
    type.Base<TutorialCondition>()
        .Constant("Name", "Achievements/Empty")
        .Constant("Description", "Пустое условие для внешнего воздействия.");
}

// Buildings -----------------------------------------------------------------------------------------------------------

void AchievementConditionBuild::Describe(TypeBuilder<AchievementConditionBuild>& type) {
    type.Base<WithEntityFilter>()
        .Constant("Name", "Achievements/Build")
        .Constant("Description", "Построить необходимые сущности для выполнения условия достижения.");
}

// The event carries a flag as well as the entity, and an entity reported with the flag unset
// doesn't complete the condition.
void AchievementConditionBuild::Begin() {
    Listen(EntityBuilder::OnGlobalBuilt, [this](EntityBase& entity, bool isBuilt) {
        if (isBuilt && IsListed(entity)) Complete();
    });
}

void AchievementConditionBuyEntity::Describe(TypeBuilder<AchievementConditionBuyEntity>& type) {
    type.Base<WithEntityFilter>()
        .Constant("Name", "Achievements/BuyEntity")
        .Constant("Description", "Купить необходимые сущности для выполнения условия достижения.");
}

// The handler passes no amount. It only signals that a listed entity was placed, and End works out
// the number from the registry.
void AchievementConditionBuyEntity::Begin() {
    Listen(EntityBuilder::OnGlobalConfirm, [this](EntityBase& entity, bool isPlaced) {
        if (isPlaced && IsListed(entity)) Complete();
    });
}

void AchievementConditionBuyEntity::End() {
    const Ref<PlayerEntities>& registry = PlayerEntities::Current();
    // Without a registry there is nothing to count, and Steps keeps the value it had.
    if (!registry) return;
    // Temporary entities are left out. Whether construction is finished isn't asked, so a listed
    // building counts as soon as it is in the registry.
    const auto counts = [this](const Shared<EntityBase>& each) { return !each->IsTemporary() && IsListed(*each); };
    // This assigns rather than adds, so a repeated End can't count an entity twice. With four
    // listed entities in the registry, one of them temporary, Steps becomes 3.
    Steps = static_cast<int>(std::ranges::count_if(registry->GetEntities(), counts));
}

void AchievementConditionBuy::Describe(TypeBuilder<AchievementConditionBuy>& type) {
    type.Base<WithEntityFilter>()
        .Constant("Name", "Achievements/Buy")
        .Constant("Description", "Купить необходимые сущности для выполнения условия достижения.");
}

// A matching purchase is one step whatever it cost. AchievementConditionSpent listens to the same
// event but passes the price.
void AchievementConditionBuy::Begin() {
    Listen(EntityBuilder::OnGlobalPurchased, [this](EntityBase& entity) {
        if (IsOwnMatch(entity)) CompleteWith(1);
    });
}

void AchievementConditionSpent::Describe(TypeBuilder<AchievementConditionSpent>& type) {
    type.Base<WithEntityFilter>()
        .Constant("Name", "Achievements/Spent")
        .Constant("Description", "Потратить монеты на необходимые сущности для выполнения условия достижения.");
}

void AchievementConditionSpent::Begin() {
    Listen(EntityBuilder::OnGlobalPurchased, [this](EntityBase& entity) {
        if (!IsOwnMatch(entity)) return;
        // The price comes from the shop data in the entity's record. An entity without such data
        // has no price and adds 0, while one priced at 250 adds 250 in a single call.
        const Ref<ComponentShopData> shop = entity.EntityData().GetData<ComponentShopData>();
        CompleteWith(shop ? shop->GetPrice()->Count() : 0);
    });
}

// Items and production ------------------------------------------------------------------------------------------------

void AchievementConditionCollect::Describe(TypeBuilder<AchievementConditionCollect>& type) {
    type.Base<AchievementCondition>()
        .Constant("Name", "Achievements/Collect")
        .Constant("Description", "Собрать необходимые предметы для выполнения условия достижения.")
        .Field("items", &AchievementConditionCollect::items);
}

void AchievementConditionCollect::Begin() {
    // The subscription is to the items of the player who is current when Begin runs, so that
    // object must exist by then.
    Listen(PlayerItems::Current()->ItemsUpdatedEvent, [this](int id, double change) {
        const auto isChanged = [id](const Ref<ItemData>& item) { return item && item->ID() == id; };
        // Items that are spent arrive as a negative change and are ignored, so progress doesn't
        // fall when the player uses them up. A change of 5 adds 5; a change of -3 does nothing.
        // Empty references in the list are passed over by isChanged.
        if (change >= 0 && std::ranges::any_of(items, isChanged)) CompleteWith(change);
    });
}

void AchievementConditionCollectFrom::Describe(TypeBuilder<AchievementConditionCollectFrom>& type) {
    type.Base<WithEntityFilter>()
        .Constant("Name", "Achievements/CollectFrom")
        .Constant("Description",
                  "Собрать необходимые предметы из заданного источника для выполнения условия достижения.")
        .Field("items", &AchievementConditionCollectFrom::items);
}

// Drops are counted as they leave the producer, so that those that a full storage refuses don't count.
void AchievementConditionCollectFrom::Begin() {
    AchievementCondition::Begin();
    // The two handlers work as a pair through Steps: this one adds a step for each matching claim,
    // and the next one completes the condition once for all of them.
    Listen(ComponentJobQueueData::OnGlobalDropClaimed, [this](const DropClaim& claim) {
        const bool isWanted = items.empty() || items.front() == claim.drop.AsItem();
        // The claimed drop is looked for by address among those the producer still holds, so
        // another drop of the same item isn't mistaken for it. While it is still there, the claim
        // adds no step.
        const bool isUsedUp = std::ranges::count(claim.jobs.GetDrop(), &claim.drop, &Shared<EntityDrop>::Get) == 0;
        if (isWanted && isUsedUp && IsListed(*claim.jobs.Entity())) ++Steps;
    });
    // This handler isn't told which producer was collected from. The test of Steps keeps a
    // collection without a matching drop from completing the condition. After three matching
    // claims Steps is 3 and Complete is called once.
    Listen(EntityProducer::OnCollect, [this] {
        if (Steps > 0) Complete();
    });
}

void AchievementConditionStartProduce::Describe(TypeBuilder<AchievementConditionStartProduce>& type) {
    type.Base<WithEntityFilter>()
        .Constant("Name", "Achievements/StartProduce")
        .Constant("Description", "Запуск производства.");
}

// EntityProducer::OnStart doesn't serve here: it is raised again whenever the view of a working producer is enabled, as
// after each load.
void AchievementConditionStartProduce::Begin() {
    Listen(ComponentJobQueueData::OnGlobalProduceEnqueue, [this](ComponentJobQueueData& jobs) {
        // The queue's entity need not be an EntityProducer. The cast then gives null and the job
        // is ignored.
        const auto* producer = dynamic_cast<const EntityProducer*>(jobs.Entity().Get());
        if (producer != nullptr && IsOwnMatch(*producer)) CompleteWith(1);
    });
}

// The player ----------------------------------------------------------------------------------------------------------

void AchievementConditionFulfill::Describe(TypeBuilder<AchievementConditionFulfill>& type) {
    type.Base<TutorialCondition>()
        .Constant("Name", "Achievements/Fulfill")
        .Constant("Description", "Выполнить необходимые задачи для выполнения условия достижения.")
        .Field("categories", &AchievementConditionFulfill::categories)
        .Field("tasks", &AchievementConditionFulfill::tasks);
}

void AchievementConditionFulfill::Begin() {
    Listen(Tasks::OnGlobalQuestComplete, [this](Tasks&, QuestInfo& task) {
        // The task is traced to the record that generated it by its OwnerID. A task without a
        // generator can match neither list.
        const Ref<TaskData> generator = TaskDatabase::GetGenerator(task.OwnerID);
        if (!generator) return;
        // Categories are compared by hash, not by text. A match in either list is enough, and with
        // both lists empty nothing completes the condition.
        const bool hasCategory = std::ranges::count(categories, generator->Category(), &StringHashed::Hash) > 0;
        if (hasCategory || std::ranges::count(tasks, generator) > 0) Complete();
    });
}

void AchievementConditionNextDay::Describe(TypeBuilder<AchievementConditionNextDay>& type) {
    type.Base<AchievementCondition>()
        .Constant("Name", "Achievements/NextDay")
        .Constant("Description", "Количество дней в игре для выполнения условия достижения.");
}

void AchievementConditionNextDay::Begin() {
    constexpr double Wait = 2;
    // The last argument ties the pending call to this condition, and End cancels it by the same
    // pointer.
    Delay::CallIn(Bind<&AchievementConditionNextDay::CountDays>(this), Wait, this);
}

// Passes the whole number of days, not the days since the last call: on day 12 the value is 12.
void AchievementConditionNextDay::CountDays() { CompleteWith(Player::Current()->DaysPlayed()); }

// Without this, a condition that ends within the wait would still get its CountDays call.
void AchievementConditionNextDay::End() { Delay::CancelCallIn(this); }

void AchievementConditionPopulation::Describe(TypeBuilder<AchievementConditionPopulation>& type) {
    type.Base<AchievementCondition>()
        .Constant("Name", "Achievements/Population")
        .Constant("Description", "Выполнить необходимые задачи для выполнения условия достижения.");
}

void AchievementConditionPopulation::Begin() {
    // The event is global, so the handler must drop changes in the population of any player but
    // the current one. What it passes on is the full value, not the difference.
    Listen(Population::OnValuesGlobalChanged, [this](Population& population) {
        if (population.GetPlayer() == Player::Current()) CompleteWith(population.Value());
    });
}

}  // namespace Tolvar::SDK
