/*
 * Builds the shop window from the shipped templates in a town scene and uses it as a player or a
 * lesson would. A test usually opens it with ShopWindow::Show, lets the game run with Step, and
 * then asks GetItemPath where a kind is sold and GetItemObject for its row. Two pieces of shared
 * state steer the results: the key in SceneData decides what is on offer, and the current
 * NewsReport decides what counts as new.
 */
#include "core/config/SceneData.h"
#include "core/localisation/Language.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/widgets/Button.h"
#include "engine/drawing/Camera.h"
#include "entities/base/EntityBase.h"
#include "entities/building/EntityBuildingController.h"
#include "entities/shop/ComponentShop.h"
#include "entities/shop/NewsReport.h"
#include "game/content/TestShippedContent.h"
#include "gui/fonts/FontColorSettings.h"
#include "gui/windows/GUIManager.h"
#include "hud/bubbles/UIConfirmAction.h"
#include "hud/display/UIMainInterface.h"
#include "itemgui/shop/NewShopItemsIndicator.h"
#include "itemgui/shop/ShopItem.h"
#include "itemgui/shop/ShopWindow.h"
#include "itemgui/widgets/EntityExplanation.h"
#include "itemgui/widgets/ItemPrefab.h"
#include "items/inventory/PlayerItems.h"
#include "items/TestItems.h"
#include "progression/stages/Tutorial.h"
#include "town/zoo/EntityAviary.h"
#include "tutorial/lessons/TutorialPrefabBuyItem.h"
#include "tutorial/stages/TownStages.h"
#include "world/camera/GameCamera.h"

namespace Tolvar::SDK {
namespace {

/// The game's own shop.
class ShopWindowContentTest : public testing::Test {
protected:
    // The scene with its key comes first, since the offers depend on it. The window is then built
    // below the interface, and the interface is switched on only when the whole tree stands. The
    // steps give both time to start.
    ShopWindowContentTest() {
        TestItems::Fill(SceneObject::Create("scene").Add<SceneData>(), R"({"key": "town"})");
        SceneObject& interface = Assets::Get<Template>("ui/interface")->Build();
        Assets::Get<Template>("windows/shop")->Build(&interface);
        interface.SetActive(true);
        player.Step(10);
    }

    // Valid in all tests, because the fixture has built the window by then, even if it hasn't been
    // opened.
    static ShopWindow& Shop() { return *ShopWindow::Instance(); }
    static Ref<EntityData> Kind(std::string_view name) { return EntityDatabase::Instance()->Get(name); }

