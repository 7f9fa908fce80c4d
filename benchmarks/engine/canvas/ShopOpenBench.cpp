/*
 * Measures frames of a crowded canvas in three states: with the changes of an open shop, with all
 * graphics marked for rebuilding as well, and with nothing changing. OpenShop builds the whole
 * canvas once, and its Step changes the list position, the counters and the typed text before it
 * runs one frame. The still case steps the frame loop directly, so it shows what the same canvas
 * costs by itself.
 */
#include <benchmark/benchmark.h>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Column.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "engine/drawing/Camera.h"
#include "engine/frame/FrameLoop.h"
#include "engine/scene/Scene.h"

namespace Engine {
namespace {

/// A shop with 200 rows behind a mask, 20 counters above it, and 85 closed windows.
class OpenShop {
public:
    OpenShop() {
        SceneObject& root = SceneObject::Create("canvas");
        root.Add<Canvas>().SetCamera(&SceneObject::Create("eye").Add<Camera>());
        for (int i = 0; i < 85; ++i) {
            // The closed windows hold 85 * 50 = 4,250 labels, which should add little to a frame
            // while they are inactive.
            SceneObject& window = AddPart<Image>(root, {800, 600}).GetObject();
            for (int k = 0; k < 50; ++k) AddPart<Label>(window, {100, 30}).SetText("closed");
            window.SetActive(false);
        }
        Rect& view = AddPart<Rect>(root, {800, 600});
        view.SetClips(true);
        // Each row takes 100 units and the spacing of 10, hence 110 for each of the 200 rows.
        list = &AddPart<Rect>(view.GetObject(), {800, 200 * 110});
        list->GetObject().Add<Column>().SetSpacing(10);
        for (int i = 0; i < 200; ++i) {
            SceneObject& row = AddPart<Image>(list->GetObject(), {800, 100}).GetObject();
            AddPart<Image>(row, {80, 80});
            AddPart<Label>(row, {300, 40}).SetText("Apple pie");
            AddPart<Label>(row, {100, 40}).SetText("1 200");
        }
        for (int i = 0; i < 20; ++i) counters.push_back(&AddPart<Label>(root, {100, 40}));
        typed = &AddPart<Label>(root, {400, 200});
        // These frames run before any timing, so that the first work on the new objects stays out
        // of the figures.
        FrameLoop::Step(FrameTime);
        FrameLoop::Step(FrameTime);
    }
    ~OpenShop() { FrameLoop::Stop(); }

    void Step(int frame) {
        static constexpr std::string_view Speech =
            "Welcome to the shop! <b>Everything</b> is fresh today, and the bread is still warm.";
        // The list moves by 2 units a frame, from -9998 in frame 1 to 9998 in frame 9999, and then
        // jumps back to -10000.
        list->SetAnchoredPosition({0, static_cast<float>(frame % 10000) * 2 - 10000});
        for (size_t i = 0; i < counters.size(); ++i)
            counters[i]->SetText(std::to_string(frame * 7 + static_cast<int>(i)));
        // The text grows by one character a frame and starts again from empty. At 22 characters it
        // ends inside the opening tag, so unfinished markup is laid out too.
        typed->SetText(std::string(Speech.substr(0, static_cast<size_t>(frame) % Speech.size())));
        FrameLoop::Step(FrameTime);
    }

    static constexpr double FrameTime = 1.0 / 60;

private:
    template<class T>
    static T& AddPart(SceneObject& parent, Vec2 size) {
        // The Rect is added first to give the part its size. When T is Rect itself, FindOrAdd
        // returns that one.
        SceneObject& object = SceneObject::Create("part", &parent);
        object.Add<Rect>().SetSize(size);
        return object.FindOrAdd<T>();
    }

    Rect* list;
    std::vector<Label*> counters;
    Label* typed;
};

void ShopOpen(benchmark::State& state) {
    OpenShop shop;
    // Read after the setup, so that only meshes built by the measured steps count.
    const int before = Graphic::BuildsSoFar();
    int frame = 0;
    for (auto _ : state) shop.Step(++frame);
    state.counters["meshes/frame"] = static_cast<double>(Graphic::BuildsSoFar() - before) / frame;
}
BENCHMARK(ShopOpen)->Unit(benchmark::kMicrosecond);

/// For comparison: rebuilds every visible mesh in each frame.
void ShopOpenBuildingAllThatShows(benchmark::State& state) {
    OpenShop shop;
    const std::vector<Ref<Graphic>> all = Scenes::FindAll<Graphic>();
    int frame = 0;
    for (auto _ : state) {
        for (const Ref<Graphic>& graphic : all) graphic->MarkMesh();
        shop.Step(++frame);
    }
}
BENCHMARK(ShopOpenBuildingAllThatShows)->Unit(benchmark::kMicrosecond);

void ShopOpenAndStill(benchmark::State& state) {
    OpenShop shop;
    for (auto _ : state) FrameLoop::Step(OpenShop::FrameTime);
}
BENCHMARK(ShopOpenAndStill)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace Engine
