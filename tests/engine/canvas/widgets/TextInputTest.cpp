/*
 * Types, presses keys and points at a text field, and checks its text, its focus and the place of
 * its label. The fixture links the field to its two labels by name through `Fill`, then collects
 * in `told` each text that `OnChanged` reports, with a bar after it. Typing reaches the field only
 * while it has the focus, which a press on it or `TakeFocus` gives, and takes effect when the
 * engine steps.
 */
#include "engine/canvas/widgets/TextInput.h"

#include "engine/canvas/Image.h"
#include "engine/canvas/TestCanvas.h"
#include "engine/device/DeviceStandIn.h"
#include "engine/types/Fields.h"
#include "engine/values/Json.h"

namespace Engine {
namespace {

class TextInputTest : public CanvasTest {
protected:
    TextInputTest() {
        Fill(R"({"label": "label", "placeholder": "hint"})");
        label.SetAlignment(TextAlignment::UpperLeft);
        field.OnChanged.Add(&root, [this](const std::string& text) { told += text + "|"; });
        engine.Step();
    }
    /// As content does it.
    void Fill(std::string_view fields) {
        // Resolves a name in the fields to the `Label` on the child of the box with that name. The
        // wanted type is ignored, so this serves only fields that refer to labels.
        class Names final : public FieldContext {
        public:
            explicit Names(SceneObject& parent) : box(parent) {}
            Object* Find(std::string_view name, const Type&) override { return box.Child(name)->Find<Label>().Get(); }

        private:
            SceneObject& box;
        };
        Names names(box);
        ReadFields(field, *Json::Read(fields).Map(), names);
    }
    /// From the upper left of the field.
    void Press(float right, float down) {
        // The box covers 540 to 740 across and 310 to 410 upwards. Screen points count from below,
        // hence the minus: `Press(10, 10)` lands on (550, 400).
        hand.Press(0, {540 + right, 410 - down});
        engine.Step();
    }

