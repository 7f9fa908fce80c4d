/*
 * Drives bubbles through a small town scene and watches which are shown, where they stand and when
 * they go. A node floats over a scene object and holds groups under keys; a group holds the
 * bubbles, and one group of a node is active at a time. Many changes take effect with the next
 * frame, so the tests call Step between a change and its check. Refs serve as witnesses, because
 * they turn false once their target is destroyed.
 */
#include "world/bubbles/Bubbles.h"

#include "engine/assets/TestContent.h"
#include "engine/canvas/WorldLabel.h"
#include "gui/windows/GUIManager.h"
#include "world/bubbles/BubbleButton.h"
#include "world/bubbles/BubbleText.h"
#include "world/Types.h"

namespace Tolvar::SDK {
namespace {

// Counts the taps that reach the house, which tells whether a bubble passed a tap on to the object
// below it.
struct Doorbell final : Component, IClickable {
    static void Describe(TypeBuilder<Doorbell>& type) { type.Name("Doorbell").Base<Component>(); }
    void OnTap() override { ++taps; }
    int taps = 0;
};

/// A house for bubbles to float over: plain ones, and slow ones whose way out takes half a second.
class BubblesTest : public testing::Test {
protected:
    BubblesTest() {
        RegisterWorldTypes();
        Type::Register<Doorbell>();
        content.Write("plain.json", R"({"object": {"components": [{"type": "Bubble"}]}})");
        content.Write("slow.json", R"({"object": {"components": [
            {"type": "Bubble", "animations": "#motion"},
            {"type": "StateAnimator", "key": "motion", "machine": "motion"}]}})");
        content.Write("motion.json", R"({"type": "StateMachine", "layers": [{"states": [
            {"name": "Rest", "length": 1}, {"name": "Hide", "length": 0.5}]}]})");
        // The map gives Icon the plain bubble and Drop the slow one, so a test picks Drop where
        // the way out, 0.5 s or 32 frames, has to matter.
        content.Write("scenes/town.json", R"({"object": {"children": [
            {"components": [{"type": "Tolvar.SDK.Bubbles", "bubblesByEnum": {"Icon": "plain", "Drop": "slow"}}]},
            {"name": "interface", "components": [{"type": "GUIManager"}, {"type": "Canvas"}, {"type": "Rect"}]},
            {"name": "house", "components": [{"type": "Doorbell"}]}]}})");
        Scenes::Load("town");
        // Gives loading some frames before the house is looked up. The empty log shows that
        // nothing complained about the JSON above.
        Step(10);
        EXPECT_EQ(content.engine.TakeLog(), "");
        house = Scenes::FindObject("town/house");
        node = Bubbles::GetBubbleNode(*house);
    }

    void Step(int frames = 1) { content.engine.Step(frames); }
    static Ref<Bubble> Add(BubbleGroup& group, BubbleType type = BubbleType::Icon) { return group.AddPrefab(type); }

    static constexpr int Second = 64;
    // Declared before the Refs, so it is built first and destroyed after both have let go.
    TestContent content;
    Ref<SceneObject> house;
    Ref<BubbleNode> node;
};

TEST_F(BubblesTest, ShowsTheMostImportantGroup) {
    BubbleGroup& old = node->GroupAdd("old");
    const Ref<Bubble> hidden = Add(old), oldOne = Add(old);
    // Hidden on its own account, apart from its group. When the old group comes back at the end,
    // this bubble must not come back with it.
    hidden->Hide();
    EXPECT_EQ(node->GroupGetActive(), &old);
    BubbleGroup& important = node->GroupAdd("important", 5);
    Add(important);
    const Ref<BubbleGroup> recent = &node->GroupAdd("recent");
    int shown = 0;
    // Counts how often the group itself appears. Adding a bubble while the important group covers
    // it must not count; the expected 1 comes from its turn after that group has left.
    recent->OnShow.Add(house.Get(), [&](BubbleGroup&) { ++shown; });
    const Ref<Bubble> recentOne = Add(*recent);
    EXPECT_EQ(node->GroupGetActive(), &important);
    EXPECT_FALSE(recentOne->IsActiveAndEnabled());
    EXPECT_FALSE(oldOne->IsActiveAndEnabled());

    important.RemoveGroup();
    Step();
    EXPECT_EQ(node->GroupGetActive(), recent) << "the newest of equals";
    EXPECT_EQ(shown, 1);
    recentOne->GetObject().DestroyNow();
    Step();
    EXPECT_FALSE(recent) << "it goes with its last bubble";
    EXPECT_TRUE(oldOne->IsActiveAndEnabled());
    EXPECT_FALSE(hidden->IsActiveAndEnabled());
    EXPECT_EQ(node->Groups().size(), 1u);
}

