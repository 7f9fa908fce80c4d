/*
 * Takes a house through construction by EntityBuildingController and checks which events are
 * heard, what is paid out and what survives a save. The fixture binds handlers to static events of
 * the controller and the builder, and each appends a word to one shared string, so a test can
 * compare the order of a whole run at once. The usual run places an unfinished house, starts the
 * work with terms, moves the clock and then runs frames. Readiness alone pays nothing: the rewards
 * come after a call to BuildingComplete.
 */
#include "entities/building/EntityBuildingController.h"

#include "core/runtime/Clocks.h"
#include "entities/building/CCBuildingData.h"
#include "entities/building/EntityBuilder.h"
#include "entities/components/CustomComponentsController.h"
#include "entities/map/TestMapObjects.h"
#include "items/inventory/PlayerItems.h"
#include "items/payment/GamePricing.h"

namespace Tolvar::SDK {
namespace {

class EntityBuildingControllerTest : public testing::Test, public TestMapObjects {
protected:
    EntityBuildingControllerTest() {
        // The price table has a single entry, 3 gems for 86400 seconds. GemsHurryTheBuilders
        // relies on it: its 600 seconds cost 3 gems as well, so the entry covers shorter waits
        // too.
        Fill(SceneObject::Create("pricing").Add<GamePricing>(), R"({"timeToGems": {"86400": 3}})");
        // Holds just the fixture's pointer and is copied into each handler, so it may go out of
        // scope with the constructor. The space it adds is why the expected strings end in one.
        const auto note = [this](const char* what) { heard += std::string(what) + " "; };
        EntityBuildingController::OnStartBuild.Add(&listener, [note] { note("start"); });
        EntityBuildingController::OnReadyForComplete.Add(&listener, [note] { note("ready"); });
        EntityBuildingController::OnComplete.Add(&listener, [note] { note("complete"); });
        EntityBuilder::OnGlobalConfirm.Add(&listener,
                                           [note](EntityBase&, bool isPaid) { note(isPaid ? "paid" : "-"); });
        EntityBuilder::OnGlobalUnpack.Add(&listener, [note] { note("unpack"); });
        EntityBuilder::OnGlobalBuilt.Add(&listener,
                                         [note](EntityBase&, bool isBuilt) { note(isBuilt ? "built" : "-"); });
    }
    EntityBase& Place() {
        EntityBase& house = Make("house", {}, {.isComplete = false});
        // BuildStart has to clear this flag, which ThePlayerOpensWhatIsReady checks.
        house.SetTemporary(true);
        return house;
    }
    static EntityBuildingController::Terms For(int seconds) {
        return {.seconds = seconds, .rewards = {Some("experience", 5)}};
    }
    static double Count(std::string_view item) { return PlayerItems::Current()->ItemCount(item); }
    static Ref<CCBuildingData> SiteOf(const EntityBase& entity) {
        return CustomComponentsController::GetCustomComponent<CCBuildingData>(entity);
    }
    void Pass(int seconds) {
        PassTime(seconds);
        Step(10);
    }

