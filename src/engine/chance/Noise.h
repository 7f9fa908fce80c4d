#pragma once

namespace Engine {

/// Returns Perlin noise from 0 to 1, with about one feature per unit and 0.5 at integer coordinates. The result is the
/// same on every machine.
float Noise(float x, float y);

}  // namespace Engine
