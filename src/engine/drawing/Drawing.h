#pragma once

#include <vector>

#include "engine/drawing/ShaderValues.h"
#include "engine/events/Event.h"

namespace Engine {

namespace Gpu {
class Pass;
}
class Camera;

/// Draws the picture of a frame.
class Drawing {
public:
    /// All active cameras in their order. Without a window it only sorts.
    static void DrawAll();
    /// All active cameras, in the order of drawing.
    static void FindCameras(std::vector<Camera*>& cameras);

    /// For every shader, where neither the material nor the drawable has a value of that name. `time` is always there:
    /// seconds of game time.
    static ShaderValues& Globals();

    /// Raised over the finished picture, for marks and texts that help to find faults: the pass counts in pixels.
    static StaticEvent<Gpu::Pass&> OnOverlay;

    static void Reset();
};

}  // namespace Engine
