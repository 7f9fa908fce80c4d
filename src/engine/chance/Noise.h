#pragma once

namespace Engine {

/// Smooth hills between 0 and 1, about one for each unit of x and y; 0.5 at whole numbers. The same on every machine.
float Noise(float x, float y);

}  // namespace Engine
