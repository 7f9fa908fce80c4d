/*
 * Checks how GUIList hands out, clears and reuses items made from a prefab, and how GUIListDelayed
 * fills itself over time. Make takes an item, initialises it and names it after its number, and
 * Shown reads those names back in the order of the scene. Comparing the two tells a reused item
 * from a new one and shows where it stands in the row.
 */
#include "engine/canvas/Row.h"
#include "gui/lists/GUIListDelayed.h"
#include "gui/lists/IconPrefab.h"
#include "gui/lists/TestLists.h"

namespace Tolvar::SDK {
namespace {

class GUIListTest : public GUITest {
protected:
    /// The numbers of the items in use, in the order in which they stand in their row.
    static std::string Shown(const GUIList& list) {
        std::string shown;
        for (const SceneObject* child : list.GetObject().Children()) {
            // Cleared and removed items stay among the children but inactive, so they are left out
            // here.
            if (child->IsActive()) shown += child->Name() + ' ';
        }
        return shown;
    }
    Ref<GUIItem> Make(int index) {
        const Ref<GUIItem> item = list.GetItem(index);
        item->Init();
        item->GetObject().SetName(std::to_string(index));
        return item;
    }

    int made = 0, freed = 0;
    Owned<Object> ears = MakeOwned<Object>();  // that hear nothing any more when the scene goes
    // Must stand before the list, whose initialiser takes a reference to it.
    GUIItem& prefab = AddTemplate<GUIItem>("item");
    GUIList& list = Fill(Add<GUIList>("list", root), {{"prefab", Ref(&prefab)}});
};

TEST_F(GUIListTest, UsesItemsAgain) {
    list.OnAddItem.Add(&root, [&](GUIItem& item) {
        // Runs when an item is created, not when it is handed out again, so the OnDeInit listener
        // is added once per item.
        ++made;
        item.OnDeInit.Add(ears.Get(), [&] { ++freed; });
    });
    for (int i = 0; i < 3; ++i) Make(i);
    const Ref<GUIItem> first = list[0];
    list.Clear();
    EXPECT_TRUE(made == 3 && freed == 3 && list.Count() == 0 && list.Items().empty());
    // The first item comes back as the same object, and both counters stay at 3.
    EXPECT_EQ(Make(0), first);
    EXPECT_EQ(Shown(list), "0 ");
    EXPECT_TRUE(made == 3 && freed == 3);

    // With true, the list keeps its items in use and grows to 5, so the first one is still
    // initialised. Without it, asking for 7 adds nothing.
    list.Clear(5, true);
    EXPECT_EQ(list.Count(), 5);
    EXPECT_TRUE(first->IsInitialized());
    list.Clear(7);
    EXPECT_EQ(list.Count(), 5);
    EXPECT_EQ(list[5], nullptr);
    // With false, GetItem only looks and doesn't make the missing item.
    EXPECT_EQ(list.GetItem(9, false), nullptr);
}

TEST_F(GUIListTest, ANewItemDoesNotKeepItsTemplatesPlace) {
    prefab.GetObject().SetLocalPosition({30, 40, 0});
    prefab.GetObject().SetLocalScale({2, 2, 2});
    const SceneObject& item = list.GetItem()->GetObject();
    EXPECT_EQ(item.LocalPosition(), Vec3());
    EXPECT_EQ(item.LocalScale(), (Vec3{1, 1, 1}));
}

TEST_F(GUIListTest, ARemovedItemMovesToTheEnd) {
    for (int i = 0; i < 3; ++i) Make(i);
    list.RemoveItem(0);
    // There is no item 7, and asking to remove it changes nothing.
    list.RemoveItem(7);
    EXPECT_EQ(Shown(list), "1 2 ");
    const Ref<GUIItem> again = list.GetItem();
    // The reused item keeps its index 0 although it now stands last. Its index and its place in
    // the list are therefore different things: list[1] is the item named 2.
    EXPECT_EQ(again->index, 0);
    EXPECT_EQ(Shown(list), "1 2 0 ");
    EXPECT_EQ(list.GetItem([](const GUIItem& item) { return item.Name() == "2"; }), list[1]);
}

TEST_F(GUIListTest, AnItemOfAnotherClassIsAMistake) {
    EXPECT_THROW(list.GetItem<IconPrefab>(0), std::bad_cast);
    // Without a prefab there is nothing to copy, so the result is null and not an exception.
    EXPECT_EQ(Add<GUIList>("bare", root).GetItem(0), nullptr);
}

TEST_F(GUIListTest, KeepsWhatItWasFilledWithBeforeItWasFirstShown) {
    // The inner list is filled while its parent is off, so it wakes for the first time only
    // afterwards. That first waking must not clear it.
    list.GetObject().SetActive(false);
    auto& later = Fill(Add<GUIList>("later", list.GetObject()), {{"prefab", Ref(&prefab)}});
    later.GetItem(0)->Init();
    list.GetObject().SetActive(true);
    EXPECT_EQ(later.Count(), 1);
}

TEST_F(GUIListTest, ComesInItemByItem) {
    auto& delayed = Fill(Add<GUIListDelayed>("delayed", root), {{"prefab", Ref(&prefab)}, {"presentTime", 1}});
    std::string filled;
    const Action<GUIItem&, int> init(&root, [&](GUIItem& item, int number) {
        item.Init();
        filled += std::to_string(number);
    });
    delayed.InitPack(4, init);
    // Four items in one second make one every 0.25. The first comes at once and two steps bring
    // two more, hence 012.
    engine.Step(2, 0.25);
    EXPECT_EQ(filled, "012");
    delayed.InitPack(2, init);
    // The new pack has already placed its item 0. Switching the list off drops the rest and
    // empties it, so the eight steps below add nothing.
    delayed.GetObject().SetActive(false);
    delayed.GetObject().SetActive(true);
    engine.Step(8, 0.25);
    EXPECT_EQ(filled, "0120") << "it ended when the list went off";
    EXPECT_EQ(delayed.Count(), 0);
    EXPECT_EQ(engine.TakeLog(), "");
}

}  // namespace
}  // namespace Tolvar::SDK
