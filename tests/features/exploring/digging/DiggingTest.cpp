/*
 * Checks what the avatar may dig, what it pays and when, and how this carries over to areas, the
 * display of an offer and saved games. Most tests draw a map, send the hero to a piece and let
 * time run to a chosen point of the walk or the work animation, then compare the stock and the
 * map. Payment happens on arrival, while the piece disappears later, and several tests cancel,
 * queue or load inside that gap. The display tests skip the walk and raise the input events or
 * initialise the bubble themselves.
 */
#include <gmock/gmock.h>

#include "characters/avatar/InteractionBubbles.h"
#include "characters/avatar/UIEntityAvatar.h"
#include "engine/drawing/SpriteView.h"
#include "entities/map/ComponentMapObject.h"
#include "entities/registry/EntitiesTransfer.h"
#include "exploring/digging/AreaInfoDigger.h"
#include "exploring/digging/DiggerInteraction.h"
#include "exploring/digging/EntityDigAnimal.h"
#include "exploring/digging/TargetFeedback.h"
#include "exploring/TestExpedition.h"
#include "land/areas/Area.h"
#include "land/areas/AreaManager.h"

namespace Tolvar::SDK {

namespace {

class Digging : public testing::Test, public TestExpedition {
protected:
    static Ref<EntityDiggerGarbage> Piece(Cell cell) { return TargetAs<EntityDiggerGarbage>(Placed(cell)); }
};

TEST_F(Digging, PaysOnArrivalAndNeverLeavesAPaidPieceBehind) {
    Begin("........ ........ ...r.... ...r....");
    const Ref<EntityDiggerGarbage> first = Piece({3, 0}), second = Piece({3, 1});
    hero->InteractWith(first);
    // After three steps the hero is still on the way, so nothing has been paid and the cancel can
    // drop the target.
    Step(3);
    hero->CancelInteractAll();
    EXPECT_EQ(Held("wood"), 10) << "a cancel during the walk costs nothing";

    hero->InteractWith(first);
    // By now the hero has arrived and paid 2 wood, and the drop of 5 coins is already in stock,
    // but the work animation still holds the piece on the map.
    RunFor(1);
    EXPECT_EQ(Held("wood"), 8);
    EXPECT_EQ(Held("coin"), 5);
    ASSERT_TRUE(Placed({3, 0}));
    // Since the piece is paid for, cancelling now removes it at once instead of leaving it to be
    // paid for again.
    hero->CancelInteractAll();
    EXPECT_FALSE(Placed({3, 0}));

    hero->InteractWith(second);
    RunFor(2.5);
    EXPECT_FALSE(Placed({3, 1}) || hero->IsBusy());
    EXPECT_EQ(Held("wood"), 6);
}

TEST_F(Digging, PricesTheNextPieceWithoutTheOneAlreadyPaid) {
    Begin("........ ........ ...r.... ...r....");
    const Ref<EntityDiggerGarbage> first = Piece({3, 0}), second = Piece({3, 1});
    Give("wood", -6);  // enough for exactly two rocks
    hero->InteractWith(first);
    RunFor(1);
    ASSERT_EQ(Held("wood"), 2);
    // The first rock is paid but still being worked on. If its 2 wood were counted again, the two
    // rocks would need 4 while just 2 are left, and the second would be refused.
    hero->InteractWith(second);
    EXPECT_TRUE(EntityAvatar::IsQueued(second));
    RunFor(3);
    EXPECT_FALSE(Placed({3, 1}));
    EXPECT_EQ(Held("wood"), 0);
}

TEST_F(Digging, KeepsTheResultOfADigThatALoadInterrupts) {
    Begin("........ ........ ........ ..r.....");
    hero->InteractWith(Piece({2, 0}));
    // This stops after payment and before the end of the dig, so the save is taken with the piece
    // paid for but still in work.
    RunFor(0.8);
    ASSERT_TRUE(hero->IsBusy());
    Load(Save());
    Step(2);
    EXPECT_FALSE(Placed({2, 0}));
    EXPECT_EQ(Held("wood"), 8);
}

TEST_F(Digging, LeavesLockedPiecesAloneAndSaysWhy) {
    // The condition goes into the record before Begin builds the map, so the rock is created with
    // it.
    Fill(*Record("rock")->SerializedBahaviour(),
         R"({"unlockCondition": {"type": "UnlockConditionLevel", "requiredLevel": 3}})");
    Begin("........ ........ ........ .r......");
    const Ref<EntityDiggerGarbage> rock = Piece({1, 0});
    EXPECT_FALSE(hero->CanInteractWith(rock));
    rock->GetData<ComponentMapObjectData>()->OnObjectSelect();
    EXPECT_NE(toast, "");
    Get().SetLevel(3);
    EXPECT_TRUE(hero->CanInteractWith(rock));
}

TEST_F(Digging, RefusesALevelWhoseDropDoesNotFit) {
    Begin("........ ........ ........ .g......");
    // The first round pays 4 wood less 25 percent, leaving 7, and takes one of the two lives. The
    // second round is refused because of the huge drop, so the remaining life, the wood and the
    // tappable cell stay as they are.
    for (int level = 0; level < 2; ++level) {
        hero->InteractWith(Piece({1, 0}));
        RunFor(2);
    }
    EXPECT_FALSE(hero->IsBusy());
    EXPECT_EQ(Piece({1, 0})->Lives(), 1);
    EXPECT_TRUE(IsTappable({1, 0}));
    EXPECT_EQ(Held("wood"), 7);
}

TEST_F(Digging, OffersTheMultitoolOnlyForListedCategories) {
    Begin("........ ........ ........ .r......");
    EntityDiggerGarbage& rock = *Piece({1, 0});
    auto& handle = dynamic_cast<InteractionHandleDiggerGarbage&>(*hero->GetInteractionHandle(&rock));
    const auto price = [&] { return handle.GetPaymentData(rock).price.at(0)->Data()->Name(); };
    Fill(handle, R"({"multitool": "items#gem"})");
    Give("gem", 1 - Held("gem"));  // One is enough, although the rock costs 2 wood.
    // No category is listed yet, so the multitool does not apply and the rock's own item is asked
    // for.
    EXPECT_EQ(price(), "wood");
    // The category to list is that of the item the rock requires, not that of the rock itself. The
    // doubled braces are literal braces for fmt.
    Fill(handle, fmt::format(R"({{"toolCategories": ["{}"]}})",
                             ItemDatabase::Instance()->GetCategoryName(rock.ItemRequired()->Category())));
    EXPECT_EQ(price(), "gem");
    // This call does the payment and takes the life without any walk. The single gem is spent and
    // the wood stays at 10.
    handle.OnBeforeInteractAnimation(rock);
    EXPECT_EQ(rock.Lives(), 0);
    EXPECT_EQ(Held("gem"), 0);
    EXPECT_EQ(Held("wood"), 10);
}

TEST_F(Digging, SellsAnAreaOnceTheGarbageBesideItIsCleared) {
    // Each area is 2 wide, so those at x = -3, -1 and 1 touch in a row, while the one at x = 30
    // has no neighbour.
    const auto area = [](int index, int x, const char* fields) {
        return fmt::format(
            R"({{"position": [{}, 0, 0], "components": [{{"type": "Area", "index": {}, "Size": [2, 1, 4]{}}}]}})", x,
            index, fields);
    };
    Begin(".r...... ..f..... ..rr.... ........",
          R"(, {"type": "AreaManager", "CustomController": "#rules"}, {"type": "AreaInfoDigger", "key": "rules",
        "areaPrice": ["items#wood I + 2 * A + G", "items#gem 0.5"], "areaReward": ["items#coin 10 * G"]})",
          area(0, -3, R"(, "Mode": "Frozen", "UnlockedByDefault": true)") + "," + area(1, -1, "") + "," +
              area(2, 1, "") + "," + area(3, 30, ""));
    // The distance counts steps from the unlocked area 0, and -1 means that no path leads there.
    for (const auto& [index, distance] : {std::pair{0, 0}, {1, 1}, {2, 2}, {3, -1}}) {
        EXPECT_EQ(AreaInfoDigger::FindShortestPath(*AreaManager::GetArea(index)), distance);
    }
    const Ref<Area> glade = AreaManager::GetArea(1);
    // Two price formulas are given, but the half gem does not become an entry, so just the wood is
    // left.
    ASSERT_EQ(glade->Price().size(), 1u);
    // Area 2 borders on area 1, which is still locked. The toast has to be read before the next
    // check, because it holds just the last message.
    EXPECT_FALSE(hero->CanInteractWith(AreaManager::GetArea(2)));
    EXPECT_THAT(toast, testing::HasSubstr("neighboursfirst"));
    // Area 1 does border on the unlocked area, but a rock still lies in that area at cell (1, 3).
    EXPECT_FALSE(hero->CanInteractWith(glade));
    EXPECT_THAT(toast, testing::HasSubstr("clear_all_garbage"));

