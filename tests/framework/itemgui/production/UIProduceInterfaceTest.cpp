/*
 * Checks how dragging one card over several producers starts or collects their jobs. A test opens
 * the panel on the first field, raises the drag start, passes over entities and raises the drag
 * end, in that order. What can't be paid during the sweep is gathered and asked for in one request
 * at its end.
 */
#include "itemgui/production/UIProduceInterface.h"

#include "itemgui/production/TestPanel.h"
#include "items/payment/Payment.h"

namespace Tolvar::SDK {
namespace {

class Sweep final : public UIProduceInterface {
public:
    static void Describe(TypeBuilder<Sweep>& type) { type.Name("Sweep").Base<UIProduceInterface>(); }

    // The result tells whether the entity was newly served by this sweep, which is what the tests
    // compare.
    bool Over(const EntityBase& entity, int recipeId) { return DragHandle(*entity.ViewGameObject(), recipeId); }
};

class UIProduceInterfaceTest : public testing::Test, public TestPanel {
protected:
    UIProduceInterfaceTest() {
        Fill(panel, R"({"recipeItems": "#list"})");
        panel.GetObject().SetActive(true);
    }

    Sweep& panel = Add<Sweep>();
    EntityProducer& first = Build("field");
    EntityProducer& second = Build("field", {3, 0, 0});
    EntityProducer& third = Build("field", {6, 0, 0});
    const int candy = Record("candy")->ID();
};

TEST_F(UIProduceInterfaceTest, ASweepStartsWhatItCanAndPaysForTheRestOnce) {
    Own("wood", 2);
    std::string asked;
    Action<> accept;
    // The handler only keeps the accept action, so the test can see that the fields wait until the
    // player agrees.
    Payment::OnConfirmationRequested.Add(&panel, [&](const Payment::Shortage& shortage) {
        asked += Names(shortage.items) + "; ";
        accept = shortage.accept;
    });
    EntityProducer& unfinished = Build("field", {9, 0, 0});
    unfinished.SetComplete(false);
    ASSERT_TRUE(panel.Open(&first));
    EXPECT_EQ(Cards(), "candy");

    DragItemPrefab::OnDragStart.Raise(candy);
    EXPECT_FALSE(panel.Over(second, candy)) << "it begins at the field that was tapped";
    EXPECT_FALSE(panel.Over(Build("bakery"), candy));
    EXPECT_TRUE(panel.Over(first, candy));
    EXPECT_FALSE(panel.Over(first, candy));
    EXPECT_TRUE(first.IsWorking());
    EXPECT_EQ(Count("wood"), 0);
    // The first field used up both pieces of wood. These two are still accepted but don't start;
    // at 2 wood each they make up the x4 requested when the drag ends.
    EXPECT_TRUE(panel.Over(second, candy));
    EXPECT_TRUE(panel.Over(third, candy));
    EXPECT_FALSE(second.IsWorking());
    EXPECT_FALSE(panel.Over(unfinished, candy));

    DragItemPrefab::OnDragEnd.Raise(candy, false);
    EXPECT_FALSE(panel.IsOpened());
    EXPECT_EQ(asked, "wood x4; ");
    Own("gem", 100);
    ASSERT_TRUE(accept);
    accept();
    EXPECT_TRUE(second.IsWorking());
    EXPECT_TRUE(third.IsWorking());
}

TEST_F(UIProduceInterfaceTest, ABasketCollectsWhatIsReady) {
    Write("basket.json", R"({"type": "Sprite"})");
    // With a collector set and a job done, the panel offers the basket instead of recipes. It has
    // no recipe, so its drag events carry -1 and its name reads as a dash.
    Fill(const_cast<ComponentJobQueueSettings&>(first.Jobs()->Settings()), R"({"collector": "basket"})");
    // The second field gets no job, so the basket has one producer to pass over in vain.
    for (EntityProducer* field : {&first, &third}) field->StartJob(field->Jobs()->GetRecipe(candy), true);
    first.Jobs()->DoCurrentJob();
    third.Jobs()->DoCurrentJob();
    ASSERT_TRUE(panel.Open(&first));
    EXPECT_EQ(Cards(), "-");
    DragItemPrefab::OnDragStart.Raise(-1);
    EXPECT_TRUE(panel.Over(first, -1));
    EXPECT_FALSE(panel.Over(second, -1)) << "nothing is ready there";
    EXPECT_TRUE(panel.Over(third, -1));
    EXPECT_EQ(Count("candy"), 2);
    DragItemPrefab::OnDragEnd.Raise(-1, true);
    EXPECT_FALSE(panel.IsOpened()) << "what was served counts, however short the way was";
}

TEST_F(UIProduceInterfaceTest, TurningTheScreenEndsTheSweep) {
    // Six pieces pay for all three fields at 2 each, so no payment request gets mixed into this
    // test.
    Own("wood", 6);
    ASSERT_TRUE(panel.Open(&first));
    PointerEvent finger;
    // The drag starts on the card itself here, not by raising the event, because the panel has to
    // end a real drag when the screen turns.
    panel.RecipeItems()->Items<DragItemPrefab>().front()->OnBeginDrag(finger);
    for (const EntityProducer* field : {&first, &second, &third}) EXPECT_TRUE(panel.Over(*field, candy));
    GUIManager::OnDimentionChangeGlobal.Raise();
    EXPECT_FALSE(panel.IsOpened());
    EXPECT_FALSE(panel.IsDragging());
}

TEST_F(UIProduceInterfaceTest, ADragThatServesNobodyLeavesItOpen) {
    ASSERT_TRUE(panel.Open(&first));
    DragItemPrefab::OnDragStart.Raise(candy);
    EXPECT_TRUE(panel.IsDragging());
    DragItemPrefab::OnDragEnd.Raise(candy, true);
    EXPECT_FALSE(panel.IsDragging());
    EXPECT_TRUE(panel.IsOpened());
    EXPECT_EQ(Cards(), "candy");
}

}  // namespace
}  // namespace Tolvar::SDK
