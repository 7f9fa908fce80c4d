/*
 * Checks the bubbles that show a producer's finished goods over its building. Tests finish jobs,
 * read the names of the bubbles below the building's node, and tap them to collect. The bubbles
 * have to follow the goods when these are collected elsewhere, expire, find no room in storage, or
 * when the view is rebuilt.
 */
#include "hud/bubbles/FactoryBubbleCreator.h"

#include "entities/production/TestProduction.h"
#include "hud/Types.h"
#include "world/bubbles/BubbleButton.h"
#include "world/bubbles/Bubbles.h"

namespace Tolvar::SDK {
namespace {

class FactoryBubbleCreatorTest : public testing::Test, protected TestProduction {
protected:
    FactoryBubbleCreatorTest() : TestProduction(RegisterHudTypes) {
        Write("drop.json", R"({"object": {"components": [{"type": "BubbleIcon"}]}})");
        Write("bubbles.json", R"({"object": {"components": [
            {"type": "Tolvar.SDK.Bubbles", "bubblesByEnum": {"Drop": "drop"}}]}})");
        // The bubbles' settings are spawned before a test builds a producer, so they are there
        // when the first goods are finished.
        Assets::Get<Template>("bubbles")->Spawn();
    }

    /// Makes something in no time.
    void Produce(EntityProducer& producer, std::string_view item) {
        JobsOf(producer).AddJob(1, ID(item), 1);
        Wait(2);
    }
    static std::string Shown(const EntityProducer& producer) {
        std::string names;
        for (const Ref<Bubble>& bubble : Bubbles::GetBubbleNode(producer)->GetObject().FindAllBelow<Bubble>()) {
            // A bubble without an owner can still hang below the node, but it no longer counts as
            // shown.
            if (bubble->Owner()) names += bubble->Name() + " ";
        }
        return names;
    }
    static void Tap(const EntityProducer& producer, std::string_view item) {
        const Ref<BubbleGroup>& group = Bubbles::GetBubbleNode(producer)->GroupGetActive();
        // The results are used unchecked, so the item must have a bubble in the active group.
        group->GetBubble<Bubble>([&](const Bubble& bubble) { return bubble.Name() == item; })
            ->Find<BubbleButton>()
            ->OnTap();
    }
};

TEST_F(FactoryBubbleCreatorTest, ShowsEachItemOnceAndCollectsIt) {
    auto& bakery = Build("bakery");
    EXPECT_EQ(Shown(bakery), "");
    for (const char* item : {"bread", "cake", "bread"}) Produce(bakery, item);
    EXPECT_EQ(Shown(bakery), "bread cake ");
    Tap(bakery, "bread");
    Step();
    // The two breads shared one bubble, and a single tap collects both.
    EXPECT_EQ(Count("bread"), 2);
    EXPECT_EQ(Shown(bakery), "cake ");
    Produce(bakery, "bread");
    // The new bread comes after the cake, since its former bubble and place are gone.
    EXPECT_EQ(Shown(bakery), "cake bread ");

    // The whole building was tapped, or something else took the goods.
    bakery.TryCollect();
    Step(20);
    EXPECT_EQ(Shown(bakery), "");
    Produce(bakery, "bread");
    EXPECT_EQ(Shown(bakery), "bread ");
}

TEST_F(FactoryBubbleCreatorTest, TakesAnExpiredBonusAway) {
    // The record gets its view before the oven is built from it.
    Fill(*TestEntities::Record("oven"), R"({"view": "views/house"})");
    auto& oven = Build("oven");
    JobsOf(oven).AddJob(Kind("bread"));
    Wait(10);
    EXPECT_EQ(Shown(oven), "bread candy ");
    // The bonus candy expires during this wait, while the bread stays; the frames after it let the
    // bubble go away.
    Wait(30);
    Step(20);
    EXPECT_EQ(Shown(oven), "bread ");
}

TEST_F(FactoryBubbleCreatorTest, KeepsTheBubbleWhenThereIsNoRoom) {
    auto& bakery = Build("bakery");
    Produce(bakery, "bread");
    // Fills the storage, so the tap can't collect. The bread must neither lose its bubble nor be
    // counted as owned.
    Give("wood", 40);
    Tap(bakery, "bread");
    Step();
    EXPECT_EQ(Shown(bakery), "bread ");
    EXPECT_EQ(Count("bread"), 0);
}

TEST_F(FactoryBubbleCreatorTest, ComesBackWithTheView) {
    auto& bakery = Build("bakery");
    Produce(bakery, "bread");
    // The goods belong to the producer and outlast its view, so the new view has to get its bubble
    // from them without another job being finished.
    bakery.ViewObjectDestroy();
    Step();
    bakery.ViewObjectCreate();
    EXPECT_EQ(Shown(bakery), "bread ");
    auto& field = Build("field");
    Produce(field, "wood");
    EXPECT_EQ(Shown(field), "") << "fields show it themselves";
}

}  // namespace
}  // namespace Tolvar::SDK
