/*
 * Builds scene objects from JSON, switches their modes and compares what the mode entries did. The
 * tests share one fixture, which makes a logging kind of entry known to the type registry, so that
 * the order and number of applications can be read as a short string. Other tests look at sprites,
 * colours, texts and tweens after a switch, at the equality of entries, and at the mode chosen for
 * a platform. What is held in statics, the log and the current platform, outlives a test and has
 * to be reset by hand.
 */
#include "presentation/modes/ModeSwitcher.h"

#include "core/config/CurrentBundle.h"
#include "core/localisation/UILocale.h"
#include "engine/animation/StateAnimator.h"
#include "engine/animation/Tweens.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "engine/drawing/Material.h"
#include "engine/drawing/SpriteView.h"
#include "engine/types/Fields.h"
#include "engine/values/Json.h"
#include "presentation/BuiltObjects.h"
#include "presentation/modes/PlatformModeSwitcher.h"
#include "presentation/modes/SwitchKinds.h"

namespace Tolvar::SDK {
namespace {

/// A kind of entry as other folders add them. It notes that it was applied.
class Applied final : public SwitchData<Applied> {
public:
    static void Describe(TypeBuilder<Applied>& type) {
        type.Name("Applied").Field("name", &Applied::name).Field("soft", &Applied::isSoft);
    }
    // A minus marks an entry of the default state, a plus one of the mode itself, so "-D-d+e"
    // reads as two defaults in turn and then the mode's entry.
    void Apply(bool isDefault) override { log += (isDefault ? "-" : "+") + name; }
    // Taking the answer from a field lets one class play both parts: soft entries run again when
    // the current mode is set once more, the others are then left out.
    bool AlwaysUpdate() const override { return isSoft; }
    bool operator==(const Applied&) const = default;

    // Static, because the entries are created from JSON and the test holds no pointer to them.
    static inline std::string log;

private:
    std::string name;
    bool isSoft = false;
};

class Modes : public BuiltObjects {
protected:
    // Must come before any Build, as the JSON below names "Applied" as a type. It runs anew for
    // each test of the fixture.
    Modes() { Type::Register<Applied>(); }
};

// Defaults come before the entries of the mode, and both lists run from last to first: with the
// default state d, D the log begins "-D-d", and Ready gives "+R+r". The null in Ready's data is
// skipped.
TEST_F(Modes, ApplyWholeOrSoftly) {
    ModeSwitcher& card = *Build(R"({"components": [{"type": "ModeSwitcher",
        "DefaultState": [{"type": "Applied", "name": "d"}, {"type": "Applied", "name": "D", "soft": true}],
        "ModeObjects": [
            {"ModeName": "Empty", "Data": [{"type": "Applied", "name": "e"}]},
            {"ModeName": "Ready", "Data": [{"type": "Applied", "name": "r"}, null,
                                           {"type": "Applied", "name": "R", "soft": true}]}]}]})")
                              .Find<ModeSwitcher>();
    Applied::log.clear();
    card.OnSetMode.Add(&card, [](int mode) { Applied::log += " " + std::to_string(mode); });
    // Reads and empties the log in one go, so each expectation sees just what happened since the
    // one before.
    const auto log = [] { return std::exchange(Applied::log, ""); };
    // The values serve as indices into ModeObjects, so their order has to match the JSON.
    enum class State { Empty, Ready };

    EXPECT_EQ(log(), "");
    card.SetMode(State::Empty);
    EXPECT_EQ(log(), "-D-d+e 0") << "nobody knows how it was built, so the first one is whole";
    EXPECT_TRUE(card.SetMode("Ready"));
    EXPECT_EQ(log(), "-D-d+R+r 1");
    card.SetMode(State::Ready);
    // Ready is already on, so only the soft D and R run, but the listener is told nevertheless.
    EXPECT_EQ(log(), "-D+R 1");
    card.Refresh();
    // Refresh applies the whole mode again without calling the listener: no number follows.
    EXPECT_EQ(log(), "-D-d+R+r");
    // Forgets the current mode. Without this the next call would be a soft one and give "-D+R 1".
    card.ResetMode();
    card.SetMode(1);
    EXPECT_EQ(log(), "-D-d+R+r 1");

    // Names are compared with their case. A name that isn't found changes nothing and leaves the
    // mode at 1.
    EXPECT_FALSE(card.SetMode("ready"));
    EXPECT_EQ(log(), "");
    EXPECT_EQ(card.Mode(), 1);
    // A number outside the list applies no entry, not even a default, yet listeners get it and a
    // message is logged.
    card.SetMode(-5);
    EXPECT_EQ(log(), " -5");
    EXPECT_EQ(content.engine.TakeLog(), "Mode -5 is not specified.");
}

