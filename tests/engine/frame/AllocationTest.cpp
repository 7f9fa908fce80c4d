/*
 * Counts the memory requests of frames in a running scene and expects none. Both tests first run
 * the scene uncounted, so that what is set up once, such as the start of components and the growth
 * of buffers, is over before the counting begins.
 */
#include "engine/Allocations.h"
#include "engine/drawing/SpriteView.h"
#include "engine/TestEngine.h"

#ifdef TOWN_SANITIZED

namespace Engine {
namespace {

class Walker final : public Component {
public:
    // The endless loop keeps one coroutine alive, so its state is allocated at the call in OnStart
    // and not again in later frames.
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
    // Creating an object must be counted, or the zero expected below would prove nothing.
    EXPECT_GT(CountAllocations([] { SceneObject::Create("one more"); }), 0) << "nothing is counted";
    EXPECT_EQ(CountAllocations([&] {
                  for (int frame = 0; frame < 5; ++frame) {
                      for (int item = 0; item < 60; ++item) itemChanged.Raise(item);
                      engine.Step();
                  }
              }),
              0);
}

// Animations do this to parts of a figure in many frames.
TEST(FrameLoop, AllocatesNothingWhileObjectsAreSwitchedOnAndOff) {
    TestEngine engine;
    SceneObject& figure = SceneObject::Create("figure");
    for (int i = 0; i < 5; ++i) SceneObject::Create("part", &figure).Add<SpriteView>();
    const auto blink = [&] {
        // Ends on true, so the figure is active again and the counted run repeats the changes of
        // the uncounted one.
        for (const bool isActive : {false, true}) {
            figure.SetActive(isActive);
            engine.Step();
        }
    };
    blink();
    EXPECT_EQ(CountAllocations(blink), 0);
}

}  // namespace
}  // namespace Engine

#endif
