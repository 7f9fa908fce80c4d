/*
 * Checks how entities reach another scene: queued ones wait until it exists and has room, and an
 * upgraded building moves over with its state. A transfer is asked for in the current town, and a
 * later Restart lets the target scene take in what it can.
 */
#include "entities/registry/EntitiesTransfer.h"

#include "engine/scene/Scene.h"
#include "entities/TestBuildings.h"
#include "entities/upgrades/ComponentUpgrades.h"

namespace Tolvar::SDK {

namespace {

class ZooGuest final : public EntityBase, public ITransferable {
public:
    static void Describe(TypeBuilder<ZooGuest>& type) { type.Name("ZooGuest").Base<EntityBase>(); }

    // Static, so it outlives a test; the fixture sets it back to 1 for each.
    static inline size_t room = 0;

    bool CanAdd() const override { return PlayerEntities::Current()->FindAll<ZooGuest>().size() < room; }
};

class EntitiesTransferTest : public TestBuildings {
protected:
    // ZooGuest is registered through the base class because the lion record names that type.
    EntitiesTransferTest()
        : TestBuildings(R"({"all/": {
            "settings": {"componentSettings": {"UPG": {"UpgradeCount": 1}}},
            "lion": {"id": 1, "behaviour": {"type": "ZooGuest"}},
            "tower": {"id": 2, "view": "views/house", "components": {"UPG": {"Upgrades": [
                {"Upgrade": {"type": "UpgradeSceneSwitch", "targetScene": "zoo"}}]}}}}})",
                        [] { Type::Register<ZooGuest>(); }) {
        Fill(listener.Add<EntitiesTransfer>(), R"({"targetScene": "zoo"})");
        Fill(listener.Add<EntityPremiumSceneSwitcher>(), R"({"targetScene": "zoo"})");
        ZooGuest::room = 1;
    }

    static size_t Entities() { return Registry().GetEntities().size(); }
};

TEST_F(EntitiesTransferTest, AQueuedAnimalWaitsForItsSceneAndForRoom) {
    for (int i = 0; i < 2; ++i) EntitiesTransfer::Instance()->Add(*TestEntities::Record("lion"));
    Restart();
    EXPECT_EQ(Entities(), 0u);
    Scenes::Create("zoo");
    Restart();
    EXPECT_EQ(Entities(), 1u);
    // With room for 1, the second lion stayed in the queue. Now it gets in, and the extra restart
    // shows that neither is added again.
    ZooGuest::room = 5;
    Restart();
    Restart();
    EXPECT_EQ(Entities(), 2u);
}

TEST_F(EntitiesTransferTest, AnotherProfileDoesNotInheritTheQueue) {
    EntitiesTransfer::Instance()->Add(*TestEntities::Record("lion"));
    Save();
    // The zoo exists here, so a missing scene cannot be the reason for the zero.
    Scenes::Create("zoo");
    Load({});
    EXPECT_EQ(Entities(), 0u);
}

TEST_F(EntitiesTransferTest, AnUpgradeMovesItsBuildingWithItsState) {
    Put("tower", {5, 0, 5});
    ComponentUpgradesData::Of(The("tower"))->ForceSetLevel(1);
    Step(8, 0.5);
    EXPECT_EQ(Entities(), 0u);
    Scenes::Create("zoo");
    Restart();
    Step(8, 0.5);
    Restart();
    ASSERT_EQ(Entities(), 1u);
    EXPECT_TRUE(ComponentUpgradesData::Of(The("tower"))->IsUpgradeTaken(0));
    // At its old position the tower would be about 7 from the origin, so it was placed anew.
    EXPECT_LT(The("tower").Position().Length(), 2);
}

}  // namespace

}  // namespace Tolvar::SDK
