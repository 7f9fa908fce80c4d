/*
 * Tests copies of object trees and of counted data. Link, a component with several kinds of
 * pointers, is put on a template tree; the tree is copied and the copy's pointers are compared
 * with the original's. A pointer to something inside the tree must lead to its counterpart in the
 * copy, while one that leads outside stays as it was. Members left out of the type descriptions,
 * such as the counters, start fresh. The last two tests use the copier on counted data without a
 * tree.
 */
#include "engine/types/Copier.h"

#include "engine/TestEngine.h"
#include "engine/types/DesignerEvent.h"
#include "engine/values/ValueList.h"
#include "engine/values/ValueMap.h"

namespace Engine {
namespace {

class Item : public Counted {
public:
    static void Describe(TypeBuilder<Item>& type) {
        type.Field("next", &Item::next).Field("owner", &Item::owner).Field("weight", &Item::weight);
    }
    // Counts before it can throw, so a failed fill is counted too. A negative weight makes the
    // fill fail, which IsWholeAlsoWhenItsDataFail relies on.
    void OnFilled() override {
        ++timesFilled;
        if (weight < 0) throw std::runtime_error("lighter than nothing");
    }

    Shared<Item> next;
    Ref<Item> owner;
    int weight = 0;
    int timesFilled = 0;
};

// A second base of Link, which lies at another address within the object than Component does. A
// copied pointer to it must keep that shift.
class INamed {
public:
    virtual ~INamed() = default;
};

class Link final : public Component, public INamed {
public:
    static void Describe(TypeBuilder<Link>& type) {
        type.Base<Component>()
            .Field("object", &Link::object)
            .Field("other", &Link::other)
            .Field("named", &Link::named)
            .Field("others", &Link::others)
            .Field("item", &Link::item)
            .Field("sameItem", &Link::sameItem)
            .Field("values", &Link::values)
            .Field("onTouch", &Link::onTouch)
            .Operation("Count", &Link::Count);
    }
    void Count() { ++count; }
    void OnCreate() override { ++timesCreated; }
    // Keeps the weight as seen during the fill. If the item were not yet set then, filledWith
    // would stay 0.
    void OnFilled() override { filledWith = item ? item->weight : 0; }

    Ref<SceneObject> object;
    Ref<Link> other;
    Ref<INamed> named;
    std::vector<Ref<Link>> others;
    Shared<Item> item, sameItem;
    Value values;
    DesignerEvent onTouch;
    Event<> OnChanged;
    int count = 0, timesCreated = 0, filledWith = 0;  // not declared
};

class CopyOfATree : public testing::Test {
protected:
    Link& AddTo(SceneObject& object) { return object.Add<Link>(); }

