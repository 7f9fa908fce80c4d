/*
 * Checks the manager that finds, opens and closes windows, decides which parts of the interface
 * are visible and converts positions between spaces. Windows added before Begin() are known to the
 * manager afterwards, and the tests open and close them directly or through static calls. Requests
 * to hide or show parts are kept per owner, and their combined result can be asked at once, while
 * the events about it come with the next step. Further tests cover components and conditions that
 * react to windows.
 */
#include "gui/windows/GUIManager.h"

#include "core/extensions/Materials.h"
#include "engine/canvas/Image.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Material.h"
#include "engine/input/Screen.h"
#include "gui/windows/ConditionWindowOpened.h"
#include "gui/windows/QueueConditionWindows.h"
#include "gui/windows/ScreenShapeSize.h"
#include "gui/windows/TestWindows.h"
#include "gui/windows/WindowModeSwitcher.h"

namespace Tolvar::SDK {
namespace {

class Shop : public WindowBase {
public:
    static void Describe(TypeBuilder<Shop>& type) { type.Name("Shop").Base<WindowBase>(); }
};
class FlowerShop final : public Shop {
public:
    // Base<Shop>() repeats the C++ inheritance for the type system, and the tests below rely on a
    // FlowerShop being found where a Shop is asked for.
    static void Describe(TypeBuilder<FlowerShop>& type) { type.Name("FlowerShop").Base<Shop>(); }
};
class Hint final : public WindowBase {
public:
    static void Describe(TypeBuilder<Hint>& type) { type.Name("Hint").Base<WindowBase>(); }
};

using testing::ElementsAre;

TEST(GUIManager, FindsWindowsByTheirClasses) {
    TestWindows game;
    auto& hint = game.Add<Hint>(WindowSettings::Secondary);
    auto& flowers = game.Add<FlowerShop>(WindowSettings::NoCloseallOnOpen);
    EXPECT_TRUE(GUIManager::IsInitializing());
    game.Begin();
    EXPECT_FALSE(GUIManager::IsInitializing());
    // No plain Shop has been added so far, so the derived window answers for its base class.
    EXPECT_EQ(GUIManager::GetWindow<Shop>(), &flowers);
    auto& shop = game.Add<Shop>();
    EXPECT_EQ(GUIManager::GetWindow<Shop>(), &flowers) << "nobody has told the manager of it";
    EXPECT_FALSE(shop.IsOpened());
    // The late shop is not counted, which leaves the hint and the flower shop.
    EXPECT_EQ(GUIManager::GetWindows<WindowBase>().size(), 2u);

    EXPECT_EQ(GUIManager::OpenWindow<Hint>(), &hint);
    // A secondary window does not count by default; passing false includes it.
    EXPECT_FALSE(GUIManager::AnyWindowsOpened());
    EXPECT_TRUE(GUIManager::AnyWindowsOpened(false));
    const std::vector<const Type*> both{&Type::Of<Shop>(), &Type::Of<Hint>()};
    EXPECT_EQ(GUIManager::GetOpened(both), &hint);
    // The flag chooses between any and all of the types: true is content with the hint, false also
    // needs a Shop to be open.
    EXPECT_TRUE(GUIManager::IsWindowOpened(true, both));
    EXPECT_FALSE(GUIManager::IsWindowOpened(false, both));
    // Opens the flower shop. Its NoCloseallOnOpen setting leaves the hint open, so now both types
    // are present.
    GUIManager::OpenWindow<Shop>();
    EXPECT_EQ(GUIManager::GetOpened(both), &flowers);
    EXPECT_TRUE(GUIManager::IsWindowOpened(false, both));
    GUIManager::CloseWindow<Shop>();
    EXPECT_FALSE(GUIManager::GetOpened<FlowerShop>());
}

TEST(GUIManager, TheBackKeyClosesTheNewestWindow) {
    TestWindows game;
    auto& hint = game.Add<Hint>(WindowSettings::Secondary);
    auto& shop = game.Add<Shop>(WindowSettings::ManualCloseOnly);
    auto& flowers = game.Add<FlowerShop>();
    game.Begin();
    std::vector<bool> returns;
    GUIManager::OnReturn.Add(&hint, [&](bool wasOpen) { returns.push_back(wasOpen); });

    hint.Open();
    // With just a secondary window open, the key closes nothing and reports false.
    game.manager.Escape();
    EXPECT_TRUE(hint.IsOpened());
    shop.Open();
    flowers.Open();
    game.manager.Escape();
    EXPECT_FALSE(flowers.IsOpened());
    // The newest window is now the shop, which may only be closed by hand. It stays open, but the
    // key still reports that a window was there, hence the last true.
    game.manager.Escape();
    EXPECT_TRUE(shop.IsOpened());
    EXPECT_THAT(returns, ElementsAre(false, true, true));
    // Passing true also closes the windows that the back key left alone.
    GUIManager::CloseAllWindows(true);
    EXPECT_TRUE(WindowBase::Opened().empty());
}

TEST(GUIManager, AWishToShowWins) {
    TestWindows game;
    game.Begin();
    std::vector<std::string> told;
    GUIManager::OnUIVisibilityChanged.Add(&game.manager, [&](const std::string& part, bool isVisible) {
        told.push_back((isVisible ? "+" : "-") + part);
    });
    const auto takeTold = [&] {
        game.Step();
        // Hands over what was told and leaves the list empty, so each check sees only the changes
        // since the last one.
        return std::exchange(told, {});
    };

    GUIManager::UIHide("shop", {"Main", "Secret"});
    // The state changes at once, but the event waits for the next step. "Secret" can be hidden
    // too, yet no event tells of it.
    EXPECT_TRUE(GUIManager::IsUIHidden("Main") && GUIManager::IsUIHidden("Secret"));
    EXPECT_TRUE(told.empty());
    EXPECT_THAT(takeTold(), ElementsAre("-Main"));
    // One owner wants the part shown and another wants it hidden: the wish to show wins.
    GUIManager::UIShow("lesson", {"Main"});
    EXPECT_THAT(takeTold(), ElementsAre("+Main"));
    // Without the lesson the part would be hidden again, but the shop now asks to show it before
    // the frame is over. The net change is none, so nothing is told.
    GUIManager::UIReset("lesson");
    GUIManager::UIShow("shop", {"Main"});
    EXPECT_TRUE(takeTold().empty()) << "hidden and shown again in one frame";
    // The list names the exceptions, so this asks to hide all parts but "Bubbles".
    GUIManager::UIHideAll("film", {"Bubbles"});
    EXPECT_FALSE(GUIManager::IsAnyUIHidden()) << "the shop still wants it";
    GUIManager::UIReset("shop");
    EXPECT_THAT(takeTold(), ElementsAre("-Main"));
    // A new request of the same owner replaces its earlier one. "Main" is now among the exceptions
    // and returns.
    GUIManager::UIHideAll("film", {"Main", "Bubbles"});
    EXPECT_THAT(takeTold(), ElementsAre("+Main"));
}

TEST(GUIManager, ARequestEndsWithItsOwner) {
    TestWindows game;
    game.Begin();
    SceneObject& film = SceneObject::Create("film");
    GUIManager::UIHide(&film, {"Main"});
    film.DestroyNow();
    // The owner is gone without a UIReset(), and after a step its request no longer counts.
    game.Step();
    EXPECT_FALSE(GUIManager::IsUIHidden("Main"));
}

TEST(GUIManager, WindowsMakeRoomForThemselves) {
    TestWindows game;
    auto& shop = game.Add<Shop>(WindowSettings::HideMainUI, R"({"remainingUIParts": ["Coins"]})");
    auto& hint = game.Add<Hint>(WindowSettings::Popup, R"({"remainingUIParts": ["Map"]})");
    auto& flowers = game.Add<FlowerShop>(WindowSettings::HideMainUI);
    game.Begin(R"({"uiParts": ["Main", "Coins", "Map"], "hiddenByDefault": ["Map"]})");
    const auto hidden = [] {
        std::string parts;
        // Adds a space after each hidden part, so the expected texts end with one, and the order
        // is that of uiParts.
        for (const std::string& part : GUIManager::UIParts()) parts += GUIManager::IsUIHidden(part) ? part + " " : "";
        return parts;
    };
    EXPECT_EQ(hidden(), "Map ");
    shop.Open();
    EXPECT_EQ(hidden(), "Main Map ");
    hint.Open();
    // The popup's remaining part counts as a wish to show it and beats the default that hides
    // "Map". "Main" stays hidden by the shop beneath.
    EXPECT_EQ(hidden(), "Main ");
    GUIManager::UIShowAll("lesson");
    EXPECT_EQ(hidden(), "");
    GUIManager::UIReset("lesson");
    shop.Close();
    hint.Close();
    EXPECT_EQ(hidden(), "Map ");
    // No remaining parts are given here, so everything is hidden, "Coins" included.
    flowers.Open();
    EXPECT_EQ(hidden(), "Main Coins Map ");
    // The setting changes while the window is open. Closing must still give back the parts that
    // were hidden under the old setting.
    flowers.SetSettings(WindowSettings::Normal);
    flowers.Close();
    EXPECT_EQ(hidden(), "Map ");
}

TEST(GUIManager, WhatALostInterfaceHidIsSeenInTheNext) {
    TestWindows game;
    auto& shop = game.Add<Shop>(WindowSettings::HideMainUI);
    game.Begin(R"({"hiddenByDefault": ["Bubbles"]})");
    shop.Open();
    GUIManager::UIHide("film", {"Main"});
    game.root.DestroyNow();
    // Withdrawn after the interface was destroyed: the reset has to work without it, or the next
    // manager would start with "Main" hidden.
    GUIManager::UIReset("film");
    SceneObject& next = SceneObject::Create("next interface");
    next.Add<Canvas>();
    next.Add<GUIManager>();
    EXPECT_FALSE(GUIManager::IsAnyUIHidden());
}

TEST(GUIManager, ConvertsPositions) {
    TestWindows game;
    auto& eye = SceneObject::Create("eye").Add<Camera>();
    eye.GetObject().SetTag("MainCamera");
    // The eye stands at x = 10 and looks along z, so the point (10, 0, 0) lies straight ahead, in
    // the middle of the screen and at the origin of the UI.
    eye.GetObject().SetPosition({10, 0, -5});
    auto& canvasEye = SceneObject::Create("canvas eye", &game.root).Add<Camera>();
    game.canvas.Find<Canvas>()->SetCamera(&canvasEye);
    game.Begin();
    game.Step();
    using enum CoordSpace;
    const Vec3 middle = GUIManager::PositionConvert(WorldSpace, ScreenSpace, {10, 0, 0});
    // Compares only x and y, because z carries a depth.
    EXPECT_EQ(Vec2(middle.x, middle.y), Screen::Size() * 0.5f);
    EXPECT_EQ(GUIManager::PositionConvert(WorldSpace, UISpaceLocal, {10, 0, 0}), Vec3());
    // The UI counts from the middle: on a screen 1280 wide, -640 is the left edge, where the
    // screen coordinate is 0.
    EXPECT_EQ(GUIManager::PositionConvert(UISpaceLocal, ScreenSpace, {-640, 360, 0}).x, 0);

    SceneObject& bird = SceneObject::Create("bird");
    bird.SetPosition({10, 0, 0});
    GUIManager::MultispacePosition place(bird);
    EXPECT_EQ(place.GetPosition(UISpaceLocal), Vec3());
    // Once the bird is gone, the place keeps answering with the position it had.
    bird.DestroyNow();
    EXPECT_EQ(place.GetPosition(UISpaceLocal), Vec3()) << "where it was last";
}

TEST(GUIManager, WindowsFollowTheShapeOfTheScreen) {
    TestWindows game;
    auto& shop = game.Add<Shop>();
    Rect& rect = shop.GetObject().Add<Rect>();
    TestWindows::Fill(shop.GetObject().Add<ScreenShapeSize>(), R"({"wide": [1000, 500], "upright": [600, 900]})");
    game.Begin();
    shop.Open();
    EXPECT_EQ(rect.Size(), (Vec2{1000, 500}));
    Screen::Resize({720, 1280});
    game.Step();
    EXPECT_EQ(rect.Size(), (Vec2{600, 900}));
    // An almost square screen, where neither size fits as it is: the height of the wide one is
    // kept, and its width is cut from 1000 to 930.
    Screen::Resize({960, 980});
    game.Step();
    EXPECT_EQ(rect.Size(), (Vec2{930, 500})) << "The upright size is too high, and the wide one too wide.";
}

TEST(GUIManager, PicturesTurnGreyAndBack) {
    TestWindows game;
    Owned<Material> grey(new Material);
    auto& materials = SceneObject::Create("materials").Add<Materials>();
    FieldContext context;
    ReadFields(materials, {{"list", MakeShared<ValueMap>(ValueMap{{"Grayscale", Ref(&*grey)}})}}, context);
    auto& image = game.canvas.Add<Image>();
    // Taken before the switch, since going back to Normal must restore this very material.
    const Ref<Material> usual = image.GetMaterial();
    GUIManager::ToggleSpriteMode({&image}, SpriteMode::Grayscale);
    EXPECT_EQ(image.GetMaterial(), &*grey);
    GUIManager::ToggleSpriteMode({&image}, SpriteMode::Normal);
    EXPECT_EQ(image.GetMaterial(), usual);
}

TEST(GUIManager, ConditionsFollowWindows) {
    TestWindows game;
    auto& shop = game.Add<Shop>(WindowSettings::NoCloseallOnOpen);
    auto& flowers = game.Add<FlowerShop>(WindowSettings::NoCloseallOnOpen);
    auto& hint = game.Add<Hint>(WindowSettings::Secondary);
    game.Begin();
    const auto condition = MakeShared<ConditionWindowOpened>();
    // The condition finds its class by the name in the JSON, so Shop has to be registered before
    // Fill().
    Type::Register<Shop>();
    TestWindows::Fill(*condition, R"({"Type": "Shop"})");
    condition->Init();
    const auto queue = MakeShared<QueueConditionWindows>();

    hint.Open();
    // The hint is secondary, so it neither blocks the queue nor fulfils the condition.
    EXPECT_TRUE(queue->IsValid() && !condition->IsTrue());
    shop.Open();
    flowers.Open();
    // The flower shop is still open and counts as a Shop, so closing the plain one changes nothing
    // for the condition.
    shop.Close();
    EXPECT_TRUE(!queue->IsValid() && condition->IsTrue());
    int opened = 0;
    // The call waits for the queue condition: ten steps with the flower shop open do not run it,
    // and it runs once after the shop has closed.
    Delay::Queue()->CallInQueue({}, Action<>(&game.manager, [&] { ++opened; }), {queue});
    game.Step(10);
    EXPECT_EQ(opened, 0);
    flowers.Close();
    EXPECT_FALSE(condition->IsTrue());
    game.Step(10);
    EXPECT_EQ(opened, 1);
    condition->DeInit();
}

TEST(GUIManager, AnObjectOfSeveralWindowsShowsTheNewest) {
    TestWindows game;
    auto& shop = game.Add<Shop>();
    auto& flowers = shop.GetObject().Add<FlowerShop>();
    auto& modes = shop.GetObject().Add<WindowModeSwitcher>();
    // The mode is the index in this list: 0 for Shop and 1 for FlowerShop.
    TestWindows::Fill(modes, R"({"ModeObjects": [{"ModeName": "Shop"}, {"ModeName": "FlowerShop"}]})");
    game.Begin();
    flowers.Open();
    EXPECT_EQ(modes.Mode(), 1);
    flowers.Close();
    shop.Close();
    // Closing the last window keeps the mode, so the object does not switch its look while it
    // goes.
    EXPECT_EQ(modes.Mode(), 1);
    shop.Open();
    EXPECT_EQ(modes.Mode(), 0);
    // With this setting opening the flower shop leaves the shop open. Both windows share one
    // object, so closing one must not deactivate it while the other still needs it.
    flowers.SetSettings(WindowSettings::NoCloseallOnOpen);
    flowers.Open();
    flowers.Close();
    EXPECT_TRUE(shop.IsOpened() && shop.GetObject().IsActive());
}

}  // namespace
}  // namespace Tolvar::SDK
