/*
 * Checks the dark backgrounds behind windows: one shared by the open windows, one layered with an
 * element for each window, and a vignette that works without any window. Tests build a background
 * from three image panels and a click area, open and close windows with various settings, and let
 * the fades run out. They then compare which panels are seen, and where the background stands
 * among its siblings, since a later sibling is drawn over an earlier one.
 */
#include "gui/windows/WindowBackground.h"

#include "engine/canvas/HitArea.h"
#include "engine/canvas/Image.h"
#include "gui/windows/GUIVignette.h"
#include "gui/windows/TestWindows.h"
#include "gui/windows/WindowBackgroundLayered.h"
#include "gui/windows/WindowBackgroundLayeredElement.h"
#include "presentation/tweeners/FloatLinearTweener.h"

namespace Tolvar::SDK {
namespace {

using enum WindowSettings;

// The settings are flags, but a scoped enum has no `|` of its own, so the tests bring one to
// combine them.
WindowSettings operator|(WindowSettings a, WindowSettings b) {
    return static_cast<WindowSettings>(static_cast<int>(a) | static_cast<int>(b));
}

class WindowBackgroundTest : public testing::Test {
protected:
    /// A background with all its parts; its children are in their order.
    template<class T>
    T& AddBackground(SceneObject& parent) {
        SceneObject& object = SceneObject::Create("background", &parent);
        auto& area = object.Add<HitArea>();
        T& background = object.Add<T>();
        ValueMap fields{{"clickArea", Ref(&area)}, {"speed", 8}};
        // Each name serves as the field that takes the panel and as the source of the word in
        // `Look`, which cuts it at the capital B: "solidBackground" becomes "solid ". The order
        // here is also the order of the words there.
        for (const char* name : {"solidBackground", "vignetteBackground", "stripesBackground"}) {
            SceneObject& panel = SceneObject::Create(name, &object);
            // Images start switched off, so one that is enabled later was switched on by the
            // background.
            panel.Add<Image>().SetEnabled(false);
            panel.FindOrAdd<FloatLinearTweener>();
            fields.Set(name, Ref(&panel.FindOrAdd<ShowHidePanel>()));
        }
        FieldContext context;
        ReadFields(background, fields, context);
        return background;
    }
    /// What is seen of it once all has faded, and whether it takes clicks.
    std::string Look(const Component& background) {
        game.Step(20);
        std::string look = background.Find<HitArea>()->IsEnabled() ? "click " : "";
        for (const SceneObject* panel : background.GetObject().Children()) {
            if (panel->Find<Image>()->IsEnabled()) look += panel->Name().substr(0, panel->Name().find('B')) + ' ';
        }
        return look;
    }

