/*
 * Checks how a resource counter climbs while pieces fly into it and how its icon glows on each
 * hit. A flight is opened with AnimationStart under a key, advanced with AnimationStep and closed
 * by its last step or by AnimationEnd. The fixture starts the counter at 100 and writes the step,
 * end and all events into one string, so their order can be compared as text.
 */
#include "gui/indicators/ResourceIndicator.h"

#include "core/extensions/Materials.h"
#include "engine/animation/Tweens.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "gui/lists/TestLists.h"

namespace Tolvar::SDK {
namespace {

class ResourceIndicatorTest : public GUITest {
protected:
    ResourceIndicatorTest() {
        // The indicator was added to a live scene without its fields, so they are filled here,
        // before Init shows the first value.
        Fill(coins, {{"label", Ref(&label)}, {"icon", Ref(&Add<Image>("icon", root))}, {"soundOnHit", "coin"}});
        coins.OnAnimationStep.Add(&root, [this] { heard += "step "; });
        coins.OnAnimationFinish.Add(&root, [this] { heard += "end "; });
        coins.OnAllAnimationsFinished.Add(&root, [this] { heard += "all "; });
        coins.Init(100);
    }
    std::string Step(const OwnerKey& key) {
        coins.AnimationStep(key);
        return label.Text();
    }

    Label& label = Add<Label>("label", root);
    ResourceIndicator& coins = Add<ResourceIndicator>("coins", root);
    std::string heard;
};

TEST_F(ResourceIndicatorTest, EachPieceIsAStep) {
    coins.AnimationStart("coins", 130, 3);
    // Going from 100 to 130 in three pieces makes 10 for each. VisualValue already counts the
    // first piece before it lands.
    EXPECT_EQ(coins.VisualValue(), 110);
    EXPECT_EQ(Step("coins"), "110");
    EXPECT_EQ(Step("coins"), "120");
    EXPECT_EQ(Step("coins"), "130");
    EXPECT_EQ(heard, "step step step end all ");
    // Three steps but four sounds: one more is heard by the time the flight has ended.
    EXPECT_EQ(sounds, "coin coin coin coin ");
    // A step beyond the announced three leaves the value alone and only writes to the log.
    EXPECT_EQ(Step("coins"), "130");
    EXPECT_THAT(engine.TakeLog(), testing::HasSubstr("AnimatiomStep is called more times"));
}

TEST_F(ResourceIndicatorTest, FlightsMayOverlap) {
    coins.AnimationStart("wood", 150, 2);
    coins.AnimationStart("stone", 150, 3);
    // The missing 50 is shared by all pieces still in the air: two of wood and three of stone make
    // 10 each.
    EXPECT_EQ(Step("wood"), "110");
    EXPECT_EQ(Step("stone"), "120");
    // Closes stone with two pieces unused. Wood's last piece then carries all that is left, from
    // 120 to 150, and only after it does the all event come.
    coins.AnimationEnd("stone");
    EXPECT_EQ(heard, "step step end ");
    EXPECT_EQ(Step("wood"), "150");
    EXPECT_EQ(heard, "step step end step end all ");
    // A negative number of pieces still works as a flight of one step, which brings the whole
    // value.
    coins.AnimationStart("none", 160, -3);
    EXPECT_EQ(Step("none"), "160");
}

// Counts the calls of the hook that ends a pulse, which can't be seen from outside.
class FadingIndicator final : public ResourceIndicator {
public:
    static void Describe(TypeBuilder<FadingIndicator>& type) { type.Name("FadingIndicator").Base<ResourceIndicator>(); }
    int finished = 0;

private:
    void ColorTweenerOnFinished() override { ++finished; }
};

TEST_F(ResourceIndicatorTest, TheLastPulseEndsEvenIfTheIconCannotGlow) {
    auto& indicator = Add<FadingIndicator>("fading", root);
    // There is neither an icon nor a tweener here. The end must still be reported, but in a later
    // frame and not from inside FinalPulse.
    indicator.FinalPulse();
    EXPECT_EQ(indicator.finished, 0);
    engine.Step(30);
    EXPECT_EQ(indicator.finished, 1);
}

TEST_F(ResourceIndicatorTest, TheIconLightsUpForEachPieceAndFadesAfterTheLast) {
    Owned<Material> bright = MakeOwned<Material>();
    const Value family = ListOf({nullptr, Ref<Material>(bright), nullptr});
    // The fields arrive after the component was added, so OnCreate is called by hand to make it
    // take in the swaps. The bright material stands between two empty places of its family.
    Fill(SceneObject::Create("materials").Add<Materials>(), {{"swaps", ListOf({family})}}).OnCreate();

    auto& icon = Add<Image>("lit", root);
    auto& flash = icon.GetObject().Add<ColorTween>();
    // Kept off so that the tween doesn't start by itself; the indicator is to run it.
    flash.SetEnabled(false);
    flash.SetStages({White, Black});
    // Filled under the inactive templates and only then moved below the root, so it wakes with its
    // fields set.
    auto& indicator = AddTemplate<ResourceIndicator>("lit coins");
    Fill(indicator, {{"icon", Ref(&icon)}, {"iconColorTweener", Ref(&flash)}, {"isCustom", true}});
    indicator.GetObject().SetParent(&root);
    indicator.Pulse();
    EXPECT_EQ(icon.GetColor(), Black);
    engine.Step(20);
    EXPECT_EQ(icon.GetColor(), (Color{0.37f, 0.37f, 0.37f}));
    indicator.FinalPulse();
    EXPECT_EQ(icon.GetColor(), White);
    // The final glow runs from White to Black. It is nearly dark after 11 frames, and 20 frames
    // later the icon has its default material back.
    engine.Step(11);
    EXPECT_LT(icon.GetColor().r, 0.2f);
    engine.Step(20);
    EXPECT_EQ(icon.GetMaterial(), Graphic::DefaultMaterial());

    indicator.FinalPulse();
    engine.Step(5);
    // Hiding cuts the glow off after 5 frames. Without a clean-up the icon would keep a half-faded
    // colour for good.
    root.SetActive(false);
    root.SetActive(true);
    engine.Step(40);
    EXPECT_EQ(icon.GetColor(), White) << "the display was hidden in the middle of the glow";
}

}  // namespace
}  // namespace Tolvar::SDK