// With no DefaultState, whatever one mode touches must return when another doesn't mention it.
// Listed objects and components are then off, while sprites, colours and materials go back to what
// they were built with.
TEST_F(Modes, BringBackWhatNoDefaultStateSays) {
    content.Write("closed.json", R"({"type": "Sprite"})");
    content.Write("open.json", R"({"type": "Sprite"})");
    content.Write("gray.json", R"({"type": "Material"})");
    SceneObject& card = Build(R"({
        "components": [{"type": "ModeSwitcher", "ModeObjects": [
            {"ModeName": "Closed"},
            {"ModeName": "Open", "Data": [
                {"type": "SwitchObjects", "Objects": ["#glow"]},
                {"type": "SwitchComponents", "Components": ["#lid"]},
                {"type": "SwitchSprite", "Image": "#box", "Sprite": "open"},
                {"type": "SwitchSprite", "Image": "#icon", "Sprite": "open"},
                {"type": "SwitchColor", "Graphic": "#box", "Color": "#ff0000"},
                {"type": "SwitchColor", "Graphic": "#icon", "Color": "#ff0000"},
                {"type": "SwitchMaterial", "Graphic": "#box", "Material": "gray"},
                {"type": "SwitchMaterial", "Graphic": "#icon", "Material": "gray"}]},
            {"ModeName": "Sold", "Data": [
                {"type": "SwitchObjects", "Objects": ["#sold", "#glow"]},
                {"type": "SwitchColor", "Graphic": "#box", "Color": "#00ff00"}]}]}],
        "children": [
            {"key": "glow", "name": "glow"},
            {"key": "sold", "name": "sold"},
            {"key": "box", "name": "box", "components": [{"type": "SpriteView", "sprite": "closed", "color": "#0000ff"}]},
            {"name": "lid", "components": [{"type": "SpriteView", "key": "lid"}]},
            {"key": "icon", "name": "icon", "components": [{"type": "Rect"}, {"type": "Image", "sprite": "closed"}]}]})");
    // Puts all visible state into one string, so a leftover from the previous mode shows up as an
    // extra word.
    const auto look = [&] {
        const Ref<SpriteView> box = card.Child("box")->Find<SpriteView>();
        const Ref<Image> icon = card.Child("icon")->Find<Image>();
        const auto name = [](const auto& asset) { return asset ? asset->Name() : "none"; };
        // Tells just the colours used here apart: the blue box and the untinted icon both give an
        // empty string.
        const auto red = [](Color color) { return color.r > color.g ? " red" : color.g > color.b ? " green" : ""; };
        return std::string(card.Child("glow")->IsActive() ? "glow " : "") +
               (card.Child("sold")->IsActive() ? "sold " : "") +
               (card.Child("lid")->Find<SpriteView>()->IsActiveAndEnabled() ? "lid " : "") + name(box->GetSprite()) +
               red(box->GetColor()) + " " + name(box->GetMaterial()) + ", " + name(icon->GetSprite()) +
               red(icon->GetColor()) + (icon->GetMaterial() == Graphic::DefaultMaterial() ? "" : " gray");
    };
    ModeSwitcher& modes = *card.Find<ModeSwitcher>();
    struct Case {
        const char *mode, *look;
    };
    // Closed comes after each of the others to prove the way back. In Sold, "glow" stays on
    // although Open lists it too, since being in the current mode's list decides.
    for (const Case& c : {Case{"Open", "glow lid open red gray, open red gray"}, Case{"Closed", "closed none, closed"},
                          Case{"Sold", "glow sold closed green none, closed"}, Case{"Closed", "closed none, closed"}}) {
        modes.SetMode(c.mode);
        EXPECT_EQ(look(), c.look) << c.mode;
    }
}

