/*
 * Drives a dialogue presenter, spawned from small JSON assets that the fixture writes, through
 * whole conversations. Each test writes a graph of nodes, starts it through an event with the
 * method "AutoStart", and then taps with `Advance` or picks an option. `RunFor` lets time pass for
 * moves and fades. The results are read from the presenter's line and speaker, from the actors'
 * anchors and from whether the event is still active.
 */
#include "characters/dialogue/DialoguePresenter.h"
#include "characters/TestMapEvents.h"
#include "core/facades/TestAds.h"
#include "core/localisation/Language.h"
#include "engine/canvas/Rect.h"
#include "gui/lists/GUIList.h"
#include "world/camera/GameCamera.h"

namespace Tolvar::SDK {

namespace {

/// A presenter without typing, and the actors "ann" and "bob", who start on the left and on the right.
class StagedDialogue : public testing::Test, public TestMapEvents {
protected:
    // All assets have to be written before the last line spawns the presenter, since its JSON
    // names the others: "actors" is the folder written in the loop and "option" is the prefab of
    // the list.
    StagedDialogue() {
        Write("NodeSettings.json",
              R"({"type": "NodeSettings", "Positions": [{"Name": "left", "Position": {"Anchor": [0, 0]}},
                                                                             {"Name": "right", "Position": {"Anchor": [1, 0]}}]})");
        for (const std::string actor : {"ann", "bob"}) Write("actors/" + actor + ".json", R"({"object": {}})");
        Write("option.json", R"({"object": {"components": [{"type": "DialogueOption"}]}})");
        Write("presenter.json", R"({"object": {"components": [
            {"type": "DialoguePresenter", "screen": "#screen", "stage": "#screen", "options": "#options", "actorFolder": "actors"},
            {"type": "GUIList", "key": "options", "prefab": "option"}], "children": [{"key": "screen", "active": false}]}})");
        presenter = Assets::Get<Template>("presenter")->Spawn().Find<DialoguePresenter>();
    }

    // The counter gives each graph its own file and event, "talk1", "talk2" and so on, so a test
    // can play several dialogues without overwriting one.
    MapEvent& Play(const std::string& nodes) {
        const std::string id = "talk" + std::to_string(++dialogues);
        Write(id + ".json", R"({"type": "DialogueTree", "actors": ["ann", "bob"], "nodes": [)" + nodes + "]}");
        return AddEvent(id, R"({"Method": "AutoStart", "graph": ")" + id + R"("})");
    }

    bool Says(const char* key) const { return presenter->Line.Value() == Language::Get(key); }
    // The cast to a reference throws `std::bad_cast` if the actor is of another type, so a wrong
    // setup fails the test instead of going unnoticed.
    AnimatedDialogueActor& Actor(const char* name) const {
        return dynamic_cast<AnimatedDialogueActor&>(*presenter->ProvideActor(name));
    }
    // Compares directly with the anchors in NodeSettings.json: 0 is "left" and 1 is "right".
    float Place(const char* name) const { return Actor(name).Find<Rect>()->LowerAnchor().x; }
    std::vector<Ref<DialogueOption>> Options() const { return presenter->Find<GUIList>()->Items<DialogueOption>(); }
    // The options are fetched anew for each call, so the index counts those shown at this moment;
    // `at` throws if there are fewer.
    void Choose(size_t index) const { Options().at(index)->Choose.Value()(); }

    // Doubled braces are literal ones for `fmt::format`; only the single pair takes the duration.
    // The target is "right" shifted by -0.2, so an actor ends at x = 1 - 0.2 = 0.8.
    static std::string Move(double seconds) {
        return fmt::format(
            R"({{"type": "ActorSetPosition", "Position": {{"type": "ActorPositionTransition", "Duration": {}, "Ease": "linear",
            "To": {{"type": "ActorPositionRelative", "AnchorAdd": [-0.2, 0], "BasePosition": {{"type": "ActorPositionDefault", "sourceName": "right"}}}}}}}})",
            seconds);
    }

    Ref<DialoguePresenter> presenter;
    int dialogues = 0;
};

TEST_F(StagedDialogue, PlacesNamesAndHidesActors) {
    MapEvent& event = Play(R"({"type": "ActorSetName", "ActorName": "stranger"}, {"type": "Say", "text": "one"},
        {"type": "Say", "actor": "bob", "text": "two"}, {"type": "ActorSetActive"}, {"type": "ActorSetVisible", "Actors": ["ann", "nobody"]},
        {"type": "ActorSetExpression", "Expressions": [{"ActorName": "bob"}]}, {"type": "WaitForInput"})");
    EXPECT_EQ(presenter->Speaker.Value(), Language::Get("stranger"));
    EXPECT_FALSE(GameCamera::IsRestricted(Restrictions::UI));
    presenter->Advance();
    EXPECT_EQ(presenter->Speaker.Value(), Language::Get("bob"));
    EXPECT_EQ(Place("ann"), 0);
    EXPECT_EQ(Place("bob"), 1);

    presenter->Advance();
    presenter->Advance();  // Nothing waits for a tap while the actor fades out.
    EXPECT_TRUE(!Actor("ann").IsVisible() && Actor("bob").IsVisible());
    RunFor(0.6);
    // The event is still active because the graph has now reached "WaitForInput": the tap made
    // during the fade was not kept for it.
    EXPECT_TRUE(!Actor("bob").IsVisible() && event.IsActive());
    presenter->Advance();
    EXPECT_FALSE(event.IsActive());
    EXPECT_FALSE(GameCamera::GotPermissions(presenter));
}