    Piece({1, 3})->ForceLivesRemove();
    hero->InteractWith(glade);
    // The purchase is cut short here. The area stays locked, and the final stock shows that this
    // attempt cost nothing.
    RunFor(0.9);
    hero->CancelInteractAll();
    EXPECT_FALSE(glade->Unlocked());
    hero->InteractWith(glade);
    RunFor(2.5);
    EXPECT_TRUE(glade->Unlocked());
    // The price comes to 5 wood, charged once, and the reward of 20 coins follows from 10 * G with
    // G = 2.
    EXPECT_EQ(Held("wood"), 5);
    EXPECT_EQ(Held("coin"), 20);
}

TEST_F(Digging, BrightensTheOfferedPieceUntilItIsGone) {
    Begin("........ ........ ........ .r......", R"(, {"type": "UIEntityAvatar", "key": "input"},
        {"type": "UIDiggerBlinkHandler", "owner": "#input", "step": 0.1, "blankDiapason": [0, 0.25]})");
    const Ref<SpriteView> sprite = &Placed({1, 0})->ViewGameObject()->FindOrAdd<SpriteView>();
    UIEntityAvatar& input = The<UIEntityAvatar>();
    input.OnSelectEntity.Raise(Placed({1, 0}));
    // The value moves by 0.1 a step and turns at the ends of the range, where it is clamped: 0.2
    // is followed by 0.25, not 0.3, and 0.05 by 0, not -0.05.
    for (const float brightness : {0.1f, 0.2f, 0.25f, 0.15f, 0.05f, 0.0f, 0.1f}) {
        Step();
        EXPECT_NEAR(sprite->GetColor().r, brightness, 0.001f);
    }
    input.OnHide.Raise();
    EXPECT_EQ(sprite->GetColor(), White);

    constexpr Color Blue{0.2f, 0.4f, 0.6f, 0.8f};
    sprite->SetColor(Blue);
    input.OnSelectEntity.Raise(Placed({1, 0}));
    Step();
    // A coloured sprite has the brightness added to red, green and blue, and its alpha is kept.
    // The white sprite above showed the bare brightness instead, since adding to white would show
    // no change.
    EXPECT_EQ(sprite->GetColor(), (Color{0.3f, 0.5f, 0.7f, 0.8f}));
    input.OnHide.Raise();
    EXPECT_EQ(sprite->GetColor(), Blue);

    input.OnSelectEntity.Raise(Placed({1, 0}));
    // The sprite goes away in the middle of blinking. There is nothing left to compare, so the
    // test is that the next steps run without touching it.
    sprite->GetObject().DestroyNow();
    Step(2);
}

TEST_F(Digging, ShowsTheDiscountOfTheOfferedPiece) {
    Begin("........ ........ ........ .gr.....", "", R"({"components": [{"type": "BubbleInteract", "key": "offer"},
        {"type": "BubbleInteractDiscount", "bubble": "#offer"}]})");
    const BubbleInteractDiscount& badge = The<BubbleInteractDiscount>();
    InteractionHandle& handle = *hero->GetInteractionHandle(Placed({1, 0}));
    // The price of 4 less a quarter gives a count of 3, and the text carries the percentage
    // without a sign.
    The<BubbleInteract>().Init(Placed({1, 0}), handle);
    EXPECT_EQ(badge.Mode.Value(), BubbleInteractDiscount::DiscountModes::Visible);
    EXPECT_EQ(badge.DiscountText.Value(), "25");
    EXPECT_EQ(badge.Item.Value()->Count(), 3);
    The<BubbleInteract>().Init(Placed({2, 0}), handle);
    EXPECT_EQ(badge.Mode.Value(), BubbleInteractDiscount::DiscountModes::Hidden);
}

