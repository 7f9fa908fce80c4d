/*
 * Compares copying a finished object tree with building the same tree call by call. Furnish makes
 * the tree for both, and Measure runs either way of making it, collecting the results and
 * destroying them in batches outside the measured time.
 */
#include <benchmark/benchmark.h>

#include "engine/frame/FrameLoop.h"
#include "engine/scene/Scene.h"

namespace Engine {

/// A component as most are: a few numbers, a text, a list, references.
class Furnished final : public Component {
public:
    static void Describe(TypeBuilder<Furnished>& type) {
        type.Base<Component>()
            .Field("count", &Furnished::count)
            .Field("speed", &Furnished::speed)
            .Field("label", &Furnished::label)
            .Field("color", &Furnished::color)
            .Field("place", &Furnished::place)
            .Field("prices", &Furnished::prices)
            .Field("object", &Furnished::object)
            .Field("other", &Furnished::other);
    }

    int count = 1;
    float speed = 2;
    std::string label = "a label that takes memory";
    Color color;
    Vec3 place;
    std::vector<int> prices{1, 2, 3};
    Ref<SceneObject> object;
    Ref<Furnished> other;
};

/// A view of an entity: 10 objects with 25 components, which refer to each other.
static SceneObject& Furnish(SceneObject& root) {
    SceneObject* object = &root;
    Furnished* last = nullptr;
    for (int i = 0; i < 10; ++i) {
        // Every third part hangs from the root and the others from the part before: 1 is under the
        // root, 2 under 1, 3 under the root again. The tree is thus three levels deep below the
        // root at most.
        if (i > 0) object = &SceneObject::Create("part", i % 3 != 0 ? object : &root);
        // Objects with an even number get two components and the others three: 5 * 2 + 5 * 3 = 25.
        for (int j = 0; j < 2 + i % 2; ++j) {
            auto& component = object->Add<Furnished>();
            component.object = &root;
            // Each component refers to the one made before it, across objects too. The first gets
            // null.
            component.other = std::exchange(last, &component);
        }
    }
    return root;
}

template<class Make>
static void Measure(benchmark::State& state, Make&& make) {
    Scenes::Create("scene");
    std::vector<SceneObject*> made;
    const auto tidy = [&] {
        for (SceneObject* object : made) object->DestroyNow();
        made.clear();
        Tracked::FreeTheDead();
    };
    for (auto _ : state) {
        made.push_back(&make());
        // Pausing the clock has a cost of its own, so it happens once per 100 trees.
        if (made.size() < 100) continue;
        state.PauseTiming();
        tidy();
        state.ResumeTiming();
    }
    // Destroys the last batch, which may be smaller than 100.
    tidy();
}

static void CopyTree(benchmark::State& state) {
    const Owned<SceneObject> original = SceneObject::CreateTemplate("view");
    Furnish(*original);
    Measure(state, [&]() -> SceneObject& { return original->Copy(); });
}
static void MakeTreeByHand(benchmark::State& state) {
    Measure(state, []() -> SceneObject& { return Furnish(SceneObject::Create("view")); });
}

BENCHMARK(CopyTree)->Unit(benchmark::kMicrosecond);
BENCHMARK(MakeTreeByHand)->Unit(benchmark::kMicrosecond);

}  // namespace Engine
