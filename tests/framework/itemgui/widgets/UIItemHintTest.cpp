/*
 * Checks the hint window that explains an item: when it opens, moves and closes, and what its
 * timer, item counts, text width and button show. The fixture wires one hint to hand-made parts
 * and adds two item cards that act as the places a hint is opened from. Tests reach the hint by
 * tapping a card, through GUIController::ShowHint or by calling Init, and then read the parts.
 */
#include "itemgui/widgets/UIItemHint.h"

#include "core/runtime/Clocks.h"
#include "engine/canvas/LayoutItem.h"
#include "engine/canvas/widgets/Button.h"
#include "gui/lists/GUIList.h"
#include "gui/windows/GUIController.h"
#include "itemgui/TestItemGui.h"
#include "itemgui/widgets/ItemPrefab.h"

namespace Tolvar::SDK {
namespace {

class UIItemHintTest : public testing::Test, public TestItemGui {
protected:
    UIItemHintTest() {
        for (const char* label : {"#title", "#text", "#left"}) Part<Label>(label);
        Part<Image>("#picture");
        Part<Button>("#show");
        Part<LayoutItem>("#width");
        Part<Rect>("#panel");
        parts["#time"] = &SceneObject::Create("time", &root);
        Part<Label>("#count");
        parts["#card"] = &Add<ItemPrefab>(R"({"Text": "#count"})");
        Part<GUIList>("#items");
        Fill(*parts["#items"], R"({"prefab": "#card"})");
        // The list and its card prefab are complete before the hint refers to them. The settings
        // field takes several flags as one text, separated by commas.
        Fill(hint,
             R"({"titleText": "#title", "descriptionText": "#text", "descriptionLayout": "#width", "timeText": "#left",
            "timePanel": "#time", "sourceImage": "#picture", "ShowButton": "#show", "componentsItems": "#items",
            "hintTransform": "#panel", "settings": "NoCloseallOnOpen, Secondary"})");
        hint.GetObject().SetActive(true);  // once, as the interface does with all windows
        hint.GetObject().SetActive(false);
        card.GetObject().SetActive(true);
        other.GetObject().SetActive(true);
    }
    // The casts are unchecked, so Text suits only parts made as a Label, and IsShown only those
    // stored as a SceneObject, such as "#time".
    const std::string& Text(const char* name) { return static_cast<Label*>(parts[name])->Text(); }
    bool IsShown(const char* name) { return static_cast<SceneObject*>(parts[name])->IsActive(); }

    UIItemHint& hint = Add<UIItemHint>();
    ItemPrefab &card = Add<ItemPrefab>(), &other = Add<ItemPrefab>();
};

TEST_F(UIItemHintTest, ASecondTapClosesIt) {
    card.Init(Some("bread", 5));
    other.Init(Some("cake", 5));
    PointerEvent tap;
    card.OnPointerClick(tap);
    EXPECT_TRUE(hint.IsOpened());
    // A tap on another card moves the open hint there; only the repeated tap on the same card
    // closes it.
    other.OnPointerClick(tap);
    EXPECT_TRUE(hint.IsOpened());
    other.OnPointerClick(tap);
    EXPECT_FALSE(hint.IsOpened());
}

TEST_F(UIItemHintTest, ClosesWithTheWindowThatItBelongsTo) {
    auto& window = Add<WindowBase>();
    window.OpenForced();
    // The hint is opened while the window is open, and closing that window takes the hint with it.
    GUIController::ShowHint(&card.GetObject(), {.title = "bread"});
    EXPECT_TRUE(hint.IsOpened());
    window.CloseForced();
    EXPECT_FALSE(hint.IsOpened());
}

TEST_F(UIItemHintTest, CountsDown) {
    const auto show = [&](int64_t time, std::vector<HintFlags> flags) {
        // Closing first makes each call a fresh opening, so that it cannot count as a repeated
        // request for the same card. The timer returns a copy of the given time, which stays fixed
        // while the clock runs on.
        hint.CloseForced();
        GUIController::ShowHint(&card.GetObject(),
                                {.flags = std::move(flags), .timer = {&card, [time] { return time; }}});
    };
    // With TimerStopped the value is a length of time, shown as it is. Without the flag it is a
    // moment on the clock: 30 seconds ahead, less the 10 that pass, leaves 20. A moment already
    // past hides the time panel.
    show(90, {HintFlags::TimerStopped});
    EXPECT_EQ(Text("#left"), Language::SecToTime(90));
    show(Clocks::time + 30, {});
    PassTime(10);
    Step();
    EXPECT_EQ(Text("#left"), Language::SecToTime(20));
    EXPECT_TRUE(IsShown("#time"));
    show(Clocks::time - 5, {});
    EXPECT_FALSE(IsShown("#time"));
}

TEST_F(UIItemHintTest, OnlyNeedsAreComparedWithWhatThePlayerHas) {
    Own("bread", 8);
    GUIController::ShowHint(&card.GetObject(), {.items = {Some("bread", 3)}});
    EXPECT_EQ(Text("#count"), "8/3");
    // Alternate turns off the comparison, so the 8 loaves the player owns no longer appear before
    // the 3.
    GUIController::ShowHint(&other.GetObject(), {.items = {Some("bread", 3)}, .flags = {HintFlags::Alternate}});
    EXPECT_EQ(Text("#count"), "3");
}

TEST_F(UIItemHintTest, LongTextsAreWider) {
    EXPECT_EQ(hint.TextWidth(std::string(249, 'a')), 245);
    // Up to some length the width stays at 245. Here 268.4 equals 245 times the square root of 300
    // / 250, and 328.7 is the same with a further factor of 1.5 under the root.
    EXPECT_NEAR(hint.TextWidth(std::string(300, 'a')), 328.7, 0.1);
    EXPECT_NEAR(hint.TextWidth(std::string(300, 'a'), 1), 268.4, 0.1);
}

TEST_F(UIItemHintTest, TheButtonLeadsSomewhere) {
    int shown = 0;
    const Action<> show(&card, [&] { ++shown; });
    // There is one button part for two entries, and the click runs the action of the first.
    GUIController::ShowHint(&card.GetObject(), {.buttons = {{.action = show}, {.text = "never"}}});
    static_cast<Button*>(parts["#show"])->Click();
    EXPECT_EQ(shown, 1);
    EXPECT_FALSE(hint.IsOpened());
    // When an entry has both a link and an action, the link wins: the counter stays at 1 and the
    // device is asked to open the address.
    GUIController::ShowHint(&card.GetObject(), {.buttons = {{.action = show, .link = "https://example.org"}}});
    static_cast<Button*>(parts["#show"])->Click();
    EXPECT_EQ(shown, 1);
    EXPECT_THAT(device.calls, testing::ElementsAre("Open https://example.org"));
}

TEST_F(UIItemHintTest, ShowsAGivenTextUntilAskedForItAgain) {
    hint.Init("Mill", "Grinds wheat", Ref<Sprite>(), &card.GetObject());
    EXPECT_EQ(Text("#title"), "Mill");
    EXPECT_EQ(Text("#text"), "Grinds wheat");
    // Title and text are the same and only the object differs, yet this counts as asking again and
    // closes the hint.
    hint.Init("Mill", "Grinds wheat", Ref<Sprite>(), &other.GetObject());
    EXPECT_FALSE(hint.IsOpened());
}

}  // namespace
}  // namespace Tolvar::SDK