    TestWindows game;
};

TEST_F(WindowBackgroundTest, ShowsWhatTheWindowWants) {
    auto& background = AddBackground<WindowBackground>(game.canvas);
    auto& window = game.Add();
    game.Begin();
    struct Case {
        WindowSettings settings;
        const char* look;
    };
    // The click area and the panels are chosen separately: a transparent back still takes clicks
    // with no panel seen, while stripes are seen without taking clicks.
    for (const auto& [settings, look] : {Case{Normal, "click solid "},
                                         {UseTransparentBack, "click "},
                                         {UseVignetteBack, "click vignette "},
                                         {HideDarkBack | StripesShadow, "stripes "},
                                         {HideDarkBack, ""},
                                         {Secondary, ""}}) {
        window.SetSettings(settings);
        window.Open();
        EXPECT_EQ(Look(background), look) << static_cast<int>(settings);
        window.Close();
        EXPECT_EQ(Look(background), "");
    }
}

TEST_F(WindowBackgroundTest, StandsBelowTheWindowThatIsDrawnLast) {
    SceneObject& display = SceneObject::Create("display", &game.canvas);
    auto& lower = game.Add(HideMainUI | NoCloseallOnOpen);
    auto& upper = game.Add(HideMainUI | NoCloseallOnOpen | UseVignetteBack);
    auto& light = game.Add(NoCloseallOnOpen | ManualCloseOnly);
    auto& background = AddBackground<WindowBackground>(game.canvas);
    FieldContext context;
    ReadFields(background, {{"targetWhenUIVisible", Ref(&display)}}, context);
    game.Begin();
    // The sibling drawn directly over the background. The background must not be the last child
    // when this is called, or the index runs past the end.
    const auto above = [&] {
        return game.canvas.Children()[static_cast<size_t>(background.GetObject().SiblingIndex()) + 1];
    };

    // Opened in the reverse of their sibling order, to show that the drawing order decides which
    // is on top, not the order of opening.
    upper.Open();
    lower.Open();
    EXPECT_EQ(above(), &upper.GetObject());
    // The look adds up what both windows want: solid for `lower`, vignette for `upper`.
    EXPECT_EQ(Look(background), "click solid vignette ");
    WindowBackground::CloseTopWindow();
    EXPECT_TRUE(lower.IsOpened() && !upper.IsOpened());
    EXPECT_EQ(above(), &lower.GetObject());
    lower.Close();
    // Without HideMainUI the background goes below `targetWhenUIVisible`, so the display is drawn
    // over it.
    light.Open();
    EXPECT_EQ(above(), &display) << "the display stays free";
    lower.Open();
    WindowBackground::CloseTopWindow();
    EXPECT_TRUE(light.IsOpened() && !lower.IsOpened()) << "it is on top, but wants to be closed by hand";
    light.SetSettings(ManualCloseOnly | AllowBackgroundClose);
    WindowBackground::CloseTopWindow();
    EXPECT_FALSE(light.IsOpened());
}

TEST_F(WindowBackgroundTest, AWindowDimsTheWindowBelowIt) {
    SceneObject& display = SceneObject::Create("display", &game.canvas);
    auto& lower = game.Add(NoCloseallOnOpen);
    auto& upper = game.Add(NoCloseallOnOpen);
    auto& background = AddBackground<WindowBackground>(game.canvas);
    FieldContext context;
    ReadFields(background, {{"targetWhenUIVisible", Ref(&display)}}, context);
    game.Begin();

    lower.Open();
    // A second open window pulls the background up between the two, above the display, although
    // neither asks to hide the main UI.
    upper.Open();
    EXPECT_EQ(background.GetObject().SiblingIndex() + 1, upper.GetObject().SiblingIndex());
    upper.Close();
    EXPECT_EQ(background.GetObject().SiblingIndex() + 1, display.SiblingIndex());

    // The same holds when the lower window wants no dark back for itself.
    lower.SetSettings(NoCloseallOnOpen | HideDarkBack);
    upper.Open();
    EXPECT_EQ(background.GetObject().SiblingIndex() + 1, upper.GetObject().SiblingIndex());
}

TEST_F(WindowBackgroundTest, TheVignetteNeedsNoWindow) {
    // There is no vignette in the scene yet, and the call has to cope with that.
    GUIVignette::Show(4);
    SceneObject& object = SceneObject::Create("vignette", &game.canvas);
    object.Add<Image>().SetEnabled(false);
    object.Add<GUIVignette>();
    game.Begin();
    GUIVignette::Show(4);
    // 8 frames of 1/64 s at speed 4 give 8 / 64 * 4 = 0.5. The tolerance of 0.07 leaves room for
    // one frame more or less, which is 0.0625.
    game.Step(8);
    EXPECT_NEAR(object.Find<Image>()->GetColor().a, 0.5f, 0.07f);
    GUIVignette::Hide(4);
    game.Step(20);
    EXPECT_FALSE(object.Find<Image>()->IsEnabled());
}

TEST_F(WindowBackgroundTest, LayersServeOneWindowEach) {
    auto& layers = game.canvas.Add<WindowBackgroundLayered>();
    auto& element = AddBackground<WindowBackgroundLayeredElement>(game.root);
    // The element is the pattern that `layers` is given, so it is kept inactive itself.
    element.GetObject().SetActive(false);
    FieldContext context;
    ReadFields(layers, {{"element", Ref(&element)}}, context);
    auto& one = game.Add(NoCloseallOnOpen);
    auto& two = game.Add(NoCloseallOnOpen | Secondary | UseTransparentBack);
    game.Begin();
    one.Open();
    two.Open();
    const Ref<WindowBackgroundLayeredElement> first = layers.GetElement(&one), second = layers.GetElement(&two);
    EXPECT_EQ(Look(*first), "click solid ");
    EXPECT_EQ(Look(*second), "click ");
    EXPECT_EQ(first->GetObject().SiblingIndex() + 1, one.GetObject().SiblingIndex());

    one.Close();
    game.Step();
    EXPECT_TRUE(first->GetObject().IsActive()) << "it fades out";
    // Reopened in the middle of the fade, the window gets the element it still holds.
    one.Open();
    EXPECT_EQ(layers.GetElement(&one), first);
    one.Close();
    game.Step(20);
    EXPECT_FALSE(first->GetObject().IsActive());
    PointerEvent click;
    second->OnPointerClick(click);
    EXPECT_FALSE(two.IsOpened());
    // The element `first` became free when its fade ended and it went inactive, so it can now
    // serve the other window.
    two.Open();
    EXPECT_EQ(layers.GetElement(&two), first) << "whichever is free";
}

}  // namespace
}  // namespace Tolvar::SDK
