/*
 * Times frames with ten groups of two bubbles, which either rest or get new places once every 60
 * frames. The groups are kept as references, so the loop can move them without looking them up.
 */
#include <benchmark/benchmark.h>

#include "engine/frame/FrameLoop.h"
#include "world/bubbles/BubbleIcon.h"
#include "world/bubbles/Bubbles.h"

namespace Tolvar::SDK {
namespace {

/// A frame with twenty bubbles over ten houses, at rest or always on their way to another place.
void TwentyBubbles(benchmark::State& state) {
    SceneObject::Create("bubbles").Add<Bubbles>();
    std::vector<Ref<BubbleGroup>> groups;
    for (int i = 0; i < 10; ++i) {
        BubbleGroup& group = Bubbles::GetBubbleNode(SceneObject::Create("house"))->GroupAdd();
        for (int j = 0; j < 2; ++j) group.AddExisting(SceneObject::Create("bubble").Add<BubbleIcon>());
        groups.emplace_back(&group);
    }
    // Two seconds in one step, before the timing, for what the setup has begun.
    FrameLoop::Step(2);

    int frame = 0;
    for (auto _ : state) {
        constexpr int FramesOfMove = 60;
        if (state.range(0) != 0 && frame++ % FramesOfMove == 0) {
            for (const Ref<BubbleGroup>& group : groups) {
                // Captured after the increment, so `frame` is 1, 61, 121 and so on. Modulo 7 that
                // gives 1, 5, 2: a new height for each move.
                group->SetBubblePositions([frame](int index, int) {
                    return BubblePlace{{static_cast<float>(index), static_cast<float>(frame % 7)}, 20};
                });
            }
        }
        FrameLoop::Step(1.0 / FramesOfMove);
    }
    FrameLoop::Stop();
}
BENCHMARK(TwentyBubbles)->ArgName("moving")->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace Tolvar::SDK
