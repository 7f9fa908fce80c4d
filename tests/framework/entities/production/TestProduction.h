/*
 * Sets up a town for production tests, with item storages, an empty profile, gem prices and six
 * producer records. A test gets an entity from Build or BuildJobs, changes its jobs or the current
 * inventory, and moves time on with Wait.
 */
#pragma once

#include "entities/production/ComponentJobQueue.h"
#include "entities/production/EntityFarm.h"
#include "entities/production/EntityProducer.h"
#include "entities/TestEntities.h"
#include "items/inventory/PlayerItems.h"
#include "items/payment/Payment.h"

namespace Tolvar::SDK {

/// A town with producers, and a barn that has room for 30 goods.
class TestProduction : public TestEntities {
public:
    // The order matters: the storages are filled in before InitCacheForced, and the profile is
    // loaded after both. The barn also takes items without a tag.
    explicit TestProduction(void (*registerOthers)() = nullptr) : TestEntities(Producers, registerOthers) {
        Fill(Items(), R"({"storages": [
            {"storageName": "purse"},
            {"storageName": "barn", "filters": [{"categoryFilter": ["goods"], "includeUntagged": true}],
             "defaultSize": {"valueBase": 30}}]})");
        Items().InitCacheForced();
        Load({});
        // With these prices 60 seconds cost 2 gems, and 1000 coins cost 1.
        Fill(SceneObject::Create("pricing").Add<GamePricing>(),
             R"({"timeToGems": {"60": 2}, "coinToGems": {"1000": 1}})");
    }

    static PlayerItems& Items() { return *PlayerItems::Current(); }
    static const Ref<ItemData>& Kind(std::string_view item) { return TestItems::Record(item); }
    static int ID(std::string_view item) { return Kind(item)->ID(); }
    static double Count(std::string_view item) { return Items().ItemCount(ID(item)); }
    // NoCheck lets the count go past the barn's 30, so a test can overfill it.
    static void Give(std::string_view item, double count) {
        Items().AddItem(ID(item), count, nullptr, ProcessMethod::NoCheck);
    }
    /// Creates an entity and its view.
    template<class T = EntityProducer>
    T& Build(std::string_view record) {
        // Frames run before the entity is handed out, so that its view can be made. The cast is to
        // a reference: a record whose behaviour is not a T throws std::bad_cast instead of giving
        // null.
        EntityBase& made = Make(record);
        Step(3);
        return dynamic_cast<T&>(made);
    }
    // The entity needs a JOB component, as the result is a reference.
    static ComponentJobQueueData& JobsOf(const EntityBase& entity) { return *entity.GetData<ComponentJobQueueData>(); }
    ComponentJobQueueData& BuildJobs(std::string_view record) { return JobsOf(Build(record)); }

    /// Advances the clock by `seconds` and lets the game process it.
    void Wait(int seconds) {
        // The clock jumps first. A frame of length 0 then meets the new time, and one of length 1
        // follows.
        PassTime(seconds);
        Step(1, 0);
        Step(1, 1);
    }

    /// Formats drops as "bread 1, wood 2".
    static std::string Names(const std::vector<Shared<EntityDrop>>& drops) {
        std::string names;
        for (const Shared<EntityDrop>& drop : drops) {
            names += fmt::format("{}{} {}", names.empty() ? "" : ", ", drop->ToItem()->Name(), drop->Count);
        }
        return names;
    }

private:
    // The settings apply unless a record names its own behaviour, as workshop, house and field do.
    // Only bakery and field have a view. The bakery alone has more slots at most than at first, 4
    // against 2, and the oven alone has a bonus. In "items#cake 2" the number is the count, so one
    // such job gives two cakes.
    static constexpr const char* Producers = R"({
        "buildings/": {
            "settings": {"category": "buildings", "behaviour": "EntityProducer"},
            "bakery": {"id": 1, "view": "views/house", "components": {"JOB": {
                "recipeList": [{"item": "items#bread", "components": ["items#wood 2"], "time": 60},
                               {"item": "items#cake 2", "components": ["items#bread", "items#axe"], "time": 100}],
                "queueSlotsBasic": 2, "queueSlotsMax": 4}}},
            "oven": {"id": 2, "components": {"JOB": {
                "recipeList": [{"item": "items#bread", "time": 10}, {"item": "items#plan", "time": -1}],
                "queueSlotsBasic": 3, "queueSlotsMax": 3,
                "useBonusTime": true, "bonusTime": 30, "bonus": "items#candy 5"}}},
            "stall": {"id": 3, "components": {"JOB": {"recipeList": [{"item": "items#cake", "time": 10}]}}},
            "workshop": {"id": 4, "behaviour": {"type": "EntityBusiness"}, "components": {"JOB": {
                "recipeList": [{"item": "items#axe", "time": 10}], "queueSlotsBasic": 2, "queueSlotsMax": 2}}},
            "house": {"id": 5, "behaviour": {"type": "EntityHouse"}, "components": {"JOB": {
                "recipeList": [{"item": "items#coin 7", "components": ["items#bread"], "time": 10}],
                "queueSlotsBasic": 1, "queueSlotsMax": 1}}},
            "field": {"id": 6, "view": "views/house", "behaviour": {"type": "EntityFarm"}, "components": {"JOB": {
                "recipeList": [{"item": "items#wood 2", "components": ["items#wood"], "time": 10},
                               {"item": "items#bread", "components": ["items#wood"], "time": 10}],
                "queueSlotsBasic": 1, "queueSlotsMax": 1}}}
        }
    })";
};

}  // namespace Tolvar::SDK
