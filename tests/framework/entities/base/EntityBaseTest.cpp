/*
 * Follows an entity through its life in the registry: its states, a change of record, its
 * completion and its end. Most tests make a house, listen to its events and compare what was
 * heard, because the order of the events is part of the promise. A Ref to something destroyed
 * reads as empty, which is how the tests see that an object has gone.
 */
#include "entities/base/EntityBase.h"

#include "entities/components/TestHeating.h"
#include "entities/TestEntities.h"

namespace Tolvar::SDK {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// Setting the state it already has is not swallowed: the event and the component's data both hear
// it twice.
TEST(EntityBase, TellsEachStateAlsoTheSameAgain) {
    TestEntities town(TestEntities::Records, RegisterHeating);
    EntityBase& house = town.Make("house");
    std::vector<EntityState> heard;
    house.OnStateChangedEvent.Add(&house, [&](EntityBase&, EntityState state) { heard.push_back(state); });
    house.StateChange(EntityState::IDLE);
    house.StateChange(EntityState::IDLE);
    EXPECT_THAT(heard, ElementsAre(EntityState::IDLE, EntityState::IDLE));
    EXPECT_EQ(house.GetData<ComponentHeatingData>()->states, heard);
}

// The registry finds the house under its present record, but it is saved with the id of its own
// one, 1 and not the mill's 2. Setting the record it already has raises no event.
TEST(EntityBase, HasAnotherRecordForAWhile) {
    TestEntities town;
    EntityBase& house = town.Make("house");
    std::vector<std::string> changes;
    EntityBase::OnEntityDataChanged.Add(&house, [&](const EntityBase::DataChange& change) {
        changes.push_back(change.previous.Name() + " " + change.next.Name());
    });
    house.SetEntityData(town.Record("house"));
    house.SetEntityData(town.Record("mill"));
    EXPECT_EQ(town.Registry().GetEntity(*town.Record("mill")), &house);
    EXPECT_EQ(house.Serialize()->Get("sId"), Value(1));
    house.SetEntityData(town.Record("house"));
    EXPECT_THAT(changes, ElementsAre("house mill", "mill house"));
    EXPECT_THAT(town.Registry().GetEntities(*town.Record("mill")), IsEmpty());
}

// The first true raises both events, completion first. The repeated true raises neither, and going
// back to false raises only the change.
TEST(EntityBase, RaisesCompletionBeforeItsChange) {
    TestEntities town;
    EntityBase& house = town.Make("house", {}, {.isComplete = false});
    std::string heard;
    EntityBase::OnComplete.Add(&house, [&] { heard += "complete "; });
    EntityBase::OnIsCompleteChanged.Add(&house, [&] { heard += "changed "; });
    house.SetComplete(true);
    house.SetComplete(true);
    house.SetComplete(false);
    EXPECT_EQ(heard, "complete changed changed ");
}

TEST(EntityBase, LeavesTheRegistryBeforeAnybodyHearsOfItsEnd) {
    TestEntities town(TestEntities::Records, RegisterHeating);
    const Ref house = &town.Make("house");
    house->ViewObjectCreate();
    const Ref view = house->ViewObject();
    const Ref heating = house->GetData<ComponentHeatingData>();
    // Starts at 1, so that the 0 below also proves that the listener was called.
    size_t left = 1;
    EntityBase::OnEntityDestroy.Add(&town.Get(), [&] { left = town.Registry().GetEntities().size(); });

    // The view is to stay behind, but it must forget its entity. The component list is empty at
    // once, while the component's data goes only within the next frames.
    house->Destroy({.removeView = false});
    EXPECT_EQ(left, 0u);
    EXPECT_FALSE(house);
    EXPECT_THAT(ComponentsManager::GetComponent<ComponentHeating>().Objects(), IsEmpty());
    town.Step(2);
    EXPECT_FALSE(heating);
    ASSERT_TRUE(view) << "it was to be left behind";
    EXPECT_FALSE(view->Entity());
    // Nobody else removes a view that was left behind, so the test does it and then expects an
    // empty log.
    view->GetObject().Destroy();
    town.Step();
    EXPECT_EQ(town.TakeLog(), "");
}

TEST(EntityBase, GoesAlsoWhenSomebodyFailsOverIt) {
    TestEntities town(TestEntities::Records, RegisterHeating);
    const Ref house = &town.Make("house");
    house->ViewObjectCreate();
    const Ref view = house->ViewObject();
    // A listener that throws must not stop the rest of the destruction: entity, view and component
    // entry still go, and the error is logged.
    house->OnThisEntityDestroy.Add(&town.Get(), [] { throw std::runtime_error("It was mine!"); });
    house->Destroy();
    town.Step(2, 1);
    EXPECT_FALSE(house);
    EXPECT_FALSE(view);
    EXPECT_THAT(ComponentsManager::GetComponent<ComponentHeating>().Objects(), IsEmpty());
    EXPECT_THAT(town.TakeLog(), HasSubstr("It was mine!"));
}

TEST(EntityBase, IsNothingWithoutARecord) {
    const TestEntities town;
    EXPECT_FALSE(EntityBase::Create(nullptr, {}));
    EXPECT_THAT(town.Registry().GetEntities(), IsEmpty());
}

}  // namespace
}  // namespace Tolvar::SDK
