/*
 * Checks how an EntityNPC ends and saves its quests, and how it passes its view on to other
 * characters. Ending a quest goes through TryCompleteQuest or TryRejectQuest, which tell the
 * global and the character's own listeners and take the quest off both the character and the
 * shared task list. The later tests follow one view from character to character and make sure that
 * neither the old owner nor its bubbles affect the new one.
 */
#include "characters/people/TestPeople.h"
#include "entities/map/ComponentMapObject.h"
#include "units/walking/TownUnit.h"
#include "world/bubbles/Bubbles.h"

namespace Tolvar::SDK {

TEST(EntityNPC, PaysOnlyForCompletedQuestsAndReportsBothEnds) {
    TestPeople town;
    auto& npc = town.Put<EntityNPC>("npc");
    std::string heard;
    EntityNPC::OnGlobalQuestComplete.Add(&npc, [&](const auto& end) { heard += end.isCompleted ? "done " : "no "; });
    npc.OnRequestComplete.Add(&npc, [&] { heard += "request "; });
    EXPECT_FALSE(npc.TryCompleteQuest());
    EXPECT_FALSE(npc.TryRejectQuest());

    npc.SetQuest(Tasks::Current()->AddQuest(town.Generator("bread")));
    EXPECT_TRUE(npc.TryRejectQuest());
    EXPECT_EQ(town.Held("coin"), 0);
    npc.SetQuest(Tasks::Current()->AddQuest(town.Generator("bread")));
    // The player holds no bread here: completing pays the seven coins without asking for the loaf,
    // so collecting the items has to happen elsewhere.
    EXPECT_TRUE(npc.TryCompleteQuest());
    EXPECT_EQ(town.Held("coin"), 7);
    // The first two calls had no quest to end and so reported nothing; both later ends raise the
    // global event before the character's own.
    EXPECT_EQ(heard, "no request done request ");
    EXPECT_TRUE(npc.Quests().empty());
    EXPECT_TRUE(Tasks::Current()->ActiveQuests().empty());
}

TEST(EntityNPC, KeepsItsQuestsAcrossALoadAndRejectsThemWhenDestroyed) {
    TestPeople town;
    const auto request = [&] { return Tasks::Current()->AddQuest(town.Generator("bread")); };
    town.Put<EntityNPC>("npc").SetQuests({request(), request()});
    int rejections = 0;
    EntityNPC::OnGlobalQuestComplete.Add(&town.Get(), [&] { ++rejections; });

    town.Reload();
    const Ref<EntityNPC> npc = town.Registry().FindFirst<EntityNPC>();
    // Unloading the old character must not count as destroying it, or a load would reject the
    // saved requests.
    EXPECT_EQ(rejections, 0);
    EXPECT_EQ(npc->Quests().size(), 2u);
    EXPECT_EQ(npc->Quests(), Tasks::Current()->ActiveQuests());

    npc->Destroy();
    EXPECT_EQ(rejections, 2);
    EXPECT_TRUE(Tasks::Current()->ActiveQuests().empty());
}

TEST(EntityNPC, ReadsTheOlderRecordOnlyWithoutTheList) {
    TestPeople town;
    for (const bool hasList : {true, false}) {
        auto& npc = town.Put<EntityNPC>("npc");
        // EntityNPC writes its list even when it is empty, the base class writes none. With the
        // list present, the single quest under "qst" is ignored.
        const auto saved = hasList ? npc.Serialize() : npc.EntityBase::Serialize();
        saved->Set("qst", town.Generator("bread")->Generate()->Serialize());
        npc.Deserialize(saved);
        EXPECT_EQ(npc.Quests().size(), hasList ? 0u : 1u);
    }
}

TEST(EntityNPC, HandsItsViewToTheNextCharacter) {
    TestPeople town;
    auto& first = town.Put<EntityNPC>("npc");
    const Ref<EntityView> view = first.ViewObject();
    EXPECT_TRUE(view->Find<TownUnit>());
    first.ViewObjectDestroy();
    EXPECT_FALSE(view->Entity());
    EXPECT_FALSE(first.GetUnit());

    auto& second = town.Put<EntityNPC>("npc", {3, 0, 0});
    EXPECT_EQ(second.ViewObject(), view);
    EXPECT_EQ(second.Position(), Vec3(3, 0, 0));
    first.Destroy();
    EXPECT_TRUE(second.map()->GetMapObject()) << "the former owner must not take the view off the map";
}

TEST(EntityNPC, SmilesOnceItsBubblesAreVisibleAgain) {
    TestPeople town;
    town.Write("smile.json", R"({"object": {"components": [{"type": "Bubble"}]}})");
    town.Write("bubbles.json",
               R"({"object": {"components": [{"type": "Tolvar.SDK.Bubbles", "bubblesByEnum": {"Smile": "smile"}}]}})");
    Assets::Get<Template>("bubbles")->Spawn();
    auto& npc = town.Put<EntityNPC>("npc");
    SceneObject& bubbles = Bubbles::GetBubbleNode(npc)->GetObject();
    const auto count = [&] { return bubbles.FindAllBelow<Bubble>().size(); };
    bubbles.SetActive(false);
    npc.SetQuest(Tasks::Current()->AddQuest(town.Generator("bread")));
    npc.TryCompleteQuest();
    // The smile waits while the node is inactive. Had its time run on, these five seconds would
    // have used it up, since it is gone within five seconds of becoming visible.
    town.RunFor(5);
    bubbles.SetActive(true);
    town.RunFor(2);
    EXPECT_EQ(count(), 1u);
    town.RunFor(3);
    EXPECT_EQ(count(), 0u);

    // The next character with this view inherits no bubbles.
    Bubbles::ShowCustom(*Bubbles::GetBubbleNode(npc), "speech", {Bubbles::BPrefab(BubbleType::Smile)});
    town.RunFor(1);
    ASSERT_EQ(count(), 1u);
    const Ref<EntityView> view = npc.ViewObject();
    npc.ViewObjectDestroy();
    ASSERT_EQ(town.Put<EntityNPC>("npc", {3, 0, 0}).ViewObject(), view);
    town.RunFor(1);
    EXPECT_EQ(count(), 0u);
}

}  // namespace Tolvar::SDK
