/*
 * Tests small text, layout and button widgets, each built from JSON on the canvas of the shared
 * fixture. Most tests build a layout, let some steps pass so that it settles, and then compare
 * positions, meshes or texts; others call the widget directly and record what it reports in a
 * string. The icon tests must add their icon data before they build a text that uses it. The
 * window test replaces the fixture's screen with a manager of its own.
 */
#include "core/runtime/Messages.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/widgets/Button.h"
#include "engine/gpu/Pixels.h"
#include "gui/binding/BDValues.h"
#include "gui/controls/ButtonKinds.h"
#include "gui/controls/TightImage.h"
#include "gui/controls/ViewHelpers.h"
#include "gui/controls/WindowBlocker.h"
#include "gui/TestWidgets.h"
#include "gui/texts/SpriteText.h"
#include "gui/texts/TextKinds.h"
#include "gui/windows/GUIController.h"
#include "gui/windows/WindowBase.h"

namespace Tolvar::SDK {
namespace {

// Gives the typing view a path to bind to, as it reads its text from a model.
class SpokenLine final : public Component {
public:
    static void Describe(TypeBuilder<SpokenLine>& type) {
        type.Name("SpokenLine").Base<Component>().Property("Line", &SpokenLine::line);
    }

    BDString line;
};

class SmallWidgets : public WidgetTest {
protected:
    // Makes ":coin:" a known icon name. The data manager has to list the new asset as well, so
    // writing the file alone is not enough.
    void AddCoinIcon() {
        Write("emoji.json", R"({"type": "EmojiData", "emojisList": [{"name": ":coin:"}]})");
        TestItems::Fill(*DataManager::Instance(), R"({"allAssets": ["items", "emoji"]})");
    }

    /// Returns the JSON of children with these one-letter names, each of which has its name as its key.
    static std::string Children(std::string_view names) {
        std::string list;
        for (const char name : names) {
            // Doubled braces are literal ones in a format string. The comma goes before each entry
            // but the first, so "ab" gives two objects with one comma between them.
            list += fmt::format(R"({1}{{"name": "{0}", "key": "{0}", "components": [{{"type": "Rect"}}]}})", name,
                                list.empty() ? "" : ",");
        }
        return R"("children": [)" + list + "]";
    }
    // Uses the world position, so that objects below different parents can be compared.
    Vec3 PlaceOf(std::string_view name) const { return Part<Rect>(name).GetObject().Position(); }
};

TEST_F(SmallWidgets, AnIconTakesThePlaceOfItsPlaceholderBehindTagsAndLineBreaks) {
    AddCoinIcon();
    // This label spells out the placeholder "@" that stands for the icon in the second text, so
    // its mesh shows where the icon belongs.
    Build(R"({"name": "plain", "components": [{"type": "Label", "text": "<b>Да</b> a\nb @ 5"}]})");
    Build(R"({"components": [{"type": "SpriteText", "text": "<b>Да</b> a\nb :coin: 5"}]})");
    Step(10);
    GraphicMesh placeholder;
    const std::vector<Gpu::Vertex>& letters = Part("plain").Mesh().vertices;
    // Six visible characters with four vertices each; tags, spaces and the line break add none.
    // The "@" is the fifth character, hence vertices 16 to 19.
    ASSERT_EQ(letters.size(), 6 * 4);
    placeholder.vertices.assign(letters.begin() + 4 * 4, letters.begin() + 5 * 4);
    const Rectangle icon = Part<Graphic>("EmojiCanvas").Mesh().Extent();
    EXPECT_LT((icon.Center() - placeholder.Extent().Center()).Length(), 0.01);
    EXPECT_GE(icon.size.y, placeholder.Extent().size.y - 0.01);
}

TEST_F(SmallWidgets, AnIconIsTypedAsOneCharacter) {
    AddCoinIcon();
    Type::Register<SpokenLine>();
    auto& speaker = Build<SpokenLine>(R"({"name": "words", "components": [{"type": "SpokenLine"},
        {"type": "SpriteText"}, {"type": "BindTextAnimated", "path": "Line"}]})");
    speaker.line.SetValue("5 :coin:!");
    for (int frame = 0; frame < 20; ++frame) {
        Step();
        // Checked in each frame, because a name typed letter by letter would show a colon for a
        // moment.
        EXPECT_THAT(Part("words").Text(), testing::Not(testing::HasSubstr(":")));
    }
    EXPECT_EQ(Part("words").Text(), "5 @!");
}

