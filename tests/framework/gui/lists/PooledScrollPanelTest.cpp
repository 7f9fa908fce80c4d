/*
 * Checks a scroll panel that keeps rows only for the data in view and moves them along as the
 * content scrolls. A test adds a panel over the shared scroll view and content, gives it data,
 * scrolls or changes the list, and compares Seen, which turns the active rows into text of the
 * form place:value. OnItemShow is counted where it matters that a row was kept and not filled
 * anew.
 */
#include <numeric>
#include <set>

#include "engine/canvas/Image.h"
#include "engine/canvas/widgets/ScrollView.h"
#include "gui/lists/RowPooledScrollPanel.h"
#include "gui/lists/TestLists.h"

namespace Tolvar::SDK {
namespace {

/// A view of 450 units over rows of 100.
class PooledScrollPanelTest : public GUITest {
protected:
    PooledScrollPanelTest() {
        Fill(scroll, {{"content", Ref(&content)}});
        // The content hangs from the top of the view, so a larger y means scrolled further down.
        // The position is reset last, after the anchors that it is measured from.
        content.SetPivot({0.5f, 1});
        content.SetAnchors({0.5f, 1}, {0.5f, 1});
        content.SetAnchoredPosition({});
    }
    template<class T = PooledScrollPanel>
    T& AddPanel(ValueMap fields = {}) {
        fields.Set("Scroller", Ref(&scroll));
        fields.Set("ElementPrefab", Ref(&row.GetObject()));
        SceneObject& object = SceneObject::Create("panel", &scroll.GetObject());
        // The panel wakes only when its fields are set, as it needs the scroller and the prefab
        // from the start.
        object.SetActive(false);
        T& panel = Fill(object.Add<T>(), fields);
        object.SetActive(true);
        return panel;
    }
    static std::vector<int> Numbers(int count) {
        std::vector<int> numbers(static_cast<size_t>(count));
        std::iota(numbers.begin(), numbers.end(), 0);
        return numbers;
    }
    /// The rows to be seen: what they show and how far below the top or from the left they are.
    std::string Seen(float Vec2::* along = &Vec2::y) const {
        // The set sorts by place, since reused rows stand among the children in no useful order.
        // Equal places are sorted as text, so 10 comes before 4. A child that is no pooled row,
        // such as a fixed element, goes by its name.
        std::set<std::pair<int, std::string>> seen;
        for (const SceneObject* child : content.GetObject().Children()) {
            if (!child->IsActive()) continue;
            const auto item = child->Find<PooledScrollPanelItem>();
            const float place = Rect::Of(child)->AnchoredPosition().*along;
            seen.emplace(std::abs(place) / 100, item ? item->Data().To<std::string>() : child->Name());
        }
        std::string text;
        for (const auto& [place, name] : seen) text += std::to_string(place) + ':' + name + ' ';
        return text;
    }

