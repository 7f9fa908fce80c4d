/*
 * Checks how an inventory spreads items over its storages, takes them back, reports changes and is
 * saved and read. Wood, bread and axes go to a barn whose size is 30, 40 and 50 at levels 0 to 2,
 * while coins go to a purse. Many tests read a result both as an item count and as the barn's
 * fill, since the two must agree. Later ones cover effects that are held back, requests from
 * components and storages outside the inventory.
 */
#include "items/inventory/PlayerItems.h"

#include "core/data/JSONHelper.h"
#include "items/inventory/VCRedistributeItems.h"
#include "items/TestInventory.h"

namespace Tolvar::SDK {
namespace {

using enum ProcessMethod;

TEST(PlayerItems, StoragesHaveRoom) {
    struct Case {
        const char* name;
        double held, added;
        ProcessMethod method;
        // Under Reject, CanAddItem stops at the size itself while adding lets the total go one
        // past it: at 30 of 30, one more wood is refused by the first and taken by the second.
        bool canAdd, isAdded;
        double after;
        int level;
    };
    // Truncate adds the part that fits, so 30 + 5 ends at 31. FreeUpgrade raises the level until
    // the total fits, 45 needing the size of 50 at level 2, and if level 5 is still too small it
    // stores all 525 anyway.
    for (const Case& c : {Case{"one more than its size", 30, 1, Reject, false, true, 31, 0},
                          Case{"no more than that", 30, 2, Reject, false, false, 30, 0},
                          Case{"what fits", 30, 5, Truncate, true, true, 31, 0},
                          Case{"nothing fits", 31, 5, Truncate, false, false, 31, 0},
                          Case{"past its size", 30, 50, NoCheck, true, true, 80, 0},
                          Case{"as many levels as it takes", 25, 20, FreeUpgrade, true, true, 45, 2},
                          Case{"no level is enough", 25, 500, FreeUpgrade, true, true, 525, 5},
                          Case{"halves go to the even neighbour", 0, 2.5, Reject, true, true, 2, 0},
                          Case{"nothing is something", 5, 0, Reject, true, true, 5, 0}}) {
        SCOPED_TRACE(c.name);
        TestInventory test;
        test.Add("wood", c.held);
        EXPECT_EQ(test.Items().CanAddItem(test.ID("wood"), c.added, c.method), c.canAdd);
        EXPECT_EQ(test.Add("wood", c.added, c.method), c.isAdded);
        EXPECT_EQ(test.Count("wood"), c.after);
        EXPECT_EQ(test.Barn().CurrentAmount(), c.after);
        EXPECT_EQ(test.Barn().StorageLevel(), c.level);
    }
}

TEST(PlayerItems, AddsAllOrNothing) {
    TestInventory test;
    test.Add("wood", 10);
    EXPECT_FALSE(test.Items().AddItems({test.Some("wood", 12), test.Some("bread", 12)})) << "each fits alone";
    EXPECT_EQ(test.Count("wood"), 10);
    EXPECT_TRUE(test.Items().AddItems({test.Some("wood", 8), test.Some("coin", 500), test.Some("axe", 9)}));
    EXPECT_EQ(test.Barn().CurrentAmount(), 19) << "axes take one place, and coins none here";
    EXPECT_EQ(test.Items().GetStorageTight({test.Some("wood", 6), test.Some("bread", 6)}, Reject), &test.Barn());
    EXPECT_EQ(test.Items().GetStorageTight({test.Some("wood", 6)}, Reject), nullptr);
}

TEST(PlayerItems, RemovesWhatIsThere) {
    TestInventory test;
    test.Add("wood", 7);
    EXPECT_FALSE(test.Items().RemoveItem(test.ID("wood"), 8));
    EXPECT_FALSE(test.Items().RemoveItems({test.Some("wood", 1), test.Some("bread", 1)}));
    EXPECT_EQ(test.Count("wood"), 7);
    // Entries are held against the stock one by one and not summed: with 7 wood, asking for 9
    // lacks 2 and asking for 7 lacks nothing.
    EXPECT_EQ(Names(test.Items().NotEnought({test.Some("wood", 9), test.Some("wood", 7), test.Some("bread", 1)})),
              "wood x2, bread x1");
    EXPECT_TRUE(test.Items().RemoveItems({test.Some("wood", 7)}));
    EXPECT_FALSE(test.Items().GetItem("wood"));
    EXPECT_EQ(test.Items().GetItemForced(test.ID("wood"))->Count(), 0);
    EXPECT_EQ(test.Barn().CurrentAmount(), 0);

    test.TakeLog();
    EXPECT_TRUE(test.Items().AddItem(900, 1));
    EXPECT_EQ(test.TakeLog(), "Item with ID 900 is out of bounds");
}

TEST(PlayerItems, TellsEachChangeInOrder) {
    TestInventory test;
    std::string heard;
    const auto note = [&heard](const char* who, int id, double count) {
        heard += fmt::format("{} {} {}\n", who, Item::Get(id)->Name(), count);
    };
    PlayerItems& items = test.Items();
    // Handlers are added in the reverse of the order expected below, which shows that the
    // inventory sets the order of the events, not the order of subscribing.
    PlayerItems::OnAddOrRemoveItems.Add(nullptr, [=](int id, double count) { note("done", id, count); });
    items.ItemUpdatedEventEnd.Add(&items, [=](const ItemChange& c) {
        note(c.isFirst ? "first shown" : c.display == DisplayType::Drop ? "dropped" : "shown", c.id, c.count);
    });
    items.ItemsUpdatedEvent.Add(&items, [=](int id, double count) { note("changed", id, count); });
    PlayerItems::ItemsUpdatedEventGlobal.Add(nullptr, [=](const ItemChange& c) { note("global", c.id, c.count); });
    PlayerItems::OnGlobalItemsUpdate.Add(nullptr, [=](const ItemChange& c) { note("any", c.id, c.count); });
    items.AddItem(test.ID("wood"), 2.5);
    EXPECT_EQ(std::exchange(heard, {}),
              "any wood 2.5\nglobal wood 2.5\nchanged wood 2.5\nfirst shown wood 2.5\ndone wood 2.5\n");

    // The override edits the change on its way to ItemUpdatedEventEnd: -1 becomes -10 and a drop
    // there, while the other four events still carry the real -1.
    items.ItemUpdatedEventOverride.Add(&items, [](ItemChange& change) {
        change.count *= 10;
        change.display = DisplayType::Drop;
    });
    items.RemoveItem(test.ID("wood"), 1);
    EXPECT_EQ(heard, "any wood -1\nglobal wood -1\nchanged wood -1\ndropped wood -10\ndone wood -1\n");
}

TEST(PlayerItems, IsSavedAndRead) {
    TestInventory test(R"(["items#coin 100", "items#wood 3"])");
    EXPECT_EQ(test.Count("coin"), 100);
    test.Add("bread", 2);
    test.Add("axe", 1);
    test.Items().RemoveItem(test.ID("axe"), 1);
    test.Barn().SetStorageLevel(2);
    const ProfileDictionary saved = test.Save();
    EXPECT_EQ(saved.at("it"), R"({"st":[{"i":[{"n":0,"c":"100"}],"lv":{"l":0},"n":"purse"},)"
                              R"({"i":[{"n":5,"c":"3"},{"n":8,"c":"2"}],"lv":{"l":2},"n":"barn"}],"s":[8,6,5,3,1,0]})");
    // Changes the state after saving, so that the load has to replace amounts and not add to them:
    // bread returns to 2 and the barn to 3 + 2 = 5.
    test.Add("bread", 50);
    test.Load(saved);
    EXPECT_EQ(test.Count("bread"), 2);
    EXPECT_EQ(test.Barn().CurrentAmount(), 5);
    EXPECT_EQ(test.Barn().Size(), 50);
    EXPECT_EQ(test.Save().at("it"), saved.at("it"));
}

TEST(PlayerItems, ReadsWhatChangedSinceTheSave) {
    struct Case {
        const char *name, *saved;
        double wood;
        int level;
    };
    // Wood has ID 5. Saved in the purse or in an unknown shed, it lands in the barn, and the
    // shed's level 3 comes with it. The unknown ID 900 and the empty entry are dropped, and counts
    // may be numbers or strings. An empty list leaves no wood, but a value that is no list leaves
    // the 77 of the start.
    for (const Case& c :
         {Case{"items move to where they belong now", R"([{"n": "purse", "i": [{"n": 5, "c": 4}]}])", 4, 0},
          Case{"a storage is gone", R"([{"n": "shed", "i": [{"n": 5, "c": 4}], "lv": {"l": 3}}, {"n": "purse"}])", 4,
               3},
          Case{"items are gone", R"([{"n": "barn", "i": [{"n": 900, "c": 4}, {"n": 5, "c": "1"}, {}]}])", 1, 0},
          Case{"nothing is saved", R"([])", 0, 0}, Case{"no list", R"(7)", 77, 0},
          Case{"damage", R"([5, null, {"n": "barn", "i": 5, "lv": 7}])", 0, 0}}) {
        SCOPED_TRACE(c.name);
        TestInventory test(R"(["items#wood 77"])");
        test.AllowErrors("Storage with tag");
        test.AllowErrors("The save is damaged");
        test.Items().Deserialize(JsonObject::FromJson(fmt::format(R"({{"st": {}}})", c.saved)));
        EXPECT_EQ(test.Count("wood"), c.wood);
        EXPECT_EQ(test.Barn().CurrentAmount(), c.wood);
        EXPECT_EQ(test.Barn().StorageLevel(), c.level);
    }
}

TEST(PlayerItems, AStorageIsEnlargedForItsPrice) {
    TestInventory test;
    std::string heard;
    Storage::OnStorageUpdate.Add(nullptr, [&](Storage& storage) { heard += storage.StorageName(); });
    EXPECT_FALSE(test.Barn().TryUpgrade(nullptr, {}));
    test.Add("coin", 25);
    EXPECT_TRUE(test.Barn().TryUpgrade(nullptr, Action(&test.Items(), [&] { heard += " done"; })));
    // The storage update is raised before the caller's action, and the failed attempt above raised
    // nothing. This upgrade costs 25 - 15 = 10 coins, the next one 20.
    EXPECT_EQ(heard, "barn done");
    EXPECT_EQ(test.Count("coin"), 15);
    EXPECT_EQ(test.Barn().Size(), 40);
    EXPECT_EQ(test.Barn().GetBonusSize().Level(), 1);
    EXPECT_EQ(Names(test.Barn().UpgradePrice()), "coin x20");
}

// Effect stacks -------------------------------------------------------------------------------------------------------

class EffectStacks : public testing::Test {
protected:
    EffectStacks() {
        test.Items().ItemUpdatedEventEnd.Add(
            &test.Items(), [this](const ItemChange& change) { shown += Item::Get(change.id)->Name() + ' '; });
    }
    std::string TakeShown() { return std::exchange(shown, {}); }

    TestInventory test;
    std::string shown;
};

// Stacks nest, and a change goes to the innermost open one: gem to the inner, coin and wood to the
// outer. Bread, added with none open, is shown at once. Amounts change right away; it is the
// showing that waits.
TEST_F(EffectStacks, HoldChangesBack) {
    PlayerItems::EffectDelayBegin();
    test.Add("coin", 10);
    PlayerItems::EffectDelayBegin();
    test.Add("gem", 1);
    const auto inner = PlayerItems::EffectDelayEnd();
    test.Add("wood", 1);
    const auto outer = PlayerItems::EffectDelayEnd();
    test.Add("bread", 1);
    EXPECT_EQ(TakeShown(), "bread ");
    EXPECT_EQ(test.Count("coin"), 10);
    // The outer stack waits 0.5 seconds, so gem comes first; at 0.4 nothing more is shown, and by
    // 0.8 coin and wood are.
    PlayerItems::EffectDelayExecute(outer, 0.5);
    PlayerItems::EffectDelayExecute(inner);
    EXPECT_EQ(TakeShown(), "gem ");
    test.Step(1, 0.4);
    EXPECT_EQ(TakeShown(), "");
    test.Step(2, 0.2);
    EXPECT_EQ(TakeShown(), "coin wood ");
    EXPECT_TRUE(PlayerItems::EffectDelayEnd()->empty());
    PlayerItems::EffectDelayExecute({test.Some("coin", 1), test.Some("gem", 1)}, nullptr, DisplayType::Drop);
    EXPECT_EQ(TakeShown(), "gem coin ");
}

// An open stack is shown by itself after a time counted from its own start. After 10 and 22 steps
// of 0.1 the outer one is 3.2 seconds old and shown, the inner one 2.2 and still collecting, so
// wood joins it; 10 steps later it is 3.2 old as well.
TEST_F(EffectStacks, AreShownWhenNobodyClosesThem) {
    PlayerItems::EffectDelayBegin();
    test.Add("coin", 1);
    test.Step(10, 0.1);
    PlayerItems::EffectDelayBegin();
    test.Add("gem", 1);
    test.Step(22, 0.1);
    EXPECT_EQ(TakeShown(), "coin ");
    test.Add("wood", 1);
    EXPECT_EQ(TakeShown(), "") << "the inner one is still open";
    test.Step(10, 0.1);
    EXPECT_EQ(TakeShown(), "gem wood ");
}

// Others --------------------------------------------------------------------------------------------------------------

class Wish final : public Component, public PlayerItems::IItemRequester {
public:
    static void Describe(TypeBuilder<Wish>& type) { type.Base<Component>(); }
    double GetItemRequested(int id) const override { return id == 5 ? 3 : 0; }
    Event<>& OnRequestsChanged() override { return changed; }
    Event<> changed;
};

TEST(PlayerItems, SumsUpWhatIsWanted) {
    TestInventory test;
    EXPECT_EQ(test.Items().GetItemRequested(5), 0);
    Wish& first = test.Get().GetObject().Add<Wish>();
    SceneObject::Create("room", &test.Get().GetObject()).Add<Wish>();
    // Both components are in place before OnStart. The first alone raises its event, yet the sum
    // holds both, 3 + 3 = 6, the second being on a child object.
    test.Items().OnStart();
    first.changed.Raise();
    EXPECT_EQ(test.Items().GetItemRequested(5), 6);
    EXPECT_EQ(test.Items().GetItemRequested(6), 0);
    EXPECT_EQ(test.Items().GetItemRequested(-1), 0);
}

// Holds wood, ID 5, as a single count. Add and Remove do not check the room, so callers must ask
// CanAdd or CanRemove first. Both end in Change, which raises its event with a positive amount
// either way.
class Crate final : public IExternalStorage {
public:
    explicit Crate(int capacity) : room(capacity) {}
    ItemList GetItems() const override { return {MakeShared<Item>(5, count)}; }
    bool CanAdd(const Item& item) const override { return item.ID() == 5 && count + item.Count() <= room; }
    bool CanRemove(const Item& item) const override { return item.ID() == 5 && item.Count() <= count; }
    bool Add(const Item& item) override { return Change(item.Count()); }
    bool Remove(const Item& item) override { return Change(-item.Count()); }
    void Clear() override { Change(-count); }
    bool Change(double added) {
        count += added;
        (added > 0 ? OnElementAdded : OnElementRemoved).Raise(Item(5, std::abs(added)));
        return true;
    }

    double count = 0, room;
};

TEST(ExternalStorages, BelongToTheInventory) {
    TestInventory test;
    std::vector<double> changes;
    test.Items().ItemsUpdatedEvent.Add(&test.Items(), [&](int, double count) { changes.push_back(count); });
    const auto first = MakeShared<Crate>(3), second = MakeShared<Crate>(3);
    first->count = 1;
    ExternalStorageManager::AddStorage(first);
    ExternalStorageManager::AddStorage(second);
    EXPECT_EQ(test.Count("wood"), 1);
    // The first crate has 1 of 3 and cannot take 3 more, so the second does; the 4 after that fit
    // neither crate and go to the barn.
    test.Add("wood", 3);
    test.Add("wood", 4);
    EXPECT_EQ(first->count, 1) << "an amount is never split";
    EXPECT_EQ(second->count, 3);
    EXPECT_EQ(test.Items().ItemCountInStorage(5), 4);
    EXPECT_FALSE(test.Items().RemoveItem(5, 8)) << "no crate has the 4 that the barn lacks";
    EXPECT_EQ(test.Items().ItemCountInStorage(5), 4);
    // The barn gives its 4 and the second crate the other 2, which leaves 1 + 1 = 2.
    EXPECT_TRUE(test.Items().RemoveItem(5, 6));
    EXPECT_EQ(test.Count("wood"), 2);
    first->Change(-1);
    ExternalStorageManager::Clear();
    ExternalStorageManager::RemoveStorage(first);
    // The refused removal of 8 leaves no trace, the 6 taken from two places are reported as one
    // -6, and an empty crate is reported as 0.
    EXPECT_THAT(changes, testing::ElementsAre(1, 0, 3, 4, -6, -1, 0, -1, 0));
}

TEST(PlayerItems, AnUpdateMovesItemsToTheirNewStorageEvenIfThatOverfillsIt) {
    TestInventory game;
    game.Add("wood", 10);
    game.Add("coin", 7);
    Storage& purse = game.Items().GetStorage("purse");
    purse.Add(game.ID("wood"), 40, ProcessMethod::NoCheck);
    TestItems::Fill(SceneObject::Create("update").Add<VCRedistributeItems>(), R"({"Packs": [{"AnyVersion": true}]})");
    Player::OnVersionChanged.Raise(*Player::Current(), GameVersion());
    // 10 + 40 = 50 exceeds the barn's size of 30, yet all of it moves. The purse's amount falls to
    // 0 with 7 coins left, as coins take up no place.
    EXPECT_EQ(game.Barn().CurrentAmount(), 50);
    EXPECT_EQ(purse.CurrentAmount(), 0);
    EXPECT_EQ(game.Count("coin"), 7);
}

}  // namespace
}  // namespace Tolvar::SDK