TEST_F(BubblesTest, ReplacesOrKeepsTheGroupOfAKey) {
    const Ref<BubbleGroup> first = &node->GroupAdd("key", 3);
    const Ref<Bubble> bubble = Add(*first);
    // The 8 has no effect, since the group already exists and keeps the 3 it was made with.
    EXPECT_EQ(&node->GroupFindOrAdd("key", 8), first.Get());
    EXPECT_EQ(first->Priority(), 3);
    // GroupAdd with a key in use replaces the group at once: both Refs are empty without a Step in
    // between, and the new group starts with no bubbles.
    node->GroupAdd("key");
    EXPECT_FALSE(first);
    EXPECT_FALSE(bubble);
    EXPECT_EQ(node->GroupFind("key")->Count(), 0);
    EXPECT_EQ(node->GroupFind(BubbleType::Drop), nullptr);
    EXPECT_EQ(Bubbles::GetBubbleNode(node->GetObject()), node);
}

TEST_F(BubblesTest, LeaveOneAfterTheOther) {
    const Ref<BubbleGroup> group = &node->GroupAdd("drops");
    const Ref<Bubble> bubbles[]{Add(*group, BubbleType::Drop), Add(*group, BubbleType::Drop),
                                Add(*group, BubbleType::Drop)};
    Step(2 * Second);
    EXPECT_TRUE(group->RemoveGroup(0, 0.25f).IsRunning());
    std::string left;
    for (int i = 0; i < 2 * Second; ++i) {
        Step();
        std::string now;
        for (const Ref<Bubble>& bubble : bubbles) now += bubble ? 'o' : '.';
        // Adds a snapshot when it differs from the last one, with o for a bubble that lives and a
        // dot for one that is gone. That shrinks 128 frames to four snapshots. Two bubbles going
        // in the same frame would leave one out, and the comparison would fail.
        if (!left.ends_with(now)) left += (left.empty() ? "" : " ") + now;
    }
    EXPECT_EQ(left, "ooo .oo ..o ...");
    EXPECT_FALSE(group);
}

TEST_F(BubblesTest, AGroupStaysForANewcomer) {
    const Ref<BubbleGroup> group = &node->GroupAdd("drops");
    Add(*group);
    group->ClearBubbles();
    // Arrives after the group was emptied but before the next frame, so the group must not act on
    // having been empty.
    Add(*group, BubbleType::Drop);
    Step(2);
    ASSERT_TRUE(group);
    EXPECT_EQ(group->Count(), 1);
    group->RemoveGroup();
    Add(*group);
    // A second covers the Drop's exit of 32 frames, so the count of 1 afterwards is the newcomer
    // alone.
    Step(Second);
    ASSERT_TRUE(group) << "though it was leaving";
    EXPECT_EQ(group->Count(), 1);

    // Another group covers it on its way out: an invisible animation isn't awaited.
    Add(*group, BubbleType::Drop);
    Step();
    group->RemoveGroup();
    // The higher priority covers the leaving group. Two frames are then enough, where the visible
    // way out would take 32.
    Add(node->GroupAdd("other", 1));
    Step(2);
    EXPECT_FALSE(group);
}

TEST_F(BubblesTest, MoveToAnotherGroup) {
    const Ref<BubbleGroup> from = &node->GroupAdd("from");
    BubbleGroup& to = node->GroupAdd("to");
    const Ref<Bubble> bubble = Add(*from);
    to.AddExisting(*bubble);
    Step(2);
    EXPECT_FALSE(from) << "its last bubble has left";
    EXPECT_TRUE(bubble->IsActiveAndEnabled());
    EXPECT_EQ(to.Count(), 1);
}

