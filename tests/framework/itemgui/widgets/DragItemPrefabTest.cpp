/*
 * Tests a card that can be dragged, shown either as a recipe or as one of its components. The
 * fixture fills the card with named parts and writes its static drag events into one string, so
 * that their order and number can be compared at once. Tests initialise the card first, since its
 * mode, text and readiness to be dragged follow from the recipe and the options given.
 */
#include "itemgui/widgets/DragItemPrefab.h"

#include "core/runtime/Clocks.h"
#include "gui/fonts/FontColorSettings.h"
#include "gui/sliders/UIValueSlider.h"
#include "itemgui/TestItemGui.h"
#include "presentation/modes/ModeSwitcher.h"

namespace Tolvar::SDK {
namespace {

class DragItemPrefabTest : public testing::Test, public TestItemGui {
protected:
    DragItemPrefabTest() {
        // These two parts aren't kept as fields, but the card's JSON refers to them by name, so
        // they have to exist before it is filled.
        Part<Label>("#level");
        Part<UIValueSlider>("#bar");
        Fill(Part<ModeSwitcher>("#modes"), R"({"ModeObjects": [{}, {}, {}]})");
        Fill(card, R"({"Image": "#icon", "Text": "#text", "NeedLevelText": "#level", "Progress": "#bar",
                       "modes": "#modes", "DefaultTextColor": "#102030"})");
        card.GetObject().SetActive(true);
        DragItemPrefab::OnDragStart.Add(&card, [this](int id) { heard += "start " + std::to_string(id) + "; "; });
        DragItemPrefab::OnDragEnd.Add(&card, [this](int id, bool isCancelled) {
            heard += (isCancelled ? "cancel " : "end ") + std::to_string(id) + "; ";
        });
    }
    // The cake needs 3 loaves of bread, and its own ID is 10, which is the number heard in the
    // drag events.
    Shared<ItemCraftData> Recipe(int level) const {
        auto recipe = MakeShared<ItemCraftData>(Record("cake"));
        recipe->Level = level;
        recipe->Components = {{Record("bread"), 3}};
        return recipe;
    }

    Image& icon = Part<Image>("#icon");
    Label& text = Part<Label>("#text");
    DragItemPrefab& card = Add<DragItemPrefab>();
    std::string heard;
    using Mode = DragItemPrefab::ItemMode;
};

TEST_F(DragItemPrefabTest, ARecipeWaitsForItsLevel) {
    const auto recipe = Recipe(12);
    card.Init(recipe, {});
    EXPECT_FALSE(card.IsActive());
    EXPECT_EQ(card.Mode(), Mode::Inactive);
    EXPECT_EQ(static_cast<Label*>(parts["#level"])->Text(), "12");
    PointerEvent event;
    // A locked recipe ignores the drag altogether, so not even a start is heard.
    card.OnBeginDrag(event);
    EXPECT_EQ(heard, "");

    Own("cake", 7);
    // The forced option passes over the level. The card then shows the owned count in place of the
    // level label.
    card.Init(recipe, {.forced = true});
    EXPECT_TRUE(card.IsActive());
    EXPECT_EQ(text.Text(), "7");
    EXPECT_FALSE(static_cast<Label*>(parts["#level"])->GetObject().IsActive());
}

TEST_F(DragItemPrefabTest, AComponentTellsWhetherItSuffices) {
    Own("bread", 2);
    const auto recipe = Recipe(1);
    // With a component index the card stands for that ingredient. Its text is the owned count
    // alone; whether it reaches the 3 needed is told by colour and mode.
    card.Init(recipe, {.component = 0});
    EXPECT_EQ(text.Text(), "2");
    EXPECT_EQ(text.GetColor(), FontColorSettings::BadColor());
    EXPECT_EQ(card.Mode(), Mode::NotEnough);
    Own("bread", 3);
    card.Init(recipe, {.component = 0});
    EXPECT_EQ(text.GetColor(), Color::FromHex(0x102030));
    EXPECT_EQ(card.Mode(), Mode::Enough);
}

TEST_F(DragItemPrefabTest, ADragTellsItsBeginningAndItsEnd) {
    card.Init(Recipe(1), {});
    const Vec3 rest = icon.GetObject().Position();
    // A drag has to cover 64 units to count. One of 63 is reported as cancelled, and in both cases
    // the icon goes back to its place.
    for (const auto& [way, told] : {std::pair{63.0f, "cancel 10; "}, {64.0f, "end 10; "}}) {
        heard.clear();
        PointerEvent event{.pressPosition = {100, 100}, .position = {100 + way, 100}};
        card.OnBeginDrag(event);
        card.OnDrag(event);
        EXPECT_FALSE(icon.GetObject().Position() == rest);
        card.OnEndDrag(&event);
        EXPECT_EQ(heard, std::string("start 10; ") + told);
        EXPECT_EQ(icon.GetObject().Position(), rest);
    }
    // However it ends.
    heard.clear();
    PointerEvent event;
    card.OnBeginDrag(event);
    // Hiding the card in the middle of a drag must still send an end, or listeners would wait for
    // one forever.
    card.GetObject().SetActive(false);
    EXPECT_EQ(heard, "start 10; cancel 10; ");
    EXPECT_FALSE(card.IsDragging());
}

TEST_F(DragItemPrefabTest, ACountdownEndsOnce) {
    int ends = 0;
    card.Init(Recipe(1), {});
    card.StartTimer(Deadline::In(5), 10, Action<>(&card, [&] { ++ends; }));
    // PassTime moves the clock and Step lets the card notice it. After 4 of 5 seconds nothing has
    // ended, at 5 the action runs, and at 6 it must not run again.
    PassTime(4);
    Step();
    EXPECT_EQ(ends, 0);
    PassTime(1);
    Step();
    PassTime(1);
    Step();
    EXPECT_EQ(ends, 1);
}

}  // namespace
}  // namespace Tolvar::SDK
