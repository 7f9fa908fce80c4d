/*
 * Tests layout groups, a carousel, text helpers, sprite loading and the waiting window. Most tests
 * build a widget from JSON on the fixture's canvas, step the engine and check sizes or texts.
 * Steps with an explicit duration stand for slow frames. The waiting window is tested with a
 * window game of its own, because it is reached through a static request and not through the
 * layout.
 */
#include "gui/controls/DeliverableSpriteLoader.h"
#include "gui/controls/UIAwait.h"
#include "gui/lists/EnhancedScrollRect.h"
#include "gui/TestWidgets.h"
#include "gui/texts/SpriteText.h"
#include "gui/texts/TextKinds.h"
#include "gui/windows/TestWindows.h"

namespace Tolvar::SDK {
namespace {

using StockWidgets = WidgetTest;

TEST_F(StockWidgets, ATiledRowGivesItsFlexiblePartWholeTiles) {
    // The fixed part takes 300 of 500, which leaves 200. With tiles of 45 that is 4.4 tiles:
    // rounding gives 4, or 180, and rounding up gives 5, or 225, which is more than the space
    // left. A tile size of 0 turns the rounding off.
    for (const auto& [settings, width] : {std::pair{R"("Rounding": "Round")", 180.0f},
                                          {R"("Rounding": "Ceil")", 225.0f},
                                          {R"("TileSize": 0)", 200.0f}}) {
        SceneObject& row =
            Build(R"({"components": [{"type": "Rect", "size": [500, 50]}, {"type": "TiledLayoutGroup", )" +
                  std::string(settings) + R"(}], "children": [
            {"components": [{"type": "Rect"}, {"type": "LayoutItem", "preferred": [300, 10]}]},
            {"name": "tiles", "components": [{"type": "Rect"}, {"type": "LayoutItem", "flexible": [1, 0]}]}]})");
        Step(10);
        EXPECT_FLOAT_EQ(row.Child("tiles")->Find<Rect>()->Size().x, width) << settings;
    }
}

TEST_F(StockWidgets, AFlexibleGridScalesOnlyTheAxesThatHaveAPreset) {
    Build(
        R"({"components": [{"type": "Rect", "size": [400, 400]}, {"type": "FlexibleGridLayoutGroup", "presetSize": [200, 0]}],
              "children": [{"name": "cell", "components": [{"type": "Rect"}]}]})");
    Step(10);
    // The preset has 0 for the height, which means none, so the height stays at 100 while the
    // width becomes 200.
    EXPECT_TRUE(Part<Rect>("cell").Size() == Vec2(200, 100));
}

TEST_F(StockWidgets, ACarouselSnapsToTheNearestElement) {
    // Continues an object after its name and closes it, so each card is written as an opening
    // brace, a name and this text.
    const std::string card = R"(, "components": [{"type": "Rect"}, {"type": "ScrollRectElement"}],
                                "children": [{"components": [{"type": "Rect"}]}]})";
    auto& carousel = Build<EnhancedScrollRect>(R"({"name": "view", "components": [{"type": "Rect"},
        {"type": "CustomScrollRect", "key": "scroll", "content": "#content", "vertical": false},
        {"type": "EnhancedScrollRect", "scrollRect": "#scroll", "enableSnapping": true}],
        "children": [{"components": [{"type": "Rect", "key": "content", "size": [300, 100]}, {"type": "Row"}],
                      "children": [{"name": "a")" +
                                               card + R"(, {"name": "b")" + card + R"(, {"name": "c")" + card + "]}]}");
    Step(2);
    EXPECT_NEAR(Part<ScrollRectElement>("a").EffectPower(), 1, 0.02);
    // Leaves the content between a and b, nearer to b. Setting the position is no drag, so the
    // event is raised by hand to make the carousel react.
    Part<CustomScrollRect>("view").SetPosition({0.4f, 0});
    Part<CustomScrollRect>("view").OnDragEvent.Raise();
    Step(64);
    EXPECT_TRUE(carousel.IsSnapped());
    EXPECT_NEAR(Part<ScrollRectElement>("b").EffectPower(), 1, 0.02);
    // The element left behind loses its effect entirely, not just in part.
    EXPECT_EQ(Part<ScrollRectElement>("a").EffectPower(), 0);
}

TEST_F(StockWidgets, ACounterCatchesUpAfterASlowFrame) {
    auto& counter = Build<CounterText>(
        R"({"name": "count", "components": [{"type": "Label", "key": "label"}, {"type": "CounterText", "text": "#label"}]})");
    counter.RunCounter(10, 0);
    // The first count happens at once, before any step.
    EXPECT_EQ(Part("count").Text(), "9");
    Step(1, 0.25);
    // One frame of a quarter second covers four counts, so the counter must not limit itself to
    // one per frame.
    EXPECT_EQ(Part("count").Text(), "5");
    Step(2, 1);
    // Far more time passes than the rest needs, and the counter stops at 0.
    EXPECT_EQ(Part("count").Text(), "0");
}

TEST_F(StockWidgets, ALongTextIsScaledDownAndCopiedWithAFactor) {
    Build(
        R"({"name": "long", "components": [{"type": "Rect", "size": [60, 40]}, {"type": "AutoSizingText", "key": "master"},
        {"type": "TextSlave", "master": "#master", "slave": "#slave", "useMultiplicator": true, "multiplicator": 1.5}],
        "children": [{"name": "copy", "components": [{"type": "Label", "key": "slave"}]}]})");
    Label& label = Part("long");
    label.SetText("1,000 coins");
    Step();
    // The text is fitted to nine tenths of the width: 60 gives 54.
    EXPECT_NEAR(label.PreferredWidth() * label.GetObject().LocalScale().x, 54, 0.01);
    // The copy takes the number out of the text, without the comma and the word, and multiplies
    // it: 1000 * 1.5 = 1500.
    EXPECT_EQ(Part("copy").Text(), "1500");
}