    // Built before the constructor's body, which already needs the shipped templates.
    TestShippedContent player;
};

TEST_F(ShopWindowContentTest, KnowsAllThatHasAnOfferBeforeItIsOpened) {
    for (const Ref<EntityData>& kind : EntityDatabase::Instance()->Entries()) {
        SCOPED_TRACE(kind->Name());
        const Ref<ComponentShopData> shop = kind->GetData<ComponentShopData>();
        if (kind->GetBehaviour().Is(Type::Of<EntityZooAnimal>())) continue;  // Their aviary's window sells them.
        // The window has been built but never shown, so the path has to be known without opening
        // it. A kind without packs may have a path or not.
        if (!shop->ShopPacks().empty()) EXPECT_TRUE(Shop().GetItemPath(kind));
    }
}

TEST_F(ShopWindowContentTest, OpensAtAKind) {
    ShopWindow::Show(Kind("haystack"));
    player.Step(5);
    const auto path = Shop().GetItemPath(Kind("haystack"));
    ASSERT_TRUE(path && Shop().IsCategorySelected(*path));
    const Ref<ShopItem> row = Shop().GetItemObject(*path);
    ASSERT_TRUE(row);
    EXPECT_EQ(row->Mode(), ShopItem::Modes::Ready);
    // The bakery has a path, or the inner call couldn't be followed, but no row as long as the
    // haystack's category is the one shown.
    EXPECT_FALSE(Shop().GetItemObject(*Shop().GetItemPath(Kind("bakery"))));
    Shop().Close();

    // At the first one that can be bought, else at the next.
    ShopWindow::Show(EntityDatabase::GetCategoryHash("homes"));
    // The selection is checked through a kind: cottage-red stands for the place where the shop
    // should open for "homes".
    EXPECT_TRUE(Shop().IsCategorySelected(*Shop().GetItemPath(Kind("cottage-red"))));
}

TEST_F(ShopWindowContentTest, ShowsAtOnceWhatThePlayerCanAfford) {
    PlayerItems& items = *PlayerItems::Current();
    // Takes exactly as many coins as there are, so the player has none, whatever the test content
    // starts with.
    items.RemoveItem(Item::CoinID(), items.ItemCount(Item::CoinID()));
    ShopWindow::Show(Kind("haystack"));
    player.Step(5);
    const Ref<ShopItem> row = Shop().GetItemObject(*Shop().GetItemPath(Kind("haystack")));
    const Ref<Label> price = row->GetObject().FindBelow<ItemPrefab>()->GetObject().FindBelow<Label>();
    EXPECT_EQ(price->GetColor(), FontColorSettings::BadColor());
    items.AddItem(Item::CoinID(), 10'000, nullptr, ProcessMethod::NoCheck);
    // There's no Step after the coins are added: the open row has to change its colour by itself,
    // at once.
    EXPECT_EQ(price->GetColor(), FontColorSettings::StandartColor());
}

TEST_F(ShopWindowContentTest, SellsNoWorkshopsInTheZoo) {
    ASSERT_TRUE(Shop().GetItemPath(Kind("mill")));
    // Changes the key of the running scene. The window isn't built or opened again, so GetItemPath
    // must go by the present scene each time.
    TestItems::Fill(*SceneData::InstanceMain(), R"({"key": "zoo"})");
    EXPECT_FALSE(Shop().GetItemPath(Kind("mill")));
    EXPECT_FALSE(InStorageButton::OnCanReturn.AllOr(true, *Kind("mill"))) << "it couldn't be placed there again";
    // Shows that the zoo's shop isn't simply empty: the flowers are still sold there.
    EXPECT_TRUE(Shop().GetItemPath(Kind("flowers-pink")));
}

TEST_F(ShopWindowContentTest, TheBadgeCountsWhatIsSoldInTheScene) {
    SceneObject& badge = SceneObject::Create("badge");
    // Kept inactive until the label is there and the "count" field is filled, so that the
    // indicator doesn't start without its label.
    badge.SetActive(false);
    Label& count = badge.Add<Label>();
    FieldContext context;
    ReadFields(badge.Add<NewShopItemsIndicator>(), {{"count", Ref(&count)}}, context);
    badge.SetActive(true);
    // It was switched on just above, so the indicator has hidden it again, there being no news
    // yet.
    EXPECT_FALSE(badge.IsActive());
    // In the town all three kinds count, two new ones and one that may be built more often, which
    // makes 3. In the zoo only flowers-pink is left, so mill and cottage-red must drop out of both
    // lists.
    NewsReport::CurrentReport().NewEntities = {Kind("mill"), Kind("flowers-pink")};
    NewsReport::CurrentReport().IncreasedCapacity = {{Kind("cottage-red"), 1}};
    UIMainInterface::Refresh();
    EXPECT_TRUE(badge.IsActive());
    EXPECT_EQ(count.Text(), "3");
    TestItems::Fill(*SceneData::InstanceMain(), R"({"key": "zoo"})");
    UIMainInterface::Refresh();
    EXPECT_EQ(count.Text(), "1");
    // The report is shared, and emptying it is enough to hide the badge at the next refresh.
    NewsReport::CurrentReport() = {};
    UIMainInterface::Refresh();
    EXPECT_FALSE(badge.IsActive());
}

TEST_F(ShopWindowContentTest, ForgetsTheNewsThatThePlayerHasSeen) {
    NewsReport::CreateReport(2);
    const int all = ShopWindow::GetCountOfNew();
    ASSERT_GT(all, 0);
    ShopWindow::Show(Kind("sawmill"));
    // Opening the shop doesn't use up the news, so the marks stay while the player looks. Closing
    // it does, for what was shown.
    EXPECT_EQ(ShopWindow::GetCountOfNew(), all);
    Shop().Close();
    EXPECT_LT(ShopWindow::GetCountOfNew(), all);
    EXPECT_FALSE(NewsReport::IsNewEntity(*Kind("sawmill")));
}

TEST_F(ShopWindowContentTest, HasNoNewsLeftOnceAllTabsWereSeen) {
    NewsReport::CreateReport(12);
    // The elephant is news, but this window doesn't offer it. Without it in the report, the final
    // 0 wouldn't show that such kinds stay out of the count.
    ASSERT_TRUE(NewsReport::IsNewEntity(*Kind("zoo-elephant"))) << "the shop doesn't sell it";
    ShopWindow::Show();
    // Raises each tab's click as a press would. News on a tab beyond these would stay unseen and
    // keep the count above 0.
    for (int tab = 0; tab < 4; ++tab) Shop().GetCategoryObject({.CategoryIndex = tab})->OnClick.Raise();
    Shop().Close();
    EXPECT_EQ(ShopWindow::GetCountOfNew(), 0);
}

TEST_F(ShopWindowContentTest, WhatALevelBringsIsExplainedInEachLanguage) {
    for (const auto& [code, language] : Language::AvailableLanguages()) {
        Language::SwitchLanguage(code);
        for (int level = 2; level <= 20; ++level) {
            // Made again for each level and language, and the explanation is put into words only
            // after the switch, so it comes in the language under test.
            NewsReport::CreateReport(level);
            for (const Ref<EntityData>& kind : NewsReport::CurrentReport().NewEntities) {
                SCOPED_TRACE(kind->Name() + " in " + language.name);
                EXPECT_THAT(EntityExplanation(*kind).InWords(),
                            testing::AllOf(testing::Not(""), testing::Not(testing::HasSubstr("#!#"))));
            }
        }
    }
}

// A lesson can name its target by name or by number, and both must lead to the same place. With
// Normal the target is ignored: although it names the haystack, the shop opens where cottage-red
// is sold.
TEST_F(ShopWindowContentTest, ALessonOpensItAtAnEntityOrACategory) {
    using enum TutorialActionOpenShop::Type;
    struct Case {
        TutorialActionOpenShop::Type type;
        TargetSelector target;
        const char* shown;
    };
    const Case cases[] = {{Entity, {.name = "haystack"}, "haystack"},
                          {Category, {.name = "homes"}, "cottage-red"},
                          {Entity, {.number = Kind("haystack")->ID()}, "haystack"},
                          {Category, {.number = EntityDatabase::GetCategoryHash("homes")}, "cottage-red"},
                          {Normal, {.name = "haystack"}, "cottage-red"}};
    for (const Case& c : cases) {
        SCOPED_TRACE(&c - cases);
        SceneObject& object = SceneObject::Create("lesson");
        // The lesson stays inactive until its stage is set up and listed, so that it doesn't start
        // without stages.
        object.SetActive(false);
        auto& lesson = object.Add<Tutorial>();
        auto& stage = SceneObject::Create("shop", &object).Add<TutorialActionOpenShop>();
        stage.targetType = c.type;
        stage.targetIndex = c.target;
        lesson.Stages = {&stage};
        object.SetActive(true);
        lesson.Begin();
        player.Step(5);
        EXPECT_TRUE(Shop().IsOpened());
        EXPECT_TRUE(Shop().IsCategorySelected(*Shop().GetItemPath(Kind(c.shown))));
        Shop().Close();
        // All cases share one window. It's closed and given time before the next lesson opens it,
        // or that case could pass on what this one left open.
        player.Step(40);
    }
}

TEST_F(ShopWindowContentTest, ALessonThatSellsTwoThingsOpensItForBoth) {
    // The fixture has no camera, so this test brings its own before the lesson begins.
    SceneObject& camera = SceneObject::Create("camera");
    camera.Add<Camera>();
    camera.Add<GameCamera>();
    SceneObject& object = SceneObject::Create("lesson");
    object.SetActive(false);
    auto& lesson = object.Add<Tutorial>();
    // The order of the names is the order of the stages: first the haystack, then the cottage,
    // which is sold in another category.
    for (const char* kind : {"haystack", "cottage-red"}) {
        auto& stage = SceneObject::Create(kind, &object).Add<TutorialPrefabBuyItem>();
        stage.Entity = Kind(kind);
        stage.AutoOpen = TutorialPrefabBuyItem::OpenType::OpenShop;
        lesson.Stages.emplace_back(&stage);
    }
    object.SetActive(true);
    lesson.Begin();
    player.Step(5);
    ASSERT_TRUE(Shop().IsCategorySelected(*Shop().GetItemPath(Kind("haystack"))));
    // Building starts directly, without a click on the shop's row. That completes the first stage,
    // and the second must then have the shop open at its own kind.
    EntityBuildingController::BuildStart(*EntityBase::Create(Kind("haystack"), {}), {});
    player.Step(5);
    EXPECT_TRUE(Shop().IsOpened());
    EXPECT_TRUE(Shop().IsCategorySelected(*Shop().GetItemPath(Kind("cottage-red"))));
}

}  // namespace
}  // namespace Tolvar::SDK
