/*
 * Checks the life of a construction site: items are delivered, the build runs for its duration, a
 * tap finishes it, and later deliveries build the upgrades. The fixture places buildings on a map,
 * attaches a state controller to their views and notes the global builder events in a string. The
 * tests compare that string and the stock at the end, so a price taken twice, a reward paid twice
 * or a repeated event shows up. Restarts between the steps make sure that the saved state is
 * enough to go on.
 */
#include "construction/sites/ConstructionSite.h"

#include "construction/sites/CCConstructionSite.h"
#include "construction/sites/ConstructionObjectives.h"
#include "construction/sites/ConstructionViews.h"
#include "construction/Types.h"
#include "core/facades/TestStatistics.h"
#include "engine/input/InputSource.h"
#include "entities/building/EntityBuilder.h"
#include "entities/TestBuildings.h"
#include "entities/upgrades/ComponentUpgrades.h"
#include "itemgui/shop/ShoppingController.h"
#include "world/camera/GameCamera.h"

namespace Tolvar::SDK {

namespace {

class ConstructionSiteTest : public TestBuildings {
protected:
    // The station costs 10 wood and 5 bread and builds for 30 seconds. Its first upgrade takes a
    // wood and 10 seconds, its second a bread and no time. The clinic has no price of its own
    // here; its shop packs bring one, 2 wood for the first and 3 for the second.
    ConstructionSiteTest()
        : TestBuildings(R"({"all/": {
            "settings": {"componentSettings": {"UPG": {"UpgradeCount": 2}}},
            "station": {"id": 1, "view": "views/house", "behaviour": {"type": "EntityBase", "customComponents": [
                    {"type": "CCConstructionSite", "price": ["items#wood 10", "items#bread 5"], "buildDuration": 30,
                     "buildRewards": ["items#coin 7"]}]},
                "components": {"UPG": {"Upgrades": [
                    {"Upgrade": {"type": "UpgradeIncreasePrice"}, "Items": ["items#wood"], "buildDuration": 10},
                    {"Upgrade": {"type": "UpgradeIncreasePrice"}, "Items": ["items#bread"], "Rewards": ["items#coin 1"]}]}}},
            "clinic": {"id": 2, "view": "views/house",
                "behaviour": {"type": "EntityBase", "customComponents": [{"type": "CCConstructionSite"}]},
                "components": {"MAP": {"size": [2, 1, 1]}, "SHOP": {"packs": [
                    {"maxCount": 1, "price": "items#coin 50", "finalizePrice": ["items#wood 2"]},
                    {"maxCount": 2, "price": "items#coin 60", "finalizePrice": ["items#wood 3"]}]}}}}})",
                        RegisterConstructionTypes) {
        Camera::Main()->GetObject().Add<GameCamera>();
        Give("wood", 20);
        Give("bread", 20);
        // The controller is attached when a view appears, so a building shown again after a
        // restart gets one too.
        EntityBase::OnEntityVisibility.Add(&listener, [](EntityView& view, bool isShown) {
            if (isShown)
                view.GetObject().Add<ConstructionSiteStateController>().Init(*view.Entity(),
                                                                             view.Entity()->EntityData());
        });
        EntityBuilder::OnGlobalConfirm.Add(
            &listener, [this](EntityBase&, bool isPaid) { heard += isPaid ? "placed " : "declined "; });
        EntityBuilder::OnGlobalBuilt.Add(&listener, [this] { heard += "built "; });
        Step(2);
    }

    static CCConstructionSite& Site(std::string_view record = "station") {
        return *CCConstructionSite::Of(The(record));
    }
    // The default argument is evaluated at the call, so after a restart it finds the new site and
    // not the old one.
    static void Deliver(std::string_view item, IConstructionSite& site = Site()) {
        site.DepositItem(TestItems::Record(item)->ID());
    }
    static std::string Stock() {
        return fmt::format("{} wood, {} bread, {} coins", Count("wood"), Count("bread"), Count("coin"));
    }

    /// Drops a clinic from the shop, and returns where it was dropped.
    Vec3 BuyClinic(ShoppingController::Source source = ShoppingController::Source::Shop) {
        hand.Press(0, {640, 360});
        Step();
        const Ref<EntityBase> carried = ShoppingController::CreateDraggable(TestEntities::Record("clinic"), source,
                                                                            ShoppingController::Drop::Stays);
        carried->GetData<ComponentMapObjectData>()->SetFlipped(true);
        Step(2);
        // The position is read while the clinic is still carried, because an unpaid one is gone
        // after the release.
        const Vec3 place = carried->Position();
        hand.Release(0);
        Step(5);
        return place;
    }

    InputSource hand;
    std::string heard;
};