    DeviceStandIn device;
    InputSource hand;
    SceneObject& box = Add<Image>("box", root, {}, {200, 100}).GetObject();
    Label& label = Add<Label>("label", box, {}, {200, 100});
    Label& hint = Add<Label>("hint", box, {}, {200, 100});
    TextInput& field = box.Add<TextInput>();
    std::string told;
};

TEST_F(TextInputTest, TakesWhatIsTyped) {
    using enum EditKey;
    // The implicit constructors let a list of steps mix texts and keys. An empty `text` marks a
    // key.
    struct Step {
        Step(const char* typed) : text(typed) {}
        Step(EditKey pressed, bool isSelecting = false) : key(pressed), selects(isSelecting) {}
        std::string text;
        EditKey key{};
        bool selects = false;
    };
    struct Case {
        const char* name;
        const char* fields;
        std::vector<Step> steps;
        const char* text;
    };
    // In "lines", Up goes from behind "c" to behind "a", where "1" makes "a1b". Down stops at the
    // end of the shorter line, and Home goes to the start of that line, not of the text. In "a
    // full field", "Москва" loses its sixth letter to the limit and its fifth to Erase; the cow is
    // not taken, but "!" still fits.
    for (const Case& c : {
             Case{"Cyrillic", "{}", {"Щу", "кин", Erase, "т"}, "Щукит"},
             Case{"in the middle", "{}", {"Мост", Left, Left, "к", Delete}, "Мокт"},
             Case{"beyond the ends", "{}", {Erase, Left, "я", Right, Delete, "!"}, "я!"},
             Case{"over a selection", "{}", {"Город", {Left, true}, {Left, true}, "а"}, "Гора"},
             Case{"a selection erased", "{}", {"Город", {Home, true}, {Right, true}, Erase}, "Г"},
             Case{"out of a selection", "{}", {"abc", SelectAll, Left, "0", SelectAll, Right, "d"}, "0abcd"},
             Case{"cut and pasted", "{}", {"ab", {Left, true}, Cut, Home, Paste, Paste}, "bba"},
             Case{"one line", "{}", {"a", "b\nc\t\x01"}, "ab c "},
             Case{"a full field", R"({"limit": 5})", {"Москва", Erase, "🐄", "!"}, "Моск!"},
             Case{"digits", R"({"kind": "Digits"})", {"1", "x", "2.5"}, "125"},
             Case{"lines", R"({"kind": "Lines"})", {"ab", Enter, "c", Up, "1", Down, End, "2", Home, "3"}, "a1b\n3c2"},
         }) {
        SCOPED_TRACE(c.name);
        // The cases share one field, so limit and kind must go back to their defaults first. A
        // limit of 0 means none.
        Fill(R"({"limit": 0, "kind": "Line"})");
        Fill(c.fields);
        field.SetText("");
        field.TakeFocus();
        for (const Step& step : c.steps) {
            // No step comes between the inputs, so the field must take texts and keys of one frame
            // in the order in which they came.
            step.text.empty() ? hand.Edit(step.key, step.selects) : hand.Type(step.text);
        }
        engine.Step();
        EXPECT_EQ(field.Text(), c.text);
        EXPECT_EQ(label.Text(), c.text);
    }
}

TEST_F(TextInputTest, HasTheFocusUntilTheNextPressElsewhere) {
    hand.Type("lost");
    Press(10, 10);
    hand.Release(0);
    hand.Type("Ё");
    engine.Step();
    EXPECT_EQ(TextInput::Focused(), &field);
    EXPECT_FALSE(hint.IsEnabled());
    // This is the point (840, 110), well outside the box.
    Press(300, 300);
    hand.Release(0);
    hand.Type("lost");
    engine.Step();
    EXPECT_FALSE(TextInput::Focused());

    field.SetText("");
    EXPECT_TRUE(hint.IsEnabled());
    // Setting the same text again is no change, so `told` gets one bar for the emptied text, not
    // two.
    field.SetText("");
    EXPECT_EQ(told, "Ё||");

    field.TakeFocus();
    box.SetActive(false);
    EXPECT_FALSE(TextInput::Focused());
}

TEST_F(TextInputTest, FingersPlaceTheCaretAndSelect) {
    field.SetText("iiii MMMM");
    // The caret goes before the first letter, and "1" is typed there. The finger stays down, so
    // its move selects from behind the "1" to the end, and "2" replaces all of that.
    Press(1, 10);
    hand.Type("1");
    engine.Step();
    hand.Move(0, {700, 400});
    hand.Type("2");
    engine.Step();
    EXPECT_EQ(field.Text(), "12");
}

// What has no room is cut off by the field, not by its end.
TEST_F(TextInputTest, TheCaretStaysInSight) {
    label.SetOverflow({.wraps = false, .cuts = false});
    Rect::Of(&box)->SetClips(true);
    const Vec2 place = Rect::Of(&label.GetObject())->AnchoredPosition();
    field.TakeFocus();
    hand.Type("A text that is more than twice as long as the field that it is written into, and longer still");
    engine.Step(2);
    // With a text over 400 units wide, the label moves left by more than its own 200 and its
    // rectangle leaves the clipping box. It must be drawn all the same, as its text still reaches
    // into the box.
    EXPECT_TRUE(Canvas::Shows(label));
    const Vec2 shifted = Rect::Of(&label.GetObject())->AnchoredPosition();
    // The end of the text, where the caret is, meets the right edge of the field.
    EXPECT_NEAR(shifted.x, place.x + 200 - label.PreferredWidth(), 2);
    EXPECT_EQ(shifted.y, place.y);
    hand.Edit(EditKey::Home);
    engine.Step(2);
    EXPECT_EQ(Rect::Of(&label.GetObject())->AnchoredPosition(), place);
    hand.Edit(EditKey::End);
    engine.Step(2);
    Rect::Of(&label.GetObject())->SetSize({2000, 100});
    engine.Step(2);
    EXPECT_EQ(Rect::Of(&label.GetObject())->AnchoredPosition(), place) << "there is room now";
}

}  // namespace
}  // namespace Engine