TEST_F(StagedDialogue, ContinuesOnceAfterATransition) {
    struct Case {
        const char* name;
        double duration;
        bool skips;
        // The move is linear from 0 to 0.8, so one that lasts a second is at 0.4 after half of it.
        // A skipped or instant one is already at 0.8.
        float placeAfterHalfASecond;
    };
    for (const Case& c :
         {Case{"played", 1, false, 0.4f}, Case{"skipped", 1, true, 0.8f}, Case{"instant", 0, false, 0.8f}}) {
        SCOPED_TRACE(c.name);
        MapEvent& event =
            Play(R"({"type": "ActorSetActive"}, )" + Move(c.duration) + R"(, {"type": "Say", "text": "one"})");
        if (c.skips) presenter->Advance();
        RunFor(0.5);
        EXPECT_NEAR(Place("ann"), c.placeAfterHalfASecond, 0.02);
        // This outlasts the wait of about five seconds in GoesOnIfNobodyPlaysATransition. If the
        // dialogue went on a second time by then, it would have left "one" and the next check
        // would fail.
        RunFor(6);
        EXPECT_TRUE(Says("one"));
        presenter->Advance();
        EXPECT_FALSE(event.IsActive());
    }
}

TEST_F(StagedDialogue, GoesOnAtOnceIfTheActorIsAlreadyThere) {
    // `substr(1)` drops the opening brace of the move, so that the key becomes part of the same
    // node. The line leads back to that key, which makes a loop.
    Play(R"({"key": "again", )" + Move(0.2).substr(1) + R"(, {"type": "Say", "text": "one", "next": "again"})");
    // In the first round the actor travels for 0.2 seconds; in the second it already stands at the
    // target, and the dialogue must still go on.
    for (int round = 0; round < 2; ++round) {
        RunFor(0.5);
        EXPECT_TRUE(presenter->CanContinue.Value());
        presenter->Advance();
    }
}

TEST_F(StagedDialogue, GoesOnIfNobodyPlaysATransition) {
    Play(Move(1) + R"(, {"type": "Say", "text": "one"})");
    // The move has begun by now, so a disabled actor leaves nobody to report its end. The dialogue
    // has to go on by itself, with a message in the log.
    Actor("ann").SetEnabled(false);
    RunFor(5.1);
    EXPECT_TRUE(TakeLog().starts_with("OnComplete was not called."));
    EXPECT_TRUE(Says("one"));
}

TEST_F(StagedDialogue, TakesThePriceOrShowsTheVideoOfAChoice) {
    TestAds& ads = TestAds::Install();
    // "next" maps the text of an option to the node that follows. Paying and watching return to
    // "ask", and "leave", which depends on an earlier choice, joins the list only after one of
    // them has succeeded.
    Play(
        R"({"type": "MultipleChoice", "key": "ask", "next": {"pay": "ask", "watch": "ask", "leave": "end"}, "options": [
        {"text": "pay", "condition": {"type": "ItemRequired", "ID": 0, "Count": 7}},
        {"text": "watch", "condition": {"type": "AdRequired"}}, {"text": "leave", "condition": {"type": "ChoiceMade"}}]})");
    Choose(0);
    Choose(1);
    ads.Finish(TestAds::ClosedEarly);
    EXPECT_EQ(Options().size(), 2u) << "neither option has been taken";

    Give("coin", 10);
    // Ten coins less the price of 7 leave 3, and "leave" is now the third option.
    Choose(0);
    EXPECT_EQ(Held("coin"), 3);
    EXPECT_EQ(Options().size(), 3u);
    Choose(1);
    // Set before the video finishes, because finishing leads back to "ask", where "watch" is
    // offered only while another video is loaded.
    ads.SetLoaded(false);
    ads.Finish();
    EXPECT_EQ(Options().size(), 2u) << "there is no further video";
    // With "watch" gone, index 1 is "leave". "pay" keeps index 0 although 3 coins don't cover its
    // price.
    Choose(1);
    EXPECT_TRUE(Options().empty());
}

TEST_F(StagedDialogue, ShowsOneDialogueAfterAnother) {
    MapEvent& first = Play(R"({"type": "Say", "text": "one"})");
    MapEvent& second = Play(R"({"type": "Say", "text": "two"})");
    EXPECT_TRUE(Says("one"));
    // Stopping the first dialogue is enough to bring up the second, which started while the first
    // was on screen and had to wait; no tap is needed.
    first.Stop(false);
    EXPECT_TRUE(Says("two"));
    presenter->Advance();
    EXPECT_FALSE(second.IsActive());
}

}  // namespace

}  // namespace Tolvar::SDK