    // The content is created below the view, so the view must be declared first.
    ScrollView& scroll = Add<Image>("view", root, {}, {300, 450}).GetObject().Add<ScrollView>();
    Rect& content = Add("content", scroll.GetObject());
    PooledScrollPanelItem& row = AddTemplate<PooledScrollPanelItem>("row");
};

TEST_F(PooledScrollPanelTest, HasRowsForWhatCanBeSeen) {
    auto& panel = AddPanel();
    panel.Set(Numbers(1000));
    EXPECT_EQ(Seen(), "0:0 1:1 2:2 3:3 4:4 ");
    panel.ScrollTo(500);
    EXPECT_EQ(Seen(), "500:500 501:501 502:502 503:503 504:504 ");
    const size_t rows = content.GetObject().Children().size();

    int shown = 0;
    panel.OnItemShow.Add(&root, [&] { ++shown; });
    // Row 500 is at the top, so the 450 units reach into row 504, which ends at 500. After 30 more
    // the lower edge is at 480 and nothing new appears; after 60 it is at 510 and row 505 comes
    // in.
    content.SetAnchoredPosition(content.AnchoredPosition() + Vec2{0, 30});
    engine.Step();
    EXPECT_EQ(shown, 0);
    content.SetAnchoredPosition(content.AnchoredPosition() + Vec2{0, 30});
    engine.Step();
    EXPECT_EQ(shown, 1);
    for (int i = 0; i < 100; ++i) {
        content.SetAnchoredPosition(content.AnchoredPosition() + Vec2{0, 130});
        engine.Step();
    }
    // A view of 450 that is not aligned to the rows can touch six of them instead of five, so one
    // extra row is allowed, however far the content moves.
    EXPECT_LE(content.GetObject().Children().size(), rows + 1);
    shown = 0;
    panel.Set(Numbers(1000));
    EXPECT_EQ(Seen(), "0:0 1:1 2:2 3:3 4:4 ");
    EXPECT_EQ(shown, 5) << "none for where the last list was";
}

TEST_F(PooledScrollPanelTest, FollowsItsList) {
    auto& panel = AddPanel();
    panel.Set(std::vector<int>{});
    panel.Add(5);
    EXPECT_EQ(Seen(), "0:5 ") << "the first one too";
    panel.Set(Numbers(8));
    panel.Remove(1);
    EXPECT_EQ(Seen(), "0:0 1:2 2:3 3:4 4:5 ");

    int shown = 0;
    panel.OnItemShow.Add(&root, [&] { ++shown; });
    panel.Replace(std::vector{4, 9, 0});
    EXPECT_EQ(Seen(), "0:4 1:9 2:0 ");
    // Rows for 4 and 0 were already in view and are moved to their new places; only 9 has to be
    // filled.
    EXPECT_EQ(shown, 1);
    panel.GetObject().SetActive(false);
    EXPECT_EQ(Seen(), "");
    EXPECT_TRUE(panel.GetDataList().empty());
}

TEST_F(PooledScrollPanelTest, SomeElementsStandInTheScene) {
    SceneObject& offer = Add("offer", content.GetObject()).GetObject();
    // A forced element takes the first place and pushes the data down by one. It also counts in
    // the data list, so two numbers make a size of 3.
    auto& panel = AddPanel({{"ForcedItems", ListOf({Ref(&offer)})}});
    panel.Set(Numbers(20));
    EXPECT_EQ(Seen(), "0:offer 1:0 2:1 3:2 4:3 ");
    panel.ScrollTo(6);
    // Out of view it is switched off, not destroyed, because the scene owns it and Replace brings
    // it back.
    EXPECT_FALSE(offer.IsActive());
    panel.Replace(Numbers(2));
    EXPECT_EQ(Seen(), "0:offer 1:0 2:1 ");
    EXPECT_EQ(panel.GetDataList().size(), 3u);
    panel.Clear();
    EXPECT_EQ(Seen(), "0:offer ");
    // Clear removes the data but leaves the fixed element, so the content is still one row high.
    EXPECT_EQ(content.Size().y, 100);
}

TEST_F(PooledScrollPanelTest, FindsRows) {
    auto& panel = AddPanel();
    std::vector<Ref<SceneObject>> data;
    for (int i = 0; i < 50; ++i) data.push_back(&SceneObject::Create(std::to_string(i)));
    panel.Set(data);
    const std::function<bool(const SceneObject&)> wanted = [](const SceneObject& object) {
        return object.Name() == "20";
    };
    // A plain Find looks only at rows that exist now, and element 20 is far below the view.
    // Forced::Yes makes the panel provide a row for it.
    EXPECT_EQ(panel.Find(wanted), nullptr);
    const auto found = panel.Find(wanted, PooledScrollPanel::Forced::Yes);
    ASSERT_TRUE(found);
    EXPECT_EQ(found->Data(), Value(data[20]));
    panel.ScrollTo(data[49]);
    EXPECT_EQ(panel.Find(wanted), nullptr);
    // The last element is at the bottom end, where the scroll position is 0.
    EXPECT_EQ(scroll.Position().y, 0);
}

TEST_F(PooledScrollPanelTest, RowsMayComeOneByOne) {
    auto& panel = AddPanel({{"ShowTimeout", 0.25}});
    panel.Set(Numbers(20));
    EXPECT_EQ(Seen(), "");
    engine.Step(2, 0.25);
    EXPECT_EQ(Seen(), "0:0 1:1 ");
    // Removed while the rows are still arriving: the rest must go on from the changed list,
    // without a gap or a repeat.
    panel.Remove(2);
    engine.Step(8, 0.25);
    EXPECT_EQ(Seen(), "0:0 1:1 2:3 3:4 4:5 ");
}

TEST_F(PooledScrollPanelTest, AShortListStandsInTheMiddle) {
    auto& panel = AddPanel({{"CenterOnSmallContent", true}});
    panel.Set(Numbers(2));
    EXPECT_FALSE(scroll.IsEnabled());
    // Two rows take 200 of the 450, and half of the remaining 250 is 125, downwards and so
    // negative. There is nothing to scroll, so the view is off until a long list comes.
    EXPECT_EQ(content.AnchoredPosition().y, -125);
    panel.Set(Numbers(20));
    EXPECT_TRUE(scroll.IsEnabled());
    EXPECT_EQ(content.AnchoredPosition().y, 0);
}

TEST_F(PooledScrollPanelTest, HasColumnsOrRows) {
    auto& grid = AddPanel({{"numColumns", 3}});
    grid.Set(Numbers(10));
    // Ten elements in three columns need four rows, which makes 300 by 400.
    EXPECT_EQ(content.Size(), (Vec2{300, 400}));
    EXPECT_EQ(Seen(), "0:0 0:1 0:2 1:3 1:4 1:5 2:6 2:7 2:8 3:9 ");
    // Both panels use the same content, so the first has to give up its rows before the second
    // begins.
    grid.GetObject().SetActive(false);

    content.SetPivot({0, 0.5f});
    content.SetAnchors({0, 0.5f}, {0, 0.5f});
    content.SetAnchoredPosition({});
    auto& rows = AddPanel<RowPooledScrollPanel>({{"numColumns", 2}, {"Direction", "Right"}});
    rows.Set(Numbers(11));
    // Here numColumns counts the rows: eleven elements in two rows need six columns, 600 by 200,
    // and the second row starts with element 6.
    EXPECT_EQ(content.Size(), (Vec2{600, 200}));
    EXPECT_EQ(Seen(&Vec2::x), "0:0 0:6 1:1 1:7 2:2 2:8 3:3 3:9 ");
    scroll.SetPosition({1, 0});
    engine.Step();
    // At the right end columns 3 to 5 are in view. The last one has only element 5, since the
    // second row stops at 10.
    EXPECT_EQ(Seen(&Vec2::x), "3:3 3:9 4:10 4:4 5:5 ");
    EXPECT_EQ(engine.TakeLog(), "");
}

}  // namespace
}  // namespace Tolvar::SDK