TEST_F(BubblesTest, GoQuietlyWithTheirHouse) {
    int shown = 0;
    // Owns the handlers and stands apart from the house, so they are still there to count while
    // the house is being destroyed.
    const SceneObject& witness = SceneObject::Create("witness");
    for (const char* key : {"a", "b", "c"}) {
        BubbleGroup& group = node->GroupAdd(key);
        group.OnShow.Add(&witness, [&](BubbleGroup&) { ++shown; });
        Add(group)->OnShow.Add(&witness, [&] { ++shown; });
    }
    // Forgets what setting up the groups raised. A count from here on would mean that, as one
    // group went, the next was shown for a moment.
    shown = 0;
    house->Destroy();
    Step(2);
    EXPECT_EQ(shown, 0);
    EXPECT_FALSE(node);
    EXPECT_EQ(content.engine.TakeLog(), "");
}

TEST_F(BubblesTest, StandOnAnArc) {
    BubbleGroup& group = node->GroupAdd();
    const Ref<Bubble> left = Add(group), middle = Add(group), right = Add(group);
    const auto expectPlace = [](const Ref<Bubble>& bubble, float x, float y, float rotation) {
        EXPECT_NEAR(bubble->GetObject().LocalPosition().x, x, 0.001f);
        EXPECT_NEAR(bubble->GetObject().LocalPosition().y, y, 0.001f);
        EXPECT_NEAR(bubble->Rotation(), rotation, 0.01f);
    };
    Step(Second / 4);
    // A quarter of a second in, the newcomer is still near the middle. Had it jumped to its place,
    // x would already be 0.684.
    EXPECT_GT(right->GetObject().LocalPosition().x, -0.1f);
    EXPECT_LT(right->GetObject().LocalPosition().x, 0.3f) << "on its way";
    Step(Second);
    // The places lie on a circle of radius 2 with its top at the origin, 20 degrees apart: x = 2 *
    // sin 20° = 0.684 and y = 2 * cos 20° - 2 = -0.121. With two bubbles left the angles become
    // -10 and 10, which gives 0.347 and -0.03.
    expectPlace(left, -0.684f, -0.121f, -20);
    expectPlace(middle, 0, 0, 0);
    expectPlace(right, 0.684f, -0.121f, 20);

    left->Remove();
    Step(Second / 2);
    right->Hide();
    expectPlace(right, 0.347f, -0.03f, 10);  // at once, because it isn't visible
}

TEST_F(BubblesTest, AreAsLargeWhateverTheyFloatOver) {
    SceneObject& giant = SceneObject::Create("giant");
    // Had the node simply inherited this scale, it would float at 4 * 2.65 = 10.6 instead of 2.65.
    giant.SetLocalScale({2, 4, 2});
    SceneObject& vanished = SceneObject::Create("vanished");
    // A scale of zero can't be evened out by division. The group still has to reach its proper
    // size once the object gets one again, as the last check asks.
    vanished.SetLocalScale({0, 0, 0});
    for (SceneObject* root : {house.Get(), &giant, &vanished}) Add(Bubbles::GetBubbleNode(*root)->GroupAdd());
    EXPECT_EQ(Bubbles::GetBubbleNode(vanished)->GetObject().LocalPosition(), Vec3(0, 2.65f, 0));
    EXPECT_EQ(Bubbles::GetBubbleNode(giant)->GetObject().Position(), Vec3(0, 2.65f, 0));
    Step();
    const SceneObject& group = Bubbles::GetBubbleNode(giant)->GroupGetActive()->GetObject();
    EXPECT_EQ(group.Scale(), node->GroupGetActive()->GetObject().Scale());
    EXPECT_EQ(group.Scale(), Vec3(0.8f, 0.8f, 0.8f));

    // A place written anew in each frame would show here, even if the values stayed equal.
    const unsigned before = group.PlaceVersion();
    Step(5);
    EXPECT_EQ(group.PlaceVersion(), before) << "nothing has changed";
    // The handler alters the scale through the reference: 0.8 * 2 = 1.6.
    Bubbles::ModifyBubbleScale.Add(house.Get(), [](float& scale) { scale *= 2; });
    Step();
    EXPECT_EQ(group.Scale(), Vec3(1.6f, 1.6f, 1.6f));
    vanished.SetLocalScale({1, 1, 1});
    Step();
    EXPECT_EQ(Bubbles::GetBubbleNode(vanished)->GroupGetActive()->GetObject().Scale(), Vec3(1.6f, 1.6f, 1.6f));
}

