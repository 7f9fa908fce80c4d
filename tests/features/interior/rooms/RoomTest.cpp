/*
 * Checks the rules of a room without showing one: parsing names, picking looks, rewards, saving,
 * unlocking, and the lessons and targets that follow a room's progress. Each test builds its own
 * world, acts on the kitchen directly, then reads back looks, coins, logs or the lesson journal.
 * Reloading sends the state through a save and back, while loading an empty profile stands for a
 * new player. Stages with a delay need frames to pass before their look can be checked.
 */
#include "interior/rooms/Room.h"

#include <gtest/gtest.h>

#include "gui/windows/GUIController.h"
#include "interior/rooms/InteriorController.h"
#include "interior/rooms/InteriorViewController.h"
#include "interior/rooms/RoomRemaster.h"
#include "interior/rooms/RoomTargetSetter.h"
#include "interior/rooms/RoomUnlocker.h"
#include "interior/TestRooms.h"

namespace Tolvar::SDK {
namespace {

TEST(Room, ParsesSpriteNames) {
    TestRooms town;
    std::string variant;
    // The look comes back through the second argument. Spaces and capitals are normalised, and the
    // part name drops the look: "Sofa Big_v2_p1" gives part "sofa_big_p1" and look "v2".
    const RoomSlot sofa("Sofa Big_v2_p1", variant);
    EXPECT_EQ(sofa.item + " " + sofa.part + " " + variant, "sofa_big sofa_big_p1 v2");
    // A name without a look still yields its item and part, but the look reads "error" and the log
    // names the sprite.
    const RoomSlot lamp("lamp_part3", variant);
    EXPECT_EQ(lamp.item + " " + lamp.part + " " + variant, "lamp lamp_part3 error");
    EXPECT_NE(town.TakeLog().find("Wrong name structure! lamp_part3"), std::string::npos);
}

TEST(Room, FindsTheRewardOfAMarkOnTheBar) {
    TestRooms town;
    RoomData& data = *town.Kitchen().Data();
    // Only the number of stages matters here, as it turns a step count into a place on the bar: 9
    // / 20 = 0.45 and 10 / 20 = 0.5.
    data.stages.resize(20);
    data.rewards[0].stepCount = 9;
    data.rewards[1].stepCount = 10;
    // The marks lie only 0.05 apart, yet 0.45 and 0.5 each find their own reward, so the closer
    // one must win. Past the last mark a distance of 0.09 still counts, while 0.11 finds nothing.
    for (const auto& [value, found] : {std::pair{0.45f, &data.rewards[0].items},
                                       {0.5f, &data.rewards[1].items},
                                       {0.59f, &data.rewards[1].items},
                                       {0.61f, nullptr}}) {
        EXPECT_EQ(data.GetReward(value), found) << value;
    }
}

TEST(Room, KeepsLooksAndGivesEachRewardOnceAcrossReloads) {
    TestRooms town;
    EXPECT_EQ(town.Listed(town.Kitchen().GetNextSteps()), "junk sofa ");
    // Counts floor's 2 along with junk's 1, although floor isn't on offer yet.
    EXPECT_EQ(town.Interiors().GetItemRequested(5), 3);
    for (const char* stage : {"junk", "floor", "sofa"}) {
        town.Pick(stage);
        town.Reload();
        EXPECT_TRUE(town.Kitchen().StepComplete(town.StageOf(stage))) << stage;
        // Claims before and after a second reload, so a reward that was given but not saved as
        // given would add its coins twice. Finishing floor is the second step and has no reward of
        // its own.
        town.Kitchen().GiveReward(nullptr, {});
        town.Reload();
        town.Kitchen().GiveReward(nullptr, {});
    }
    town.Kitchen().GiveReward(nullptr, {});
    // 10 coins for the first step and 5 for the third, however often they were claimed.
    EXPECT_EQ(town.Coins(), 15);
    EXPECT_EQ(town.Interiors().GetItemRequested(5), 0);
    EXPECT_EQ(town.Listed(town.Kitchen().GetRepeatable()), "floor ");

    // An empty profile has to clear the progress of the one before it, including the rewards
    // already given and the room having been open.
    town.Load({});
    EXPECT_EQ(town.Kitchen().LastRewardingStep(), 0);
    EXPECT_FALSE(town.Kitchen().WasOpen());
    EXPECT_EQ(town.Interiors().GetItemRequested(5), 3);
}

TEST(Room, ADelayedStageIsPaidAtOnceAndDoesNotReachAnotherProfile) {
    TestRooms town;
    std::string events;
    InteriorViewController::OnStageComplete.Add(&town.Get(), [&] { events += "complete "; });
    InteriorViewController::OnStageDelay.Add(&town.Get(),
                                             [&](IRoom&, bool hides) { events += hides ? "hide " : "offer "; });
    town.Pick("sofa");
    // Payment and look are separate: the stage counts as paid from the pick on, while the sofa
    // keeps "v0" until the delay of one second is over.
    EXPECT_TRUE(town.Kitchen().StepPaid(town.StageOf("sofa")));
    EXPECT_EQ(town.Kitchen().GetItemState("sofa"), "v0");
    town.Step(80);
    EXPECT_EQ(town.Kitchen().GetItemState("sofa"), "v1");
    EXPECT_EQ(events, "complete hide offer ");

    // Switches profiles while the delay is still running. If the pending look outlived the switch,
    // the new player's sofa would turn into "v1".
    town.Pick("sofa");
    town.Load({});
    town.Step(80);
    EXPECT_EQ(town.Kitchen().GetItemState("sofa"), "v0");
}

TEST(Room, ReportsOnlyRealChanges) {
    TestRooms town;
    const RoomItemGroup& floor = *town.Kitchen().Data()->GetGroup("floor");
    // Empties the record first, so that the comparison below sees nothing from the setup.
    town.TakeInfo();
    // The second round repeats what is already unlocked and picked, so it must add no line. Going
    // back to "v0" isn't reported either.
    for (int i = 0; i < 2; ++i) {
        town.Kitchen().UnlockVariant(floor, "v2", IRoom::LockType::video);
        town.Pick("floor", "v2");
        town.Pick("floor", "v0");
    }
    EXPECT_EQ(town.TakeInfo(),
              "[Statistics] ROOM_UNLOCK =kitchen_floor_v2_video\n[Statistics] ROOM_PICK =kitchen_floor_v2");
    town.Reload();
    // A null result means that no lock is left on the look, so the unlock has survived the reload.
    EXPECT_EQ(town.Kitchen().CheckItemVariantUnlock(floor, "v2"), nullptr);
}

TEST(Room, RepairsOldSavesAndSkipsWhatIsDamaged) {
    TestRooms town;
    // "v9" isn't a look of the floor, so the floor falls back to "v0", while "empty" is a valid
    // state and stays.
    town.Kitchen().Deserialize(
        JsonObject::FromJson(R"({"state": {"floor": "v9", "sofa": "empty"}, "unlock": null, "reward": 1})"));
    EXPECT_EQ(town.Kitchen().GetItemState("floor") + town.Kitchen().GetItemState("sofa"), "v0empty");
    EXPECT_FALSE(town.Kitchen().RewardAvailable());
    IRoom& attic = *town.Interiors().GetRoomByName("attic");
    // The attic's record lists no items and doesn't open it by default, which leaves the saved
    // lamp as the only sign that it was in use.
    attic.Deserialize(JsonObject::FromJson(R"({"state": {"lamp": "v1"}, "unlock": []})"));
    EXPECT_TRUE(attic.IsUnlock()) << "older saves don't tell whether a room is open, but this one was furnished";
    // Damage is contained as narrowly as possible: a bad room or state resets both looks, a bad
    // floor entry leaves the sofa at "v1", and a bad unlock list leaves the floor at "v2".
    for (const auto& [kitchen, looks] : {std::pair{"1", "v0v0"},
                                         {R"({"state": 5, "unlock": []})", "v0v0"},
                                         {R"({"state": {"floor": 1, "sofa": "v1"}, "unlock": []})", "v0v1"},
                                         {R"({"state": {"floor": "v2"}, "unlock": 5})", "v2v0"}}) {
        SCOPED_TRACE(kitchen);
        town.Interiors().Deserialize(JsonObject::FromJson(fmt::format(R"({{"kitchen": {}}})", kitchen)));
        EXPECT_EQ(town.Kitchen().GetItemState("floor") + town.Kitchen().GetItemState("sofa"), looks);
        EXPECT_THAT(town.TakeLog(), testing::HasSubstr("The save is damaged"));
    }
}

TEST(Room, UnlocksAtTheRequiredLevel) {
    TestRooms town;
    town.Fill(SceneObject::Create("unlocker").Add<RoomUnlocker>(), R"({"pairs": [
        {"targetRoom": "rooms#attic", "conditions": {"type": "UnlockConditionLevel", "requiredLevel": 12}}]})");
    town.Reload();
    EXPECT_FALSE(town.Interiors().GetRoomByName("attic")->IsUnlock());
    town.Get().SetLevel(12);
    // The unlocker gets two frames to react to the new level.
    town.Step(2);
    EXPECT_TRUE(town.Interiors().GetRoomByName("attic")->IsUnlock());
}

