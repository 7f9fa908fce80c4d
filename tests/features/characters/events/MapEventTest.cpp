/*
 * Checks how map events choose a page, run its graph and remember the outcome. Events are built
 * from JSON pages whose conditions decide which page is active; activating the event runs that
 * page's graph, and `RunFor` carries it to its end. The fixture records starts and ends in one
 * string, which the tests compare together with the index of the active page. Saving, loading and
 * visiting another player's profile show what outlives a run, and the last tests tie events to
 * quests and tutorial stages.
 */
#include <gmock/gmock.h>

#include "characters/events/EventAppearance.h"
#include "characters/events/EventGUIHider.h"
#include "characters/events/MapEventConditions.h"
#include "characters/events/QuestLogicEvent.h"
#include "characters/events/QuestObjectiveUtilities.h"
#include "characters/TestMapEvents.h"
#include "gui/windows/GUIManager.h"
#include "world/camera/GameCamera.h"
#include "world/queue/QueueConditionEvent.h"

namespace Tolvar::SDK {

namespace {

class MapEvents : public testing::Test, public TestMapEvents {
protected:
    // The flag starts at 0, so a page from `FlagPage` is out of reach until a test sets it to 1.
    // The handlers are added to the class and not to one event, so they record the runs of every
    // event in a test.
    MapEvents() {
        Globals().Set("flag", 0);
        const Tracked* const owner = &SceneObject::Create("listener");
        MapEvent::OnActivated.Add(owner, [this](MapEvent&, EventPage& page) { runs += "+" + page.GUID(); });
        MapEvent::OnFinished.Add(
            owner, [this](const MapEvent::RunResult& run) { runs += (run.success ? "=" : "!") + run.page.GUID(); });
    }

    // The extra fields are pasted in before the closing brace, so they must start with a comma.
    static std::string FlagPage(const std::string& fields = "") {
        return R"({"guid": "flagged", "conditions": {"type": "ConditionEventFlag", "Board": {"GUID": "GLB"}, "Name": "flag", "Value": 1})" +
               fields + "}";
    }

    // The first page whose conditions hold wins. "open" (page 0) asks for a successful run of this
    // same chest, so a new chest falls back to "closed" (page 1) and moves to page 0 once that run
    // succeeds.
    MapEvent& AddChest(const std::string& children = "") {
        return AddEvent(
            "chest",
            R"({"guid": "open", "conditions": {"type": "ConditionEventComplete", "EventRef": {"GUID": "chest"}, "Result": "Success"}},
                                    {"guid": "closed", "graph": "second"})",
            "", children);
    }

    // Both have to agree: the camera has no restriction left, and the condition by which queues
    // wait for events holds.
    static bool IsInputFree() {
        return GameCamera::GetRestrictions() == Restrictions::None && MakeShared<QueueConditionEvent>()->IsValid();
    }