TEST_F(BubblesTest, HideWithTheDisplay) {
    const Ref<Bubble> bubble = Add(node->GroupAdd());
    int hidden = 0;
    node->OnHidden.Add(house.Get(), [&] { ++hidden; });
    // The second round shows that hiding can be repeated. The OnHidden handler was added once,
    // before the loop, and it runs in the first round but not in the second.
    for (int i = 0; i < 2; ++i) {
        GUIManager::UIHide(this->house.Get(), {"Bubbles"});
        Step(2);
        EXPECT_FALSE(bubble->IsActiveAndEnabled());
        // Made while bubbles are hidden, so the node has to find out the state for itself instead
        // of being told of a change.
        const Ref<BubbleNode> later = Bubbles::GetBubbleNode(SceneObject::Create("later"));
        const Ref<Bubble> laterOne = Add(later->GroupAdd());
        EXPECT_FALSE(laterOne->IsActiveAndEnabled());
        const Ref<BubbleGroup> leaving = &later->GroupAdd("leaving", 1);
        // A slow bubble leaves while nothing can be seen, so its group must be gone two frames
        // later and not after 32.
        Add(*leaving, BubbleType::Drop);
        leaving->RemoveGroup();
        GUIManager::UIReset(this->house.Get());
        Step(2);
        EXPECT_TRUE(bubble->IsActiveAndEnabled());
        EXPECT_TRUE(laterOne->IsActiveAndEnabled());
        EXPECT_FALSE(leaving);
    }
    EXPECT_EQ(hidden, 1) << "once for each handler";

    // Hides and shows again with no frame in between, and a bubble made in that gap must not stay
    // hidden.
    GUIManager::UIHide(this->house.Get(), {"Bubbles"});
    const Ref<Bubble> lucky = Add(Bubbles::GetBubbleNode(SceneObject::Create("lucky"))->GroupAdd());
    GUIManager::UIReset(this->house.Get());
    Step(2);
    EXPECT_TRUE(lucky->IsActiveAndEnabled()) << "the display was never seen without them";
}

TEST_F(BubblesTest, PassTapsOnUnlessTheyHaveAnAction) {
    const Ref<Bubble> bubble = Add(node->GroupAdd());
    // An empty action passes the tap on to the house. The later calls act on this same button: the
    // last action replaces the one before, and the Doorbell hears no more taps.
    BubbleButton& button = ExBubbleButton::AddOnClick(*bubble, {});
    button.OnTap();
    EXPECT_EQ(house->Find<Doorbell>()->taps, 1);
    int first = 0, second = 0;
    ExBubbleButton::AddOnClick(*bubble, Action(house.Get(), [&] { ++first; }));
    ExBubbleButton::AddOnClick(*bubble, Action(house.Get(), [&] { ++second; }));
    button.OnTap();
    EXPECT_EQ(first, 0);
    EXPECT_EQ(second, 1);
    EXPECT_EQ(house->Find<Doorbell>()->taps, 1);
}

TEST_F(BubblesTest, ReportPrefabsThatNoLookupCanReturn) {
    // Both prefabs carry the component Bubble, so a lookup by type could return just one of them.
    content.Write("twice.json", R"({"object": {"components": [{"type": "Bubbles", "prefabs": ["plain", "slow"]}]}})");
    Assets::Get<Template>("twice")->Spawn();
    EXPECT_THAT(content.engine.TakeLog(), testing::HasSubstr("There is a duplicate prefab of type Bubble."));
}

TEST_F(BubblesTest, TellABonus) {
    content.Write("text.json", R"({"object": {"components": [
        {"type": "BubbleText", "textMesh": "#text"}, {"type": "WorldLabel", "key": "text"}]}})");
    BubbleText& bubble = *Assets::Get<Template>("text")->Spawn().Find<BubbleText>();
    // Halves go to the even number: 12.5 gives 12 and 34.5 gives 34, but 1.5 gives 2. Rounding
    // halves up would tell 13% for the second bonus.
    for (const auto& [bonus, text] : {std::pair{0.25f, "+25%"}, {0.125f, "+12%"}, {0.345f, "+34%"}, {0.015f, "+2%"}}) {
        bubble.SetBonus(bonus);
        EXPECT_EQ(bubble.Find<WorldLabel>()->Text(), text);
    }
}

}  // namespace
}  // namespace Tolvar::SDK