TEST(Room, LessonsWaitForTheRightPick) {
    struct Case {
        const char *type, *fields;
    };
    // Some conditions name the room plainly and others through its database. For the progress
    // condition, junk is one step and floor the second, so both of its forms are met by the same
    // pick.
    for (const Case& c :
         {Case{"TutorialConditionWaitOpenRoomVariant", R"("_room": "kitchen", "_step": "floor")"},
          Case{"TutorialConditionWaitOpenRoomStage", R"("_room": "rooms#kitchen", "_step": "floor")"},
          Case{"TutorialConditionWaitRoomProgress", R"("roomData": "rooms#kitchen", "stepCompleted": 2)"},
          Case{"TutorialConditionWaitRoomProgress",
               R"("roomData": "rooms#kitchen", "groups": ["floor"], "levels": [1])"}}) {
        SCOPED_TRACE(c.fields);
        // Picks stay in the profile, so each case needs a world of its own.
        TestRooms town;
        town.Lesson({town.Stage(c.type, "wait", c.fields), town.Waiting("end")}).Begin();
        town.Pick("junk");
        EXPECT_EQ(town.TakeJournal(), "");
        town.Pick("floor");
        EXPECT_EQ(town.TakeJournal(), "+end");
    }
}

TEST(Room, ALessonRenovatesARoomWithoutABackgroundRoom) {
    TestRooms town;
    town.Lesson(
            {town.Stage("TutorialActionUnlockRoom", "unlock", R"("_room": "rooms#attic")"),
             town.Stage("TutorialActionEnterRoom", "enter", R"("_room": "rooms#kitchen")"),
             town.Stage("TutorialConditionWaitSelectVariant", "select", R"("_room": "rooms#kitchen", "_step": "sofa")"),
             town.Stage("TutorialActionOpenRoomVariant", "pick",
                        R"("_room": "kitchen", "_step": "sofa", "_variant": "v1")"),
             town.Stage("TutorialConditionWaitFinishRoom", "finish", R"("room": "rooms#kitchen")"),
             town.Waiting("end")})
        .Begin();
    EXPECT_TRUE(town.Interiors().GetRoomByName("attic")->IsUnlock());
    town.Pick("junk");
    town.Pick("floor");
    // Clearing the selection must not pass for selecting the sofa, or the lesson would go on and
    // pay for it.
    town.Kitchen().SelectVariant(nullptr, "");
    EXPECT_FALSE(town.Kitchen().StepPaid(town.StageOf("sofa")));
    // The right selection lets the lesson pick "v1" itself. Junk and floor are done, so only the
    // sofa's delay still keeps the room from being finished.
    town.Kitchen().SelectVariant(&town.StageOf("sofa"), "v1");
    EXPECT_EQ(town.TakeJournal(), "");
    town.Step(80);
    EXPECT_EQ(town.TakeJournal(), "+end");
}

TEST(Room, TargetsFollowTheOfferedStages) {
    TestRooms town;
    auto& targets = SceneObject::Create("targets").Add<RoomTargetUncompletedSetter>();
    targets.Init();
    town.Pick("junk");
    EXPECT_TRUE(targets.Contains(*TestItems::Record("bread")));
    // With floor done only the sofa is left, which has no price, so bread must drop out without
    // the setter being told.
    town.Pick("floor");
    EXPECT_FALSE(targets.Contains(*TestItems::Record("bread")));
}

TEST(Room, ARemasterResetsTheRoomAndPaysItBack) {
    TestRooms town;
    town.Get().SetLevel(9);
    town.Pick("floor");
    ProfileDictionary old = town.Save();
    // Makes the save older than the target version, 1.2 against 1.4, which is what makes loading
    // it reset the room.
    old["ver"] = "1.2";
    SceneObject& object = SceneObject::Create("remaster");
    // The old room carries its own prices in item 0, the coins, whereas the present floor costs
    // items 5 and 8.
    town.Fill(object.Add<RoomProgressCompensator>(), R"({"videoPrice": [{"_id": 0, "count": 2.3}], "legacyRooms": [
        {"name": "kitchen", "steps": 3, "stages": [{"name": "floor", "variant": "v2", "price": [{"_id": 0, "count": 10}]}, {"name": "floor"}]}]})");
    town.Fill(object.Add<VCRoomRemaster>(), R"({"TargetVersion": "1.4"})");
    town.Load(old);
    EXPECT_EQ(town.Kitchen().GetFinishedCount(), 0);
    EXPECT_EQ(town.Coins(), 13);
}

TEST(Room, ALessonWaitsForAnyLookToChange) {
    TestRooms town;
    town.Pick("floor");
    // The lesson names neither room nor stage, so a change of look anywhere would do.
    town.Lesson({town.Stage("TutorialConditionWaitPickRoomVariant", "wait"), town.Waiting("end")}).Begin();
    town.Pick("floor");
    EXPECT_EQ(town.TakeJournal(), "") << "the floor has this look already";
    town.Pick("floor", "v2");
    EXPECT_EQ(town.TakeJournal(), "+end");
}

}  // namespace
}  // namespace Tolvar::SDK