TEST_F(ConstructionSiteTest, ThePriceIsPaidOnceWithARestartInEveryState) {
    Put("station", {});
    Restart();
    EXPECT_FALSE(The("station").IsComplete());
    Deliver("wood");
    // Cake isn't part of the price and changes nothing. The second wood delivery after the restart
    // must not be taken either, as the 10 wood are already in.
    Deliver("cake");
    Restart();
    Deliver("wood");
    EXPECT_FALSE(Site().UnderConstruction());
    Deliver("bread");
    Restart(10);
    Deliver("wood");
    EXPECT_TRUE(ConstructionSites::GetSortedList().empty());
    Tap(The("station"));
    EXPECT_EQ(timer.value().seconds, 30);

    Restart(100);
    // The time is over, but the building waits for a tap. The second tap and the switching of the
    // complete flag below must not pay the 7 coins again.
    EXPECT_FALSE(The("station").IsComplete());
    Tap(The("station"));
    Tap(The("station"));
    Step(20);
    The("station").SetComplete(false);
    The("station").SetComplete(true);
    Restart();
    EXPECT_TRUE(The("station").IsComplete());
    // The first build finishes the building itself and gives no upgrade.
    EXPECT_EQ(Site().UpgradeLevel(), 0);
    EXPECT_EQ(Stock(), "10 wood, 15 bread, 7 coins");
    EXPECT_EQ(heard, "built ");
}

TEST_F(ConstructionSiteTest, LaterBuildsAddTheUpgrades) {
    Put("station", {});
    // Finishes the first build without taking its price, so the stock is still 20 wood and 20
    // bread, plus the reward of 7 coins.
    ConstructionSiteBuildingController::Complete(The("station"));
    Step(20);
    Deliver("wood");  // within the second in which the view lets go of taps
    Wait(10);
    Tap(The("station"));
    Step(20);
    EXPECT_TRUE(Site().UpgradesData()->IsUpgradeTaken(0));

    Restart();
    Deliver("bread");
    Step(20);  // A build without a duration needs no tap.
    // Once the second upgrade is in, IsUpgradeTaken no longer holds for the first one.
    EXPECT_FALSE(Site().UpgradesData()->IsUpgradeTaken(0));
    EXPECT_TRUE(Site().UpgradesData()->IsUpgradeTaken(1));
    // Nothing is left to build, so this bread stays with the player. One wood and one bread were
    // spent, and the second upgrade added a coin to the 7.
    Deliver("bread");
    EXPECT_EQ(Stock(), "19 wood, 19 bread, 8 coins");
    EXPECT_EQ(heard, "built ");
}

TEST_F(ConstructionSiteTest, ABoughtSiteKeepsItsPlaceAndItsPack) {
    Give("coin", 70);
    const Vec3 place = BuyClinic();
    EXPECT_EQ(Map::DraggedObject(), nullptr);
    EXPECT_EQ(CellsOf(*The("clinic").GetData<ComponentMapObjectData>()).size(), 2u);
    Restart();
    EXPECT_EQ(The("clinic").Position(), place);
    EXPECT_TRUE(The("clinic").GetData<ComponentMapObjectData>()->IsFlipped());
    Deliver("wood", Site("clinic"));
    Step(20);
    // The first pack took 50 of the 70 coins, and its 2 wood were still the price after the
    // restart. The second pack would have asked for 60 coins and 3 wood.
    EXPECT_EQ(Stock(), "18 wood, 20 bread, 20 coins");
    EXPECT_EQ(heard, "placed built ");
}

TEST_F(ConstructionSiteTest, AnUnpaidSiteVanishesAndAStoredOneLeavesTheStorage) {
    // The player has no coins, so the clinic is dropped without payment and must leave no entity
    // behind. From the storage the same drop succeeds, and takes the stored one out.
    BuyClinic();
    EXPECT_TRUE(Registry().GetEntities().empty());
    Registry().AddEntityInStorage(*TestEntities::Record("clinic"));
    BuyClinic(ShoppingController::Source::Storage);
    EXPECT_TRUE(Registry().GetEntitiesInStorage().empty());
    EXPECT_EQ(heard, "declined placed ");
}