TEST_F(StockWidgets, ASpriteLoadThatWasReleasedReportsNothing) {
    auto& loader =
        Build<DeliverableSpriteLoader>(R"({"components": [{"type": "Image"}, {"type": "DeliverableSpriteLoader"}]})");
    loader.Load("missing", "gem");
    // The load is released before any step, so its failure must not be reported.
    loader.Unload();
    Step(8);
    EXPECT_THAT(TakeLog(), testing::Not(testing::HasSubstr("Sprite load failed.")));
    // The same load without a release does report within as many steps, which shows that the
    // silence above came from Unload().
    loader.Load("missing", "gem");
    Step(8);
    EXPECT_THAT(TakeLog(), testing::HasSubstr("Sprite load failed."));
}

TEST_F(StockWidgets, IconNamesAreReplacedExceptInTextWithoutMarkup) {
    // The icon data must exist before the label is built, as the label replaces names in its first
    // text.
    Write("emoji.json", R"({"type": "EmojiData", "emojisList": [{"name": ":coin:"}]})");
    TestItems::Fill(*DataManager::Instance(), R"({"allAssets": ["items", "emoji"]})");
    auto& label = Build<SpriteText>(R"({"components": [{"type": "SpriteText", "text": "<b>Да</b>\n:coin: 5"}]})");
    EXPECT_EQ(label.Text(), "<b>Да</b>\n@ 5");
    EXPECT_TRUE(label.ShowsEmoji());
    // Without markup the name is ordinary text, so no icon is shown for it.
    label.SetMarkup(false);
    label.SetText(":coin:");
    EXPECT_FALSE(label.ShowsEmoji());
}

// The task behind each request; it lasts long enough for the test to act while it runs.
Routine<> WaitOneSecond() { co_await Seconds(1); }

TEST(UIAwait, CallsBackOnceForEachAcceptedTask) {
    TestWindows game;
    auto& window = game.Add<UIAwait>();
    game.Begin();
    std::string heard;
    const auto request = [&](std::string name) {
        // The name is copied because the callbacks run after this lambda has returned; the string
        // they write to lives as long as the test.
        GUIController::ShowAwaitUI(Bind<&WaitOneSecond>(),
                                   Action<>(&window, [&heard, name] { heard += name + " done;"; }),
                                   Action<>(&window, [&heard, name] { heard += name + " cancelled;"; }));
    };
    request("a");
    // A task is already running, so this request is refused and neither of its callbacks is
    // called.
    request("dropped");
    game.Step(32);
    // Closing the window cancels the running task, which makes room for the next request.
    window.Close();
    request("b");
    game.Step(40);
    // Task b is still running here, so the window must stay open until it is done, and then close
    // by itself.
    EXPECT_TRUE(window.IsOpened());
    game.Step(40);
    EXPECT_EQ(heard, "a cancelled;b done;");
    EXPECT_FALSE(window.IsOpened());
}

}  // namespace
}  // namespace Tolvar::SDK
