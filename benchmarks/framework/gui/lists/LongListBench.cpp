/*
 * Times a frame step while a pooled list scrolls, and reports how many rows were shown per frame.
 * The setup builds a canvas, a scroll view and one sample row, passes the view and the row to the
 * panel through its fields, and fills the panel with numbers. The loop then moves the content and
 * steps one frame, while a listener on the panel counts the rows.
 */
#include <benchmark/benchmark.h>

#include <numeric>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/widgets/ScrollView.h"
#include "engine/drawing/Camera.h"
#include "engine/frame/FrameLoop.h"
#include "engine/types/Fields.h"
#include "gui/lists/PooledScrollPanel.h"

namespace Tolvar::SDK {
namespace {

class Row final : public PooledScrollPanelItem {
public:
    static void Describe(TypeBuilder<Row>& type) { type.Base<PooledScrollPanelItem>(); }
    // One label gets the item's number; the row's other text stays as it was built.
    void OnShow() override { GetObject().FindBelow<Label>()->SetText(Data().To<std::string>()); }
};

template<class T>
T& Add(const char* name, SceneObject& parent, Vec2 size) {
    SceneObject& object = SceneObject::Create(name, &parent);
    object.Add<Rect>().SetSize(size);
    return object.FindOrAdd<T>();
}

/// A whole frame without drawing, in which a list moves on by more than a row. A row has six pictures and two texts.
void ScrollLongList(benchmark::State& state) {
    SceneObject& root = SceneObject::Create("canvas");
    root.Add<Canvas>().SetCamera(&SceneObject::Create("eye").Add<Camera>());
    auto& scroll = Add<ScrollView>("view", root, {600, 450});
    Rect& content = Add<Rect>("content", scroll.GetObject(), {600, 0});
    content.SetPivot({0.5f, 1});
    scroll.SetContent(&content);
    Row& row = Add<Row>("row", root, {600, 88});
    for (int i = 0; i < 6; ++i) Add<Image>("picture", row.GetObject(), {64, 64});
    for (int i = 0; i < 2; ++i) Add<Label>("text", row.GetObject(), {200, 30}).SetText("Bread");
    FieldContext context;
    SceneObject& list = SceneObject::Create("list", &root);
    // Stays inactive until its fields are read, so that the panel has its scroller and its row
    // when it is activated.
    list.SetActive(false);
    auto& panel = list.Add<PooledScrollPanel>();
    ReadFields(panel, {{"Scroller", Ref(&scroll)}, {"ElementPrefab", Ref(&row.GetObject())}}, context);
    list.SetActive(true);
    FrameLoop::Step(0.016);

    std::vector<int> data(static_cast<size_t>(state.range(0)));
    std::iota(data.begin(), data.end(), 0);
    panel.Set(data);
    int rows = 0, frames = 0;
    panel.OnItemShow.Add(&list, [&] { ++rows; });
    float way = 0;
    for (auto _ : state) {
        way += 100;
        // 1,000 rows of 88 make a content of 88,000, so turning back at 80,000 keeps a view of 450
        // filled even in the shorter list.
        if (way > 80'000) way = 0;
        content.SetAnchoredPosition({0, 225 + way});
        FrameLoop::Step(0.016);
        ++frames;
    }
    state.counters["rows/frame"] = static_cast<double>(rows) / frames;
    FrameLoop::Stop();
}
BENCHMARK(ScrollLongList)->Arg(1'000)->Arg(100'000)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace Tolvar::SDK