    // Members are set up in this order and destroyed in reverse: the engine comes first and goes
    // last, and child needs original to hang below.
    TestEngine engine;
    Scene& scene = Scenes::Create("scene");
    // Stands in the scene and not below original, so links to it must not change in a copy.
    Link& outside = SceneObject::Create("outside").Add<Link>();
    Owned<SceneObject> original = SceneObject::CreateTemplate("root");
    Link& root = original->Add<Link>();
    Link& child = SceneObject::Create("child", original.Get()).Add<Link>();
};

TEST_F(CopyOfATree, PointsInwardWhereTheOriginalDid) {
    root.object = &child.GetObject();
    root.other = &child;
    root.named = &child;
    // Four cases in one list: up to the root, out of the tree, nothing, and itself.
    child.others = {&root, &outside, nullptr, &child};
    child.other = &outside;
    root.onTouch = {{&child, "Count", {}}};

    SceneObject& copy = original->Copy();
    Link& copiedRoot = *copy.Find<Link>();
    Link& copiedChild = *copy.Child("child")->Find<Link>();
    EXPECT_NE(&copiedChild, &child);
    EXPECT_EQ(copiedRoot.object, &copiedChild.GetObject());
    EXPECT_EQ(copiedRoot.other, &copiedChild);
    EXPECT_EQ(copiedRoot.named, &copiedChild);
    EXPECT_EQ(copiedChild.others, (std::vector<Ref<Link>>{&copiedRoot, &outside, nullptr, &copiedChild}));
    EXPECT_EQ(copiedChild.other, &outside);
    copiedRoot.onTouch.Raise();
    EXPECT_EQ(copiedChild.count, 1);
    EXPECT_EQ(child.count, 0);
}

TEST_F(CopyOfATree, CopiesCountedDataOnceEvenInARing) {
    // One item in three fields of two components: what has been copied must be remembered for the
    // whole tree, not for one component.
    root.item = root.sameItem = child.item = MakeShared<Item>();
    root.item->weight = 5;
    root.item->next = MakeShared<Item>();
    // Closes a ring of strong pointers, which a copier without such a memory would follow for
    // ever.
    root.item->next->next = root.item;
    root.item->next->owner = root.item;
    root.values = MakeShared<ValueMap>(
        std::initializer_list<ValueMap::Member>{{"list", MakeShared<ValueList>()}, {"child", Ref(&child)}});

    SceneObject& copy = original->Copy();
    Link& copied = *copy.Find<Link>();
    EXPECT_NE(copied.item, root.item);
    EXPECT_EQ(copied.item, copied.sameItem);
    EXPECT_EQ(copied.item, copy.Child("child")->Find<Link>()->item);
    EXPECT_EQ(copied.item->weight, 5);
    EXPECT_EQ(copied.item->next->next, copied.item);
    EXPECT_EQ(copied.item->next->owner, copied.item);
    EXPECT_EQ(copied.item->timesFilled, 1);
    EXPECT_EQ(copied.filledWith, 5);
    // The list within the map is copied as well, while the reference beside it is turned to the
    // copied child.
    EXPECT_NE(copied.values.Map()->Get("list").List(), root.values.Map()->Get("list").List());
    EXPECT_EQ(copied.values.Map()->Get("child").Target(), copy.Child("child")->Find<Link>().Get());

    // The two items of a ring keep each other alive, so both rings are opened by hand.
    root.item->next->next = nullptr;
    copied.item->next->next = nullptr;
}

TEST_F(CopyOfATree, IsWholeAlsoWhenItsDataFail) {
    root.item = MakeShared<Item>();
    root.item->weight = -1;
    root.item->next = MakeShared<Item>();
    const SceneObject& copy = original->Copy();
    // The component was still filled after its item had thrown, and it saw the copied weight of
    // -1.
    EXPECT_EQ(copy.Find<Link>()->filledWith, -1);
    EXPECT_EQ(copy.Find<Link>()->item->next->timesFilled, 1);
    EXPECT_THAT(engine.TakeLog(), testing::HasSubstr("lighter than nothing"));
}

TEST_F(CopyOfATree, StartsFreshAndOff) {
    root.count = 7;
    root.SetEnabled(false);
    root.OnChanged.Add<&Link::Count>(&root);
    original->SetTag("tag");
    original->SetLocalPosition({1, 2, 3});

    SceneObject& copy = original->Copy(&outside.GetObject());
    Link& copied = *copy.Find<Link>();
    EXPECT_EQ(copied.count, 0);
    EXPECT_FALSE(copied.IsEnabled());
    EXPECT_TRUE(copied.OnChanged.IsEmpty());
    EXPECT_EQ(copy.Tag(), "tag");
    EXPECT_EQ(copy.Position(), (Vec3{1, 2, 3}));
    EXPECT_EQ(copied.timesCreated, 0);
    // outside and the two links of the copy make three; the search doesn't find those of the
    // template.
    EXPECT_EQ(Scenes::FindAll<Link>(Search::All).size(), 3u);
    copy.SetActive(true);
    // OnCreate waits until the object is active, but not until the component is enabled: copied is
    // still off here.
    EXPECT_EQ(copied.timesCreated, 1);

    // Spawn gives an active object, unlike Copy, unless the template itself was switched off.
    EXPECT_TRUE(original->Spawn().IsActiveInScene());
    original->SetActive(false);
    EXPECT_FALSE(original->Spawn().IsActive());
}

TEST(Copier, RefusesOtherClasses) {
    const TestEngine engine;
    Item item;
    ValueMap map;
    EXPECT_THROW(Copier().CopyFields(item, map), std::invalid_argument);
}

// A weak link to something that is copied only after the link itself.
TEST(Copier, FindsWhatIsCopiedLater) {
    const TestEngine engine;
    const auto first = MakeShared<Item>(), middle = MakeShared<Item>(), last = MakeShared<Item>();
    first->next = middle;
    middle->next = last;
    first->owner = last;
    const Shared<Item> copy = CopyOf(first);
    // The owner must be the copy at the end of the copied chain, although no such copy existed
    // when the first item was reached.
    EXPECT_EQ(copy->owner, copy->next->next);
    EXPECT_NE(copy->owner, last);
}

}  // namespace
}  // namespace Engine