TEST_F(Modes, SetTextsAndMovements) {
    content.Write("walk.json", R"({"type": "StateMachine", "parameters": [{"name": "busy"}],
        "layers": [{"states": [{"name": "idle", "length": 1}, {"name": "wave", "length": 1}]}]})");
    SceneObject& card = Build(R"({
        "components": [{"type": "ModeSwitcher", "ModeObjects": [{}, {"Data": [
                {"type": "SwitchLocale", "Text": "#plain", "Tag": "shop_open"},
                {"type": "SwitchUILocale", "Component": "#local", "Tag": "shop_open"},
                {"type": "SwitchTweener", "tweener": "#tween", "hardSwitch": true},
                {"type": "ModeSwitcherAnimator", "animator": "#animator", "controller": "walk", "forceState": "wave",
                 "controls": [{"name": "busy", "value": true}]},
                {"type": "ModeSwitcherEvent",
                 "OnMode": [{"target": "#plain", "operation": "SetActive", "argument": false}]}]}]}],
        "children": [
            {"key": "plain", "name": "plain", "components": [{"type": "Rect"}, {"type": "Label"}]},
            {"key": "local", "name": "local", "components": [{"type": "Rect"}, {"type": "Label"}, {"type": "UILocale"}]},
            {"name": "moved", "components": [{"type": "ScaleTween", "key": "tween", "stages": [[1, 1, 1], [3, 3, 3]]},
                                             {"type": "StateAnimator", "key": "animator"}]}]})");
    // No time passes after this call, so the tween's end scale of 3 and the state "wave" must be
    // there at once, as hardSwitch and forceState demand.
    card.Find<ModeSwitcher>()->SetMode(1);
    EXPECT_EQ(card.Child("plain")->Find<Label>()->Text(), "#!#shop_open#!#");
    EXPECT_EQ(card.Child("local")->Find<Label>()->Text(), "#!#shop_open#!#");
    EXPECT_EQ(card.Child("moved")->LocalScale(), (Vec3{3, 3, 3}));
    const StateAnimator& animator = *card.Child("moved")->Find<StateAnimator>();
    EXPECT_EQ(animator.Current().name, "wave");
    EXPECT_TRUE(animator.GetBool("busy"));
    EXPECT_FALSE(card.Child("plain")->IsActive());
}

TEST_F(Modes, HaveEqualEntriesWhenTheseDoTheSame) {
    // Fills an entry straight from JSON, without a scene, so the comparison rests on the field
    // values alone.
    const auto read = [](const char* text) {
        const auto entry = MakeShared<SwitchColor>();
        FieldContext context;
        ReadFields(*entry, *Json::Read(text).Map(), context);
        return entry;
    };
    const Shared<SwitchColor> red = read(R"({"Color": "#ff0000"})");
    // Two ways of writing the same red are equal, as the parsed colours are compared and not the
    // text.
    EXPECT_TRUE(red->Equals(*read(R"({"Color": [1, 0, 0, 1]})")));
    EXPECT_FALSE(red->Equals(*read(R"({"Color": "#00ff00"})")));
    // An entry of another type is simply unequal, even when both have nothing set that could
    // differ.
    EXPECT_FALSE(red->Equals(SwitchObjects()));
}

TEST_F(Modes, OfAPlatformGoFromTheShopToItsGroup) {
    // SAMSUNG has a mode of its own and gets 2, although the plain ANDROID entry stands first in
    // the set. HUAWEI falls back to "ANDROID/Any" at 0, and IOS, which no entry covers, to
    // "Default" at 1.
    for (const auto& [platform, mode] :
         {std::pair(PlatformType::SAMSUNG, 2), {PlatformType::HUAWEI, 0}, {PlatformType::IOS, 1}}) {
        // Has to precede Build, because the switcher picks its mode without a call to SetMode.
        CurrentBundle::SetPlatform(platform);
        SceneObject& object = Build(R"({"components": [{"type": "PlatformModeSwitcher",
            "PlatformSet": [{"group": "ANDROID"}, {"group": "ANDROID", "platform": "SAMSUNG"}],
            "ModeObjects": [{"ModeName": "ANDROID/Any"}, {"ModeName": "Default"}, {"ModeName": "ANDROID/SAMSUNG"}]}]})");
        EXPECT_EQ(object.Find<PlatformModeSwitcher>()->Mode(), mode);
    }
    // The platform is global, so later tests would otherwise run as the last one of the loop.
    CurrentBundle::SetPlatform(PlatformType::NONE);
}

}  // namespace
}  // namespace Tolvar::SDK
