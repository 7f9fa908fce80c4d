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
    /// Renders all active cameras in order. Without a window it only sorts.
    static void DrawAll();
    /// All active cameras, in the order of drawing.
    static void FindCameras(std::vector<Camera*>& cameras);

    /// Returns the global shader values, which materials and drawables can override. `time` always holds the game time
    /// in seconds.
    static ShaderValues& Globals();

    /// Raised after the frame is rendered, for debug overlays. The pass uses pixel coordinates.
    static StaticEvent<Gpu::Pass&> OnOverlay;

    static void Reset();
};

}  // namespace Engine