    SceneObject& listener = SceneObject::Create("listener");
    std::string heard;
};

TEST_F(EntityBuildingControllerTest, ThePlayerOpensWhatIsReady) {
    EntityBase& house = Place();
    EntityBuildingController::BuildStart(house, For(60));
    EXPECT_FALSE(house.IsTemporary());
    // 59 of the 60 seconds leave the site unready; the single second after them is the boundary at
    // which readiness is heard.
    Pass(59);
    EXPECT_EQ(heard, "start paid ");
    Pass(1);
    EXPECT_EQ(heard, "start paid ready ");
    EXPECT_FALSE(house.IsComplete());
    EXPECT_EQ(Count("experience"), 0);

    EntityBuildingController::BuildingComplete(house);
    // Opening a site twice must pay once: the experience is 5 and not 10, and the closing words
    // are heard a single time.
    EntityBuildingController::BuildingComplete(house);
    Step(20);
    EXPECT_EQ(heard, "start paid ready unpack complete built ");
    EXPECT_TRUE(house.IsComplete());
    EXPECT_EQ(Count("experience"), 5);
    EXPECT_FALSE(SiteOf(house));
}

TEST_F(EntityBuildingControllerTest, WhatTakesNoTimeIsThereAtOnce) {
    EntityBase& house = Place();
    EntityBuildingController::BuildStart(house, For(0));
    // No frame runs before this check, so the work is finished inside BuildStart itself. That puts
    // "paid" last, while a timed start has it right after "start", and neither "ready" nor
    // "unpack" is heard.
    EXPECT_EQ(heard, "start complete built paid ");
    EXPECT_EQ(Count("experience"), 5);
}

TEST_F(EntityBuildingControllerTest, WhatWasPutAwayIsBuiltAlready) {
    Registry().AddEntityInStorage(*Record("house"));
    Registry().AddEntityInStorage(*Record("house"));
    EntityBuildingController::Terms terms = For(60);
    // With no money taken, the house comes out of storage: one of the two stored records is used
    // up, the 60 seconds are skipped and the 5 experience are not paid.
    terms.takeMoney = false;
    EntityBase& house = Place();
    EntityBuildingController::BuildStart(house, terms);
    EXPECT_TRUE(house.IsComplete());
    EXPECT_EQ(Count("experience"), 0);
    EXPECT_EQ(Registry().GetEntitiesInStorage().size(), 1u);
}

TEST_F(EntityBuildingControllerTest, BuildersWorkWhileTheGameIsClosed) {
    const EntityBase& placed = Place();
    const EntityID id = placed.GetEntityID();
    EntityBuildingController::BuildStart(*Registry().GetEntityByID(id), For(60));
    Save();
    // Drops "start paid ", so that what is compared below was heard after the save.
    heard.clear();
    PassTime(3600);
    Reload();
    Step(10);
    EXPECT_EQ(heard, "ready ");
    // The id is what carries over a reload, so the house is looked up again instead of being
    // reached through the old reference.
    EntityBase& house = *Registry().GetEntityByID(id);
    EXPECT_TRUE(SiteOf(house)->IsReadyForComplete());
    EntityBuildingController::BuildingComplete(house);
    Step(20);
    EXPECT_EQ(Count("experience"), 5);
}

// The text is that of a saved game, which later versions must be able to read.
TEST_F(EntityBuildingControllerTest, ASavedGamesBuildingGoesOn) {
    // endTime is a point in time and buildTime a length: 1000060 less 60 puts the start at
    // 1000000, and passing 60 seconds is enough to finish. The checks below tie the item ids to
    // names, 1 to the gem of the price and 3 to the experience of the rewards.
    Load({{"ver", "1.5"}, {"sver", "2"}, {"en_town", R"({"v": 5, "max": 11, "list": [{"eId": 20, "sId": 1,
        "cc": {"CCBuildingData": {"endTime": 1000060, "buildTime": 60, "price": [{"_id": 1, "count": 1}],
                                  "buildRewards": [{"_id": 3, "count": 5}]}}, "IsComp": false}]})"}});
    const Ref<CCBuildingData> site = SiteOf(*Registry().GetEntity("house"));
    EXPECT_EQ(site->EndTime(), Deadline(1'000'060));
    EXPECT_EQ(site->BuildTime(), 60);
    EXPECT_EQ(Names(site->Price()), "gem x1");
    Pass(60);
    EntityBuildingController::BuildingComplete(*site->Owner());
    Step(20);
    EXPECT_EQ(Count("experience"), 5);
}

TEST_F(EntityBuildingControllerTest, AClockSetBackDoesNotProlongTheWork) {
    const EntityID id = Place().GetEntityID();
    EntityBuildingController::BuildStart(*Registry().GetEntityByID(id), For(60));
    Save();
    // With the clock an hour back, the saved end would lie 3660 seconds ahead. Loading must limit
    // the wait to the build time, so 60 seconds remain from the new present.
    PassTime(-3600);
    Reload();
    EXPECT_EQ(SiteOf(*Registry().GetEntityByID(id))->EndTime(), Deadline::In(60));
}

TEST_F(EntityBuildingControllerTest, GemsHurryTheBuilders) {
    EntityBase& house = Place();
    EntityBuildingController::BuildStart(house, For(600));
    SiteOf(house)->SpeedUp();
    EXPECT_FALSE(SiteOf(house)->IsReadyForComplete()) << "the player has no gems";
    PlayerItems::Current()->AddItem(*Some("gem", 5));
    SiteOf(house)->SpeedUp();
    EXPECT_TRUE(SiteOf(house)->IsReadyForComplete());
    // A site that is ready already must cost nothing more: of the 5 gems 3 went on the call
    // before, 2 are left, and "ready" isn't heard again.
    SiteOf(house)->SpeedUp();
    EXPECT_EQ(Count("gem"), 2);
    EXPECT_EQ(heard, "start paid ready ");
}

TEST_F(EntityBuildingControllerTest, ALoadedSiteIsIncompleteAndAsksOnlyForKnownItems) {
    EntityBase& house = Place();
    const EntityID id = house.GetEntityID();
    EntityBuildingController::Terms terms = For(60);
    // 9999 stands for an item that the catalogue doesn't have. After the reload the price holds
    // one entry, the gem, and the unknown item is dropped instead of spoiling the whole price.
    terms.openingPrice = {MakeShared<Item>(9999, 1), Some("gem", 1)};
    EntityBuildingController::BuildStart(house, terms);
    Save();
    // Starts as true, so the test also fails if the handler never runs during the reload.
    bool wasComplete = true;
    CustomComponentsController::OnCustomComponentAdd.Add(
        &listener, [&](EntityBase& entity, CustomComponent&) { wasComplete = entity.IsComplete(); });
    Reload();
    EXPECT_FALSE(wasComplete);
    EXPECT_EQ(SiteOf(*Registry().GetEntityByID(id))->Price().size(), 1u);
}

}  // namespace
}  // namespace Tolvar::SDK
