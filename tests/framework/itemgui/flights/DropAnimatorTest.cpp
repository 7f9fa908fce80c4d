/*
 * Checks how DropAnimator picks an animation for a gained or lost item and the counter it flies
 * to. The fixture registers a Recorder as the animation prefab, so a played effect becomes text
 * that Played hands to the test and clears. Effects are started directly through
 * PlayParticleEffect or by changing the inventory. The last test covers ItemDropInterface, which
 * queues new items in a window of its own.
 */
#include "itemgui/flights/DropAnimator.h"

#include "engine/drawing/SpriteView.h"
#include "gui/indicators/ResourceIndicator.h"
#include "itemgui/flights/DropAnimation.h"
#include "itemgui/flights/DropItemAnimation.h"
#include "itemgui/flights/ItemDropInterface.h"
#include "itemgui/TestItemGui.h"

namespace Tolvar::SDK {
namespace {

/// Writes down what it is to show.
class Recorder final : public DropAnimation {
public:
    static void Describe(TypeBuilder<Recorder>& type) { type.Base<DropAnimation>(); }

    // Static, because the animator is given only a prefab and the tests hold no reference to the
    // instance that plays.
    static inline std::string played;

    // Writes the rule's name, the item and the count, as in "bread bread 3; ". A missing indicator
    // adds " nowhere", so the expected texts also prove that a counter was found.
    void Play(const Ref<ItemData>& item, double count, DisplayType, const Ref<SceneObject>&, const Ref<SceneObject>&,
              const Ref<ResourceIndicator>& indicator) override {
        played += fmt::format("{} {} {}{}; ", Settings()->Name, item->Name(), count, indicator ? "" : " nowhere");
    }
};

class DropAnimatorTest : public testing::Test, public TestItemGui {
protected:
    DropAnimatorTest() {
        Type::Register<Recorder>();
        // The text is static and would otherwise carry over from the previous test.
        Recorder::played.clear();
        SceneObject& original = SceneObject::Create("recorder");
        // The prefabs are kept inactive, so that they serve as patterns and don't run themselves.
        original.SetActive(false);
        parts["#recorder"] = &original.Add<Recorder>().GetObject();
        SceneObject& drop = SceneObject::Create("drop");
        drop.SetActive(false);
        parts["#picture"] = &drop.Add<SpriteView>();
        Fill(drop.Add<DropItemAnimation>(), R"({"Image": "#picture"})");
        parts["#drop"] = &drop;
        for (const char* name : {"#coins", "#coinsToo", "#others"}) {
            Image& icon = Part<Image>(name + std::string("Icon"));
            auto& counter = Add<ResourceIndicator>(fmt::format(R"({{"icon": "{}Icon"}})", name));
            counter.GetObject().SetActive(true);
            // As a child, the icon goes inactive together with its counter.
            icon.GetObject().SetParent(&counter.GetObject());
            parts[name] = &counter;
        }
    }
    // Takes the rules as a JSON array. Coins are linked to two counters, in this order, and items
    // without a link go to "#others".
    DropAnimator& AddAnimator(const std::string& rules) {
        auto& animator = Add<DropAnimator>(R"({"rules": )" + rules + R"(, "DefaultIndicator": "#others",
            "Links": [{"Item": "items#coin", "Indicator": "#coins"}, {"Item": "items#coin", "Indicator": "#coinsToo"}]})");
        animator.GetObject().SetActive(true);
        Step();
        return animator;
    }
    ResourceIndicator& Counter(const char* name) { return *static_cast<ResourceIndicator*>(parts[name]); }
    // Empties the record while reading it, so each check sees only what was played since the last
    // one.
    static std::string Played() { return std::exchange(Recorder::played, {}); }
};

TEST_F(DropAnimatorTest, TheFirstRuleThatFitsCounts) {
    AddAnimator(R"([
        {"Name": "never", "Prefab": "#recorder", "CountRange": [5, 0]},
        {"Name": "loss", "Prefab": "#recorder", "Mode": "Remove"},
        {"Name": "bread", "Prefab": "#recorder", "Items": ["items#bread"], "CountRange": [0, 3]},
        {"Name": "popup", "Prefab": "#recorder", "Types": ["Popup", "Drop"]},
        {"Name": "many", "Prefab": "#recorder", "CountRange": [10, 20]}
    ])");
    struct Case {
        const char* item;
        double count;
        DisplayType type;
        const char* played;
    };
    // Bread 3 fits the third rule because its upper bound is inclusive. Bread 4 is past that
    // range, isn't a popup and is below 10, so nothing plays. Cake -12 is taken by the removal
    // rule, which gains pass by. The range from 5 to 0 fits no count.
    for (const Case& c :
         {Case{"bread", 3, DisplayType::Normal, "bread bread 3; "}, Case{"bread", 4, DisplayType::Normal, ""},
          Case{"cake", 4, DisplayType::Drop, "popup cake 4; "}, Case{"cake", 12, DisplayType::Normal, "many cake 12; "},
          Case{"cake", -12, DisplayType::Normal, "loss cake -12; "}}) {
        SCOPED_TRACE(c.played);
        DropAnimator::PlayParticleEffect(Record(c.item)->ID(), c.count, nullptr, c.type);
        EXPECT_EQ(Played(), c.played);
    }
}

TEST_F(DropAnimatorTest, ChangesOfTheInventoryAreSeen) {
    AddAnimator(R"([{"Prefab": "#recorder", "Mode": "Add"}])");
    const auto add = [&](double count, DisplayType type) {
        // The effect isn't requested here: the animator has to notice the inventory change and
        // judge it by its display type.
        Items().AddItem(Record("coin")->ID(), count, nullptr, ProcessMethod::NoCheck, type);
        return Played();
    };
    EXPECT_EQ(add(0.01, DisplayType::Normal), "");
    EXPECT_EQ(add(5, DisplayType::Hidden), "");
    EXPECT_EQ(add(5, DisplayType::Normal), "Default coin 5; ");
    // The first counter waits for what flies there.
    EXPECT_EQ(Counter("#coins").VisualValue(), 0);
    // The second counter shows both fives at once, as nothing flies to it.
    EXPECT_EQ(Counter("#coinsToo").VisualValue(), 10);

    EXPECT_EQ(add(5, DisplayType::DoNotShow), "");
    // The recorder never reports an arrival, so the first counter was still at 0. A change that
    // isn't to be shown brings it up to date with all three fives.
    EXPECT_EQ(Counter("#coins").VisualValue(), 15);
    Items().RemoveItem(Record("coin")->ID(), 10);
    EXPECT_EQ(Counter("#coins").VisualValue(), 5);
}

TEST_F(DropAnimatorTest, FliesToTheFirstCounterThatIsSeen) {
    DropAnimator& animator = AddAnimator("[]");
    const int coin = Record("coin")->ID();
    EXPECT_EQ(animator.GetIndicator(coin), &Counter("#coins"));
    Counter("#coins").GetObject().SetActive(false);
    EXPECT_EQ(animator.GetIndicator(coin), &Counter("#coinsToo"));
    Counter("#coinsToo").GetObject().SetActive(false);
    // With both linked counters hidden, the first link wins again, not the default indicator,
    // which is for items without a link such as bread.
    EXPECT_EQ(animator.GetIndicator(coin), &Counter("#coins"));
    EXPECT_EQ(animator.GetIndicator(Record("bread")->ID()), &Counter("#others"));
}

TEST_F(DropAnimatorTest, WhatDropsHopsAndThenFliesInPieces) {
    AllowErrors(R"(has no effect "Puff")");
    // The first rule takes only drops. The pieces that fly on afterwards reach the second rule,
    // where the recorder notes them.
    AddAnimator(R"([{"Prefab": "#drop", "Types": ["Drop"], "Pooling": "NotPooled"}, {"Prefab": "#recorder"}])");
    struct Case {
        double count;
        const char* pieces;
    };
    for (const Case& c : {Case{1, "Default bread 1; "}, Case{12, "Default bread 2.4; "}}) {
        DropAnimator::PlayParticleEffect(Record("bread")->ID(), c.count, nullptr, DisplayType::Drop);
        Step(10, 0.1);
        EXPECT_EQ(Played(), "");
        Step(40, 0.1);
        std::string all;
        // A drop splits into at most five equal pieces: 1 stays whole, while 12 becomes five times
        // 2.4.
        for (int i = 0; i < std::min(c.count, 5.0); ++i) all += c.pieces;
        EXPECT_EQ(Played(), all);
    }
}

TEST_F(DropAnimatorTest, NewItemsShowOneAfterTheOther) {
    Part<Image>("#picture");
    auto& window = Add<ItemDropInterface>(R"({"itemImage": "#picture", "settings": "NoCloseallOnOpen"})");
    window.Show(Record("bread"));
    window.Show(Record("cake"));
    window.Show(Record("bread"));
    int opened = 0;
    // The handler is added after the three calls, so an opening that happened during them isn't
    // counted.
    window.OnThisOpened.Add(&window, [&] { ++opened; });
    for (int second = 0; second < 10; ++second) Step(10, 0.1);
    EXPECT_EQ(opened, 2);
    EXPECT_FALSE(window.IsOpened());
}

}  // namespace
}  // namespace Tolvar::SDK