TEST_F(SmallWidgets, ATextThatWasSetWhileItHadNoRoomIsFittedWhenItAppears) {
    auto& label = Build<AutoSizingText>(
        R"({"active": false, "components": [{"type": "Rect", "size": [0, 40]}, {"type": "AutoSizingText"}]})");
    // The width is 0 and the object inactive, so no useful scale can be found yet. It has to be
    // worked out when the label appears.
    label.SetText("A rather long name");
    Step();
    label.Find<Rect>()->SetSize({100, 40});
    label.GetObject().SetActive(true);
    // The text is fitted to nine tenths of the width: 100 gives 90.
    EXPECT_NEAR(label.PreferredWidth() * label.GetObject().LocalScale().x, 90, 0.01);
}

TEST_F(SmallWidgets, AnEditedTextChangesOnlyWhenItIsConfirmed) {
    auto& name =
        Build<EditableText>(R"({"name": "name", "components": [{"type": "Label", "key": "label", "text": "Ann"},
                                                                        {"type": "EditableText", "text": "#label"}]})");
    std::string heard;
    name.OnChangeText.Add(&name, [&](const std::string& text) { heard += text + ";"; });
    GUIController::Elements shown;
    // Keeps the elements of the latest dialog only, so typing and confirming act on the edit that
    // was started last.
    GUIController::CallDialog.Add(&name, [&](const GUIController::DialogRequest& dialog) { shown = dialog.elements; });
    const auto type = [&](const std::string& text) {
        dynamic_cast<GUIController::TextInput&>(*shown[0]).OnChange(text);
    };
    const auto confirm = [&] { dynamic_cast<GUIController::ButtonDefault&>(*shown[2]).Action(); };

    name.StartEdit();
    type("abandoned");
    // A new edit starts from the label's text, not from the abandoned input, so confirming it
    // reports "Ann".
    name.StartEdit();
    confirm();
    name.StartEdit();
    type("<b>Bob");
    confirm();
    EXPECT_EQ(heard, "Ann;<b>Bob;");
    // Markup is off, so a tag that the user types appears as plain characters and does not format
    // the label.
    EXPECT_FALSE(Part("name").HasMarkup());
    TakeLog();  // the fixture has no language tables
}

TEST_F(SmallWidgets, AnOutlineCutsOffOnlyTransparentCorners) {
    auto& outline = Build<SpriteOutline>(R"({"components": [{"type": "SpriteOutline"}]})");
    Gpu::Pixels atlas(128, 64);
    for (int y = 0; y < 40; ++y) {
        // Fills the triangle x + y < 40 of a 40 by 40 sprite that starts at x = 64, which leaves
        // the corner opposite its origin transparent.
        for (int x = 0; x < 40 - y; ++x) atlas.Set(64 + x, y, {255, 255, 255, 255});
    }
    outline.Measure(atlas, {{64, 0}, {40, 40}});
    GraphicMesh mesh;
    // The quad is 80 units wide for 40 pixels, so one pixel is two units. The texture coordinates
    // are the sprite's pixels divided by the atlas size: 64 / 128 = 0.5.
    mesh.AddQuad({{0, 0}, {80, 80}}, {{0.5f, 0}, {40 / 128.0f, 40 / 64.0f}}, {});
    outline.EditMesh(mesh);

    float area = 0;
    for (size_t i = 0; i < mesh.indices.size(); i += 3) {
        const auto corner = [&](size_t k) { return mesh.vertices[mesh.indices[i + k]].position; };
        // Half the length of the cross product is the area of a triangle.
        area += Cross(corner(1) - corner(0), corner(2) - corner(0)).Length() / 2;
    }
    // Two pixels of margin are 4 units, so the triangle cut off has sides of 76: 6400 - 2888 =
    // 3512.
    EXPECT_NEAR(area, 80 * 80 - 76 * 76 / 2, 0.1);  // the upper right half is gone, less a margin of two pixels
}

TEST_F(SmallWidgets, ACurvedRowRaisesItsMiddleAndStaysPutWhenItIsLaidOutAgain) {
    SceneObject& row = Build(R"({"components": [{"type": "Rect", "size": [300, 100]},
        {"type": "CurvedLayout", "CurveOffset": [0, 10], "Rotation": 5}], )" +
                             Children("abc") + "}");
    // The second width forces a new layout. Offsets added to the previous ones would grow in that
    // round, so the same heights and tilt are expected twice.
    for (const float width : {300.0f, 400.0f}) {
        row.Find<Rect>()->SetSize({width, 100});
        Step(10);
        EXPECT_NEAR(row.Child("a")->LocalPosition().y, -15, 0.01);
        EXPECT_NEAR(row.Child("b")->LocalPosition().y, 15, 0.01);
        EXPECT_NEAR(row.Child("a")->LocalRotation().ToEuler().z, 15, 0.01);
    }
}

