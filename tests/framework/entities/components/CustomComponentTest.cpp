/*
 * Exercises components that are attached to an entity at run time: adding and removing them, one
 * for each exact class, and saving and loading them with their entity. Two test classes, one
 * derived from the other, show how classes are told apart. The built-in lock and the busy mark of
 * citizen targets are tried as well, the first saved nowhere here and the second gone after a
 * load.
 */
#include "entities/components/CustomComponent.h"

#include "entities/components/CCOutLock.h"
#include "entities/components/CustomComponentsController.h"
#include "entities/TestEntities.h"

namespace Tolvar::SDK {
namespace {

/// A wreath on the door.
class Wreath : public CustomComponent {
public:
    static void Describe(TypeBuilder<Wreath>& type) {
        type.Name("Wreath").Base<CustomComponent>().Field("flowers", &Wreath::flowers);
    }
    void Init(EntityBase& entity) override {
        CustomComponent::Init(entity);
        // Keeps the value that was there when Init ran, which tells a test whether saved fields
        // were read before it or after it.
        flowersAtInit = flowers;
    }
    int flowers = 1, flowersAtInit = 0;
};
// Adds nothing but a type of its own, so that lookups by exact class can be told from lookups that
// accept a derived one.
class LargeWreath final : public Wreath {
public:
    static void Describe(TypeBuilder<LargeWreath>& type) { type.Name("LargeWreath").Base<Wreath>(); }
};

using Controller = CustomComponentsController;

void RegisterWreaths() {
    Type::Register<Wreath>();
    Type::Register<LargeWreath>();
}

TEST(CustomComponent, IsThereOnceForEachClass) {
    TestEntities town(TestEntities::Records, RegisterWreaths);
    EntityBase& house = town.Make("house");
    const auto first = MakeShared<Wreath>();
    EXPECT_TRUE(Controller::AddComponent(house, first));
    // A second object of the same class is refused, whereas the derived class in the next line
    // counts as another one.
    EXPECT_FALSE(Controller::AddComponent(house, MakeShared<Wreath>()));
    EXPECT_TRUE(Controller::AddComponent(house, MakeShared<LargeWreath>()));
    EXPECT_EQ(Controller::GetCustomComponent<Wreath>(house), first.Get());
    EXPECT_EQ(first->Owner(), &house);

    // Takes away just the exact class and leaves LargeWreath in place. The test still holds the
    // removed object and can ask for its state.
    EXPECT_TRUE(Controller::RemoveComponent<Wreath>(house));
    EXPECT_FALSE(first->IsInitialized());
    EXPECT_TRUE(Controller::GetCustomComponent<LargeWreath>(house));
    // Removing what isn't there gives false and, as the empty log shows, no complaint; the same
    // goes for the refused duplicate.
    EXPECT_FALSE(Controller::RemoveComponent<CCOutLock>(house));
    EXPECT_EQ(town.TakeLog(), "");
}

TEST(CustomComponent, IsSavedWithItsEntity) {
    TestEntities town(TestEntities::Records, RegisterWreaths);
    EntityBase& house = town.Make("house");
    // An entity without such components writes no "cc" at all.
    EXPECT_TRUE(house.Serialize()->Get("cc").IsNone());
    const auto wreath = MakeShared<Wreath>();
    // Differs from the default of 1, so finding 12 after the reload proves that it was read.
    wreath->flowers = 12;
    Controller::AddComponent(house, wreath);
    const EntityID id = house.GetEntityID();
    town.Reload();
    const Ref<EntityBase> again = town.Registry().GetEntityByID(id);
    ASSERT_TRUE(again && Controller::GetCustomComponent<Wreath>(*again));
    EXPECT_EQ(Controller::GetCustomComponent<Wreath>(*again)->flowers, 12);
    EXPECT_TRUE(Controller::GetCustomComponent<Wreath>(*again)->IsInitialized());
}

TEST(CCOutLock, LocksForOnePurpose) {
    TestEntities town;
    EntityBase& house = town.Make("house");
    // A reason pairs an object with a predicate that says which keys it locks, here "lock" alone.
    const CCOutLock::Reason reason(&house, [](const std::string& key) { return key == "lock"; });
    CCOutLockController::AddLock(house, reason);
    EXPECT_FALSE(CCOutLockController::IsLocked(house)) << "it can't be locked";

    Controller::AddComponent(house, MakeShared<CCOutLock>());
    int shown = 0;
    // Bound after the component was added, so that addition isn't counted. One AddLock and one
    // RemoveLock follow, and four announcements are expected from then on.
    house.OnStateChangedEvent.Add(&house, [&] { ++shown; });
    EXPECT_FALSE(CCOutLockController::IsLocked(house));
    CCOutLockController::AddLock(house, reason);
    // The predicate itself would turn this key down, so the blank isn't simply put to it as it
    // stands; "upgrade" gets the predicate's no.
    EXPECT_TRUE(CCOutLockController::IsLocked(house, " "));
    EXPECT_FALSE(CCOutLockController::IsLocked(house, "upgrade"));
    CCOutLockController::RemoveLock(house, reason);
    EXPECT_FALSE(CCOutLockController::IsLocked(house));
    EXPECT_EQ(shown, 4);
}

TEST(CCCitizenTarget, IsBusyUntilTheNextLoad) {
    TestEntities town;
    EntityBase& house = town.Make("house");
    EXPECT_FALSE(house.CitizenTargetIsBusy());
    house.SetCitizenTargetIsBusy(true);
    EXPECT_TRUE(house.CitizenTargetIsBusy());
    const EntityID id = house.GetEntityID();
    town.Reload();
    EXPECT_FALSE(town.Registry().GetEntityByID(id)->CitizenTargetIsBusy());
}

TEST(CustomComponent, IsInitialisedAgainWithWhatWasSaved) {
    TestEntities town(TestEntities::Records, RegisterWreaths);
    EntityBase& house = town.Make("house");
    const auto wreath = MakeShared<Wreath>();
    Controller::AddComponent(house, wreath);
    wreath->flowers = 12;
    const Shared<JsonObject> saved = house.Serialize();
    wreath->flowers = 1;
    // The record bears the id of a house that is still there. The wreath in place is filled and
    // initialised again instead of a second one being added: flowers went back to 1 above, yet
    // Init sees the saved 12.
    EntityBase::Create(saved, town.Registry());
    EXPECT_EQ(wreath->flowersAtInit, 12);
    EXPECT_EQ(house.Components().size(), 1u);
}

}  // namespace
}  // namespace Tolvar::SDK
