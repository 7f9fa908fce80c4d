/*
 * Tests values, prices and item sets that are described by data: a value that grows with its
 * level, upgrade prices collected from steps, filters by category and tag, a lock on production,
 * and targets named by another component. JSON fills the objects through their described fields,
 * and small test classes stand in for the condition and the target setter.
 */
#include "items/inventory/UpgradeableValue.h"

#include "core/TestCore.h"
#include "items/inventory/ItemTargets.h"
#include "items/inventory/ItemTaskLock.h"
#include "items/inventory/ValueByTag.h"
#include "items/TestInventory.h"

namespace Tolvar::SDK {
namespace {

TEST(UpgradeableValue, GrowsByFormulaOrBySteps) {
    TestCore core;
    const auto size = [](const char* fields, int level) {
        const auto value = MakeShared<UpgradeableValue>();
        Type::Of<UpgradeableValue>();
        TestItems::Fill(*value, fields);
        value->SetLevel(level);
        return value->Value();
    };
    // With no fields the value is 0 even at level 7, a bare useExpression gives 40 at level 1, and
    // the increment counts from the base: 5 + 3 * 2.5 = 12.5.
    EXPECT_EQ(size("{}", 7), 0);
    EXPECT_EQ(size(R"({"useExpression": true})", 1), 40);
    EXPECT_EQ(size(R"({"valueBase": 5, "valueIncrement": 2.5})", 3), 12.5);
}

TEST(UpgradeableValue, PricesBuildOnEachOther) {
    TestCore core;
    TestItems items;
    Type::Of<UpgradeableValue>();
    // A step's items are due once for each level from its own up to the next step. At level 3 the
    // first step covers levels 0 to 3, 4 * 2 = 8 wood; at level 7 it gives 5 * 2 = 10, and the
    // second step adds 3 bread for levels 5 to 7. If the first step is not inherited, its wood
    // drops out there.
    for (const auto& [inherited, level, price] : {std::tuple{"true", 3, "wood x8"},
                                                  {"true", 7, "bread x3, wood x10"},
                                                  {"false", 7, "bread x3"},
                                                  {"true", -1, ""}}) {
        const auto value = MakeShared<UpgradeableValue>();
        items.Fill(*value, fmt::format(R"({{"upgradeItems": [
            {{"level": 0, "inherited": {}, "upgradeItems": ["items#wood 2"]}},
            {{"level": 5, "upgradeItems": ["items#bread"]}}]}})",
                                       inherited));
        EXPECT_EQ(Names(value->UpgradePrice(level)), price);
    }
}

TEST(ItemFilter, ChoosesByFoldersAndTags) {
    struct Case {
        const char* filter;
        std::string_view taken;
    };
    TestCore core;
    TestItems items;
    // An empty filter does not take everything: it passes over wood and the money items.
    for (const Case& c :
         {Case{"{}", "axe plan bread cake "},
          Case{R"({"includeUntagged": true, "categoryFilter": ["money"]})", "coin gem candy "},
          Case{R"({"tagInclude": ["sweet", "tool"]})", "axe plan cake "},
          Case{R"({"tagExclude": ["sweet", "tool"], "categoryFilter": ["goods", "money"]})", "bread "}}) {
        SCOPED_TRACE(c.filter);
        struct Holder final : Counted {
            static void Describe(TypeBuilder<Holder>& type) { type.Field("count", &Holder::count); }
            CountByTag count;
        } holder;
        Type::Of<Holder>();
        items.Fill(holder, fmt::format(R"({{"count": {{"values": [{{"value": 5, "filter": {}}}]}}}})", c.filter));
        std::string taken;
        for (const Ref<ItemData>& item : ItemDatabase::Instance()->Entries()) {
            // The value 5 marks a match, since an item that the filter does not take gets the
            // fallback 0.
            if (holder.count.GetByItem(item, 0) == 5) taken += item->Name() + ' ';
        }
        EXPECT_EQ(taken, c.taken);
    }
    // In an empty list no entry can match, so Any fails, and none can fail, so All holds.
    EXPECT_FALSE(CheckFilter({}, *items.Record("wood"), Match::Any));
    EXPECT_TRUE(CheckFilter({}, *items.Record("wood"), Match::All));
}

// A condition that the test switches.
class Switch final : public Condition {
public:
    static void Describe(TypeBuilder<Switch>& type) { type.Name("Switch").Base<Condition>(); }
    void Set(bool value) { SetTrue(value); }
    // The condition is built from JSON, so this pointer is how the test reaches it; it follows the
    // latest instance to be initialized and is cleared on shutdown.
    static inline Switch* last = nullptr;

private:
    void OnInit() override { last = this; }
    void OnDeInit() override { last = nullptr; }
};

TEST(ItemTaskLock, KeepsItemsOutOfProduction) {
    TestInventory test;
    Type::Register<Switch>();
    SceneObject& object = SceneObject::Create("lock");
    // Inactive until filled, so that the lock starts with its list and condition already read.
    object.SetActive(false);
    test.Fill(object.Add<ItemTaskLock>(),
              R"({"locks": [{"itemList": ["items#bread"], "condition": {"type": "Switch"}}]})");
    object.SetActive(true);
    Player& player = *Player::Current();
    EXPECT_FALSE(test.Record("bread")->CanBeProduced(player));
    EXPECT_TRUE(test.Record("cake")->CanBeProduced(player));
    EXPECT_FALSE(test.Record("wood")->CanBeProduced(player)) << "its level has not come";
    Switch::last->Set(true);
    EXPECT_TRUE(test.Record("bread")->CanBeProduced(player));
    object.DestroyNow();
    EXPECT_EQ(Switch::last, nullptr);
}

class Room final : public AbstractTargetsSetter {
public:
    static void Describe(TypeBuilder<Room>& type) { type.Name("Room").Base<AbstractTargetsSetter>(); }
    void Init() override { isOn = true; }
    void DeInit() override { isOn = false; }
    // Answers false until Init has run, so a true answer shows that ItemTargets starts its
    // setters.
    bool Contains(const ItemData& data) const override { return isOn && data.Name() == "wood"; }
    void Refresh() override {}
    bool isOn = false;
};

TEST(ItemTargets, AsksWhoKnows) {
    TestInventory test;
    ItemTargets& targets = *ItemTargets::Current();
    Room& room = SceneObject::Create("room").Add<Room>();
    struct Rooms final : FieldContext {
        Object* Find(std::string_view, const Type&) override { return room; }
        Room* room = nullptr;
    } context;
    context.room = &room;
    // Deactivated while the list is replaced, so that OnActivated takes up the new setters. The
    // null entry before the room must not stop it.
    targets.OnDeactivated();
    ReadFields(targets, *Json::Read(R"({"targetsSetters": [null, "#room"]})").Map(), context);
    targets.OnActivated();
    int changes = 0;
    targets.OnTargetsChangedEvent.Add(&targets, [&] { ++changes; });
    room.OnTargetsChanged.Raise();
    EXPECT_EQ(changes, 1);
    EXPECT_TRUE(targets.Contains(*test.Record("wood")));
    EXPECT_FALSE(targets.Contains(*test.Record("bread")));
    room.DestroyNow();
    EXPECT_FALSE(targets.Contains(*test.Record("wood")));
}

}  // namespace
}  // namespace Tolvar::SDK