TEST_F(Digging, SendsAFreedAnimalToTheZooOnce) {
    Begin("........ ........ ........ ........", R"(, {"type": "EntitiesTransfer", "targetScene": "zoo"})");
    EntityBase& animal = Make("buried", {}, {.isComplete = false});
    // The animal is not complete yet, so creating its view again and again must not send it.
    for (int view = 0; view < 2; ++view) {
        animal.ViewObjectDestroy();
        animal.ViewObjectCreate();
    }
    animal.SetComplete(true);
    animal.GetData<ComponentMapObjectData>()->OnObjectSelect();
    EXPECT_THAT(toast, testing::HasSubstr("animal_thanks"));

    Load(Save());
    Step(5);
    toast.clear();
    const Ref<EntityDigAnimal> loaded = Registry().FindFirst<EntityDigAnimal>();
    // The loaded animal is a new object, and the messages are subscribed to again under it so that
    // the empty toast below means something.
    Messages::OnMessageShowRequested.Add(loaded.Get(), [this](const std::string& text, float) { toast = text; });
    loaded->GetData<ComponentMapObjectData>()->OnObjectSelect();
    EXPECT_EQ(toast, "");
    std::string saved;
    for (const auto& [key, section] : Save()) saved += section;
    // The sections are joined so that the test does not depend on which one holds the transfer.
    // The id 8 is the deer named by zooEntity, and the bracket right after it rules out a second
    // entry.
    EXPECT_THAT(saved, testing::HasSubstr(R"("ent":[{"id":8}])"));
}

}  // namespace

}  // namespace Tolvar::SDK