TEST_F(ConstructionSiteTest, ConditionsAndStatisticsFollowABoughtSite) {
    const RecordedStatistics& statistics = RecordedStatistics::Install();
    Give("coin", 50);
    BuyClinic();
    EXPECT_EQ(statistics.received.at(1), StatParameter("clinic_1"));

    const auto condition = MakeShared<ConditionConstructionComplete>();
    Fill(*condition, R"({"constructionData": "entities#clinic"})");
    condition->Init();
    EXPECT_FALSE(condition->IsTrue());
    // Two wood are the whole price, and the clinic has no build duration, so it is finished
    // without a tap.
    Deliver("wood", Site("clinic"));
    Step(20);
    EXPECT_TRUE(condition->IsTrue());

    ComponentUpgradesData::Of(Make("station"))->ForceSetLevel(1);
    EXPECT_EQ(statistics.received.at(0), StatParameter("station_1"));
}

TEST_F(ConstructionSiteTest, DamagedSavedValuesAreIgnored) {
    Put("station", {});
    // Of these deposits just the first is usable: 99 is no known item, -4 is negative and 3 isn't
    // an object. The wood alone covers its part of the price, so 5 bread start the build and 15 -
    // 10 = 5 wood remain deposited.
    Site().Deserialize(Json::Read(R"({"shopPackID": 9, "underConstruction": true,
        "depositedItems": [{"_id": 5, "count": 15}, {"_id": 99, "count": 1}, {"_id": 8, "count": -4}, 3]})")
                           .To<Shared<JsonObject>>());
    EXPECT_THAT(TakeLog(), testing::HasSubstr("The save is damaged"));
    Site().UpdateData();
    Deliver("bread");
    EXPECT_TRUE(Site().UnderConstruction());
    EXPECT_EQ(Names(Site().DepositedItems()), "wood x5") << "the surplus stays for the next build";
    EXPECT_EQ(Stock(), "20 wood, 15 bread, 0 coins");
}

// The text is that of a saved game, which later versions must be able to read.
TEST_F(ConstructionSiteTest, ASavedGamesSiteGoesOn) {
    Load({{"ver", "1.5"}, {"sver", "2"}, {"en_town", R"({"v": 5, "max": 11, "list": [{"eId": 20, "sId": 1,
        "cm": {"UPG": {"u": ["Inactive", "Inactive"]}}, "cc": {"CCConstructionSite": {"data": 1, "endTime": 1000030,
            "buildDuration": 30, "price": [{"_id": 5, "count": 10}, {"_id": 8, "count": 5}], "depositedItems": [],
            "buildRewards": [{"_id": 0, "count": 7}], "description": "", "neededPlayerLevel": 0,
            "underConstruction": true, "repaired": false, "shopPackID": -1}}, "IsComp": false}]})"}});
    Step(5);
    // The end is stored as a point in time, so loading must not start the 30 seconds anew.
    EXPECT_EQ(Site().EndTime(), Deadline(1'000'030));
    Wait(30);
    Tap(The("station"));
    Step(20);
    EXPECT_TRUE(Site().Repaired());
    EXPECT_EQ(Count("coin"), 7);
}

TEST_F(ConstructionSiteTest, ASceneObjectsSiteIsStillBuildingAfterALoad) {
    // OnFilled has to follow Fill, since it works on a site whose fields are already set.
    const auto make = [this]() -> ConstructionSite& {
        auto& site = listener.Add<ConstructionSite>();
        Fill(site, R"({"price": ["items#wood 10"], "buildDuration": 30})");
        site.OnFilled();
        return site;
    };
    ConstructionSite &saved = make(), &loaded = make();
    Deliver("wood", saved);
    loaded.Deserialize(saved.Serialize());
    // The loaded site already has its price paid, so it must not take wood again: 20 - 10 leaves
    // 10.
    Deliver("wood", loaded);
    EXPECT_EQ(Count("wood"), 10);
    Give("gem", 2);
    // Both gems go on the rest of the build. The site is then ready to be completed, which is
    // still a separate step.
    loaded.SpeedUp();
    EXPECT_TRUE(loaded.IsReadyForComplete());
    EXPECT_EQ(Count("gem"), 0);
}

}  // namespace

}  // namespace Tolvar::SDK