    // A transcript of the runs: "+" for a start, "=" for a success and "!" for a failure, each
    // followed by the page's guid. "+plain!plain" is a run of "plain" that failed. It keeps
    // growing unless a test empties it.
    std::string runs;
};

TEST_F(MapEvents, KeepTheirPageUntilTheRunHasEnded) {
    MapEvent& event = AddEvent("a", FlagPage() + R"(, {"guid": "plain", "graph": "second", "gotFinishNode": true})");
    EXPECT_EQ(PageOf(event), 1);
    event.Activate(nullptr);
    EXPECT_FALSE(IsInputFree());
    EXPECT_FALSE(event.CanBeActivated());
    // The flagged page comes first and its condition now holds, but the run in progress keeps page
    // 1. The switch to page 0 happens only after the run has ended.
    Globals().Set("flag", 1);
    EXPECT_EQ(PageOf(event), 1);

    RunFor(1.1);
    EXPECT_EQ(runs, "+plain=plain");
    EXPECT_EQ(PageOf(event), 0);
    EXPECT_TRUE(IsInputFree());
    EXPECT_FALSE(event.CanBeActivated()) << "this page has no graph";
}

TEST_F(MapEvents, ReportOneEndForARestartedRunAndForAnInstantOne) {
    MapEvent& slow = AddEvent("a", R"({"guid": "slow", "graph": "second", "Flags": "Parallel"})");
    slow.Activate(nullptr);
    // Activating again during the run restarts it. The transcript gets a second "+slow" but only
    // one "=slow", so the abandoned start reports no end of its own.
    slow.Activate(nullptr);
    EXPECT_TRUE(IsInputFree());
    RunFor(1.1);
    AddEvent("b", FlagPage(R"(, "Method": "AutoStart", "graph": "instant")"));
    // Setting the flag makes the auto-start page of "b" active, and its instant graph starts and
    // ends within this call: no time passes before the transcript is compared.
    Globals().Set("flag", 1);
    EXPECT_EQ(runs, "+slow+slow=slow+flagged=flagged");
    EXPECT_TRUE(IsInputFree());
}

TEST_F(MapEvents, FreeTheInputWhenTheyAreInterrupted) {
    Fill(SceneObject::Create("gui").Add<GUIManager>(), "{}");
    SceneObject::Create("hider").Add<EventGUIHider>();
    // Each entry ends a run from outside in another way. All must report one failure, free the
    // input and bring the UI back.
    const std::vector<std::function<void(MapEvent&)>> interruptions{
        [](MapEvent& event) { event.SetEnabled(false); }, [](MapEvent& event) { event.GetObject().SetActive(false); },
        [](MapEvent& event) { event.GetObject().DestroyNow(); }, [this](MapEvent&) { Get().Unload(); }};
    for (const auto& interrupt : interruptions) {
        // Puts the new event on "plain" again; with the flag still at 1 from the round before, it
        // would start on the flagged page.
        Globals().Set("flag", 0);
        MapEvent& event = AddEvent("a", FlagPage(R"(, "Method": "AutoStart", "graph": "second")") +
                                            R"(, {"guid": "plain", "graph": "second"})");
        event.Activate(nullptr);
        // From here the auto-start page is waiting for the run to end. The interruption must not
        // start it, which is why the transcript may hold nothing but "+plain!plain".
        Globals().Set("flag", 1);
        EXPECT_TRUE(GUIManager::IsAnyUIHidden());
        interrupt(event);
        // `std::exchange` empties the transcript as it reads it, so each round is compared alone.
        EXPECT_EQ(std::exchange(runs, {}), "+plain!plain");
        EXPECT_TRUE(IsInputFree());
        EXPECT_FALSE(GUIManager::IsAnyUIHidden());
    }
}

TEST_F(MapEvents, AChestStaysOpenedWhileItIsHiddenOrGone) {
    MapEvent& chest = AddChest();
    chest.Activate(nullptr);
    chest.Stop(false);
    EXPECT_EQ(PageOf(chest), 1) << "a failed run doesn't open it";
    chest.Activate(nullptr);
    RunFor(1.1);

    chest.GetObject().SetActive(false);
    chest.GetObject().SetActive(true);
    EXPECT_EQ(PageOf(chest), 0);
    // The chest is hidden during the first reload and destroyed before the second. Its state must
    // pass through both, though no active chest is there to supply it.
    chest.GetObject().SetActive(false);
    Reload();
    chest.GetObject().DestroyNow();
    Reload();
    // The entry is nested by the event's guid and then by the guid of the page whose condition was
    // met. It belongs to "open", not to "closed", whose graph ran.
    EXPECT_EQ(Save().at("evc_town"), R"({"chest":{"open":{"cnd":{"cmp":true}}}})");
    MapEvent& again = AddChest();
    EXPECT_EQ(PageOf(again), 0);

    // Loading an empty save closes a chest that is still in the scene. The steps after it open the
    // chest again and replace it without saving in between.
    Load({});
    EXPECT_EQ(PageOf(again), 1);
    again.Activate(nullptr);
    RunFor(1.1);
    again.GetObject().DestroyNow();
    EXPECT_EQ(PageOf(AddChest()), 0) << "it is remembered even without a save";
}

TEST_F(MapEvents, ShowTheFriendsStateDuringAVisitAndTakeNoTaps) {
    MapEvent& chest = AddChest();
    chest.Activate(nullptr);
    RunFor(1.1);
    Globals().Set("flag", 1);
    MapEvent& flagged = AddEvent("flagged", FlagPage(R"(, "graph": "second")"));
    flagged.Activate(nullptr);

    // The visited profile is empty, so the chest is closed there and the flagged event has no
    // page, which `PageOf` gives as -1. The run in progress ends as a failure when the visit
    // begins.
    Finish(Player::Create().LoadProfile({}));
    Step(20);
    EXPECT_EQ(runs, "+closed=closed+flagged!flagged");
    EXPECT_TRUE(IsInputFree());
    EXPECT_EQ(PageOf(chest), 1);
    EXPECT_EQ(PageOf(flagged), -1);
    EXPECT_FALSE(chest.CanBeActivated());

    // Reloading brings back the player's own state, with the chest opened and the flag at 1; the
    // visit has changed neither.
    Reload();
    EXPECT_EQ(PageOf(chest), 0);
    EXPECT_EQ(PageOf(flagged), 0);
}

TEST_F(MapEvents, SaveTheirVariablesOnlyOnRequest) {
    // Each run adds 1 to n. Both events start at 5 and reach 6, but only "kept" asks for its
    // variables to be saved.
    WriteGraph("count", R"({"type": "SetVariable", "variable": "$n", "value": 1, "add": true})", R"("n")");
    MapEvent& kept =
        AddEvent("kept", R"({"graph": "count"})", R"(, "variables": {"n": 5}, "serializeBlackboard": true)");
    AddEvent("lost", R"({"graph": "count"})", R"(, "variables": {"n": 5})").Activate(nullptr);
    kept.Activate(nullptr);
    Globals().Set("flag", 3);
    ProfileDictionary saved = Save();
    EXPECT_THAT(saved.at("evc_town"), testing::Not(testing::HasSubstr("lost")));

    // An empty save returns n to the 5 it was declared with, so the 6 read after the next load can
    // only come from the save.
    Load({});
    EXPECT_EQ(kept.Variables().Find("n")->Get().To<int>(), 5);
    Load(saved);
    EXPECT_EQ(kept.Variables().Find("n")->Get().To<int>(), 6);
    EXPECT_EQ(Globals().Find("flag")->Get().To<int>(), 3);

    // Mixes an unknown event, unreadable variables, an unknown page and a number where an object
    // belongs. Loading must get through all of it, log the damage and leave n at its declared 5.
    saved["evc_town"] = R"({"unknown": {"x": 1}, "kept": {"bb": "damaged", "nopage": 3}, "lost": 7})";
    Load(saved);
    EXPECT_EQ(kept.Variables().Find("n")->Get().To<int>(), 5);
    EXPECT_THAT(TakeLog(), testing::HasSubstr("The save is damaged"));
}

TEST_F(MapEvents, ConditionsAndAppearancesFollowThePage) {
    const auto follower = [this](const std::string& condition) -> MapEvent& {
        return AddEvent("follower", R"({"conditions": )" + condition + "}");
    };
    // The followers are added before the chest they refer to, so their conditions have to catch up
    // when it appears. The mask 4 stands for page index 1 here, while `EventAppearance` below uses
    // 2 for the same page: the two masks count their bits differently.
    MapEvent& whileClosed = follower(R"({"type": "ConditionEventPage", "EventRef": {"GUID": "chest"}, "PageMask": 4})");
    // Mask 1 leaves out the page with index 1, so completing "closed" must not activate this
    // follower.
    MapEvent& otherPageDone =
        follower(R"({"type": "ConditionEventComplete", "EventRef": {"GUID": "chest"}, "PageMask": 1})");
    MapEvent& counted = follower(
        R"({"type": "ConditionEventFlag", "Board": {"GUID": "late"}, "Name": "n", "Value": 2, "Comparison": "Greater"})");
    MapEvent& chest = AddChest(R"(
        {"name": "lid", "components": [{"type": "EventAppearance", "pageMask": 2, "animation": {"type": "EventAppearancePop"}}]},
        {"name": "gold", "components": [{"type": "EventAppearance", "pageMask": 1}]})");
    const SceneObject &lid = *chest.GetObject().Child("lid"), &gold = *chest.GetObject().Child("gold");
    EXPECT_TRUE(whileClosed.ActivePage() && lid.IsActive() && !gold.IsActive());

    chest.Activate(nullptr);
    RunFor(1.1);
    EXPECT_TRUE(!whileClosed.ActivePage() && !otherPageDone.ActivePage() && gold.IsActive());
    EXPECT_TRUE(lid.IsActive()) << "it is still shrinking";
    // The lid's animation delays its deactivation until after the page has changed, so it needs
    // this extra time. The gold has no animation and switches with the page.
    RunFor(0.6);
    EXPECT_FALSE(lid.IsActive());

    EXPECT_FALSE(counted.ActivePage());
    // The board "late" comes into being only now. Its n is 3, which is greater than 2, so the
    // waiting condition is met at once.
    AddEvent("late", "", R"(, "variables": {"n": 3})");
    EXPECT_TRUE(counted.ActivePage());
}

TEST_F(MapEvents, TakeTheGoodsOfAQuestOnce) {
    // A refused handover goes to "refuse" and ends the run as a failure; otherwise the graph waits
    // and then ends as a success.
    WriteGraph("trade",
               R"({"type": "EventQuestHandle", "next": {"Failed": "refuse"}}, {"type": "WaitSeconds", "next": "end"},
                           {"type": "Finish", "key": "refuse", "success": false})");
    MapEvent& trader = AddEvent("trader", R"({"guid": "t", "graph": "trade"})");
    MapEvent& marker =
        AddEvent("marker", R"({"conditions": {"type": "ConditionGotEventQuest", "eventRef": {"GUID": "trader"}}})");
    // Gives the fields of an objective without the braces around it, so that two of them can be
    // joined with "}, {" to make a quest with two objectives.
    const auto bring = [](const char* goods) {
        return fmt::format(R"("type": "QuestLogicEvent", "eventRef": {{"GUID": "trader"}}, "itemRequest": "items#{}")",
                           goods);
    };
    Install(Simple("cake", 1, "", bring("cake 1")) + ", " +
            Simple("wood", 2, "", bring("wood 5") + "}, {" + bring("wood 3")));
    using Status = QuestObjectiveUtilities::QuestCompleteStatus;
    EXPECT_TRUE(marker.ActivePage());
    EXPECT_EQ(QuestLogicEvent::GetActive(&trader).size(), 1u) << "the first quest is the fallback";

    Give("wood", 7);
    // The wood quest asks for 5 and 3, so 8 in all. Seven would cover the first objective alone,
    // but nothing may be taken unless both can be met.
    trader.Activate(nullptr);
    EXPECT_EQ(Held("wood"), 7) << "it isn't enough for both objectives";
    Give("wood", 13);
    EXPECT_EQ(QuestObjectiveUtilities::GetStatus(*Running("wood")), Status::CanGoComplete);
    // There are 7 + 13 = 20 pieces now, and handing over 8 leaves 12. The next visit finds only
    // the cake quest open and fails for want of a cake, without taking wood again.
    trader.Activate(nullptr);
    RunFor(1.2);
    trader.Activate(nullptr);
    EXPECT_EQ(runs, "+t!t+t=t+t!t");
    EXPECT_EQ(Held("wood"), 12);
    EXPECT_EQ(QuestObjectiveUtilities::GetStatus(*Running("cake")), Status::Active);
    Reload();
    EXPECT_TRUE(Claim("wood"));

    Give("cake", 1);
    trader.Activate(nullptr);
    RunFor(1.2);
    // With the cake delivered as well, no quest is left for the trader and the marker loses its
    // page.
    EXPECT_FALSE(marker.ActivePage());
}

TEST_F(MapEvents, TakeTheGoodsOnceWhileAnObjectiveWaitsForItsCondition) {
    WriteGraph("trade", R"({"type": "EventQuestHandle", "next": {"Failed": "end"}}, {"type": "WaitSeconds"})");
    MapEvent& trader = AddEvent("trader", R"({"guid": "t", "graph": "trade"})");
    Install(Simple("wood", 1, "",
                   R"("type": "QuestLogicEvent", "eventRef": {"GUID": "trader"}, "itemRequest": "items#wood 3",
        "objectiveCondition": {"type": "ConditionEventFlag", "Board": {"GUID": "GLB"}, "Name": "flag", "Value": 1})"));
    Give("wood", 10);
    // The first visit takes 3 of the 10 pieces. The objective is still unmet because the flag is
    // 0, yet the second visit must leave the 7 alone, even after a reload.
    for (int visit = 0; visit < 2; ++visit) {
        trader.Activate(nullptr);
        RunFor(1.2);
        EXPECT_EQ(Held("wood"), 7);
        Reload();
    }
    EXPECT_EQ(Progress("wood"), "0/1");
    // The goods were handed over earlier, so the flag was all that was missing and the quest can
    // be claimed without another visit.
    Globals().Set("flag", 1);
    EXPECT_TRUE(Claim("wood"));
}

TEST_F(MapEvents, AnObjectiveKeepsAConditionThatOnceHeld) {
    Install(Simple("flag", 1, "", R"("type": "QuestLogicEvent", "keepComplete": true, "objectiveCondition":
        {"type": "ConditionEventFlag", "Board": {"GUID": "GLB"}, "Name": "flag", "Value": 1})"));
    EXPECT_EQ(Progress("flag"), "0/1");
    Globals().Set("flag", 1);
    // The condition held only for a moment. "keepComplete" makes the objective hold on to it, and
    // the reload shows that this is saved too.
    Globals().Set("flag", 0);
    Reload();
    EXPECT_EQ(Progress("flag"), "1/1");
}

TEST_F(MapEvents, StagesSelectAnEventAndWaitForItsSuccess) {
    MapEvent& event = AddEvent("a", R"({"graph": "second"})");
    Tutorial& lesson = Lesson({Stage("TutorialActionSelectEvent", "select", R"("eventGuid": "a")"),
                               Stage("TutorialConditionEvent", "wait", R"("eventGuid": "a")"), Waiting("after")});
    lesson.Begin();
    EXPECT_THAT(lesson.TargetLists().UI, testing::ElementsAre(Ref(&event.GetObject())));
    // The failed run comes first and must leave the lesson where it is, with an empty journal. The
    // successful one then moves it on to "after".
    for (const bool success : {false, true}) {
        event.Activate(nullptr);
        event.Stop(success);
        EXPECT_EQ(TakeJournal(), success ? "+after" : "");
    }
}

}  // namespace

}  // namespace Tolvar::SDK