TEST_F(SmallWidgets, SurplusChildrenShareTheLastMarker) {
    Build(
        R"({"children": [{"key": "first", "position": [10, 0, 0]}, {"name": "last", "key": "last", "position": [0, 70, 0]},
        {"components": [{"type": "Rect"}, {"type": "FixedLayoutGroup", "Positions": ["#first", "#last"]}], )" +
        Children("abc") + "}]}");
    Step(10);
    // Child a stands at the first marker, to the right, and b at the last, higher up. No marker is
    // left for c, so it shares the one of b.
    EXPECT_GT(PlaceOf("a").x, PlaceOf("b").x);
    EXPECT_GT(PlaceOf("b").y, PlaceOf("a").y);
    EXPECT_EQ(PlaceOf("c"), PlaceOf("b"));
}

TEST_F(SmallWidgets, ACycleBeginsWithItsSecondEntryAndAcceptsAnEmptyList) {
    // Both components have no entries here; building them must simply work.
    Build(R"({"components": [{"type": "ChangeMode"}, {"type": "ColorChanger"}]})");
    SceneObject& cycle = Build(R"({"components": [{"type": "ChangeMode", "delay": 1, "list": ["#a", "#b", "#c"]}], )" +
                               Children("abc") + "}");
    std::string shown;
    for (int i = 0; i < 4; ++i) {
        // The search skips inactive objects, so this adds the one entry that is shown. Each round
        // waits a little longer than the delay, which gives b, c, a and b again.
        for (const Ref<Rect>& entry : cycle.FindAllBelow<Rect>()) shown += entry->Name();
        Step(66);
    }
    EXPECT_EQ(shown, "bcab");
}

TEST_F(SmallWidgets, AReusedButtonItemRunsOnlyItsNewestAction) {
    auto& item = Build<SimpleTextButton>(R"({"components": [{"type": "Button"}, {"type": "SimpleTextButton"}]})");
    std::string heard;
    item.Init(Action<>(&item, [&] { heard += "old;"; }), "");
    // A pooled item is set up again without a Deinit() in between, so Init() has to drop the
    // earlier action itself.
    item.Init(Action<>(&item, [&] { heard += "new;"; }), "");
    item.Find<Button>()->OnClick.Raise();
    item.Deinit();
    // After Deinit() a click runs nothing, so the string does not grow.
    item.Find<Button>()->OnClick.Raise();
    EXPECT_EQ(heard, "new;");
}

// A condition that the test opens by hand.
class DoorLatch final : public UnlockCondition {
public:
    static void Describe(TypeBuilder<DoorLatch>& type) { type.Name("DoorLatch").Base<UnlockCondition>(); }

    // Static, because the JSON creates the instance and the test never holds it. The value
    // outlives a test, so it is reset before use.
    static inline bool isOpen = false;

private:
    bool IsDynamicCondition() const override { return true; }
    bool CheckUnlocked(bool) override { return isOpen; }
};

TEST_F(SmallWidgets, ABlockedWindowOpensOnceItsConditionIsMet) {
    Type::Register<DoorLatch>();
    DoorLatch::isOpen = false;
    screen = nullptr;  // a manager finds its windows when it is created, so this test brings its own
    auto& window = Build<WindowBase>(R"({"components": [{"type": "GUIManager"}],
        "children": [{"active": false, "components": [{"type": "Rect"}, {"type": "WindowBase"},
            {"type": "WindowBlocker", "windowType": "WindowBase", "condition": {"type": "DoorLatch"},
             "useCustomMessage": true, "messageTag": "no"}]}]})");
    int toasts = 0;
    Messages::OnMessageShowRequested.Add(&window, [&] { ++toasts; });
    Step(10);
    window.Open();
    EXPECT_FALSE(window.IsOpened());
    DoorLatch::isOpen = true;
    window.Open();
    EXPECT_TRUE(window.IsOpened());
    // Only the refused attempt shows a message; the one that opened the window adds none.
    EXPECT_EQ(toasts, 1);
    TakeLog();  // the fixture has no language tables
}

}  // namespace
}  // namespace Tolvar::SDK
