#include "engine/drawing/SpriteView.h"
#include "engine/TestEngine.h"

#ifdef TOWN_SANITIZED

#include <sanitizer/allocator_interface.h>

namespace Engine {
namespace {

bool isCounting = false;
int allocations = 0;

class Walker final : public Component {
public:
    Routine<> Walk() {
        for (;;) {
            GetObject().SetPosition(GetObject().Position() + Vec3{0.01f, 0, 0});
            co_await Frame();
        }
    }
    void OnStart() override { Start(Walk()); }
};

class Counter final : public Component {
public:
    void OnUpdate() override { ++updates; }
    void Note(int item) { items += item; }
    int updates = 0, items = 0;
};

// A frame in which nothing begins or ends must not ask for memory: it would stutter on a phone.
TEST(FrameLoop, AllocatesNothingWhileThingsRestWalkAndCount) {
    TestEngine engine;
    Event<int> itemChanged;
    for (int i = 0; i < 400; ++i) {
        SceneObject& object = SceneObject::Create("thing");
        object.Add<SpriteView>();
        itemChanged.Add<&Counter::Note>(&object.Add<Counter>());
        if (i < 200) object.Add<Walker>();
    }
    engine.Step(5);
    [[maybe_unused]] static const int installed = __sanitizer_install_malloc_and_free_hooks(
        [](const volatile void*, size_t) { allocations += isCounting ? 1 : 0; }, [](const volatile void*) {});
    isCounting = true;
    SceneObject::Create("one more");
    EXPECT_GT(std::exchange(allocations, 0), 0) << "nothing is counted";
    for (int frame = 0; frame < 5; ++frame) {
        for (int item = 0; item < 60; ++item) itemChanged.Raise(item);
        engine.Step();
    }
    isCounting = false;
    EXPECT_EQ(allocations, 0);
}

}  // namespace
}  // namespace Engine

#endif
