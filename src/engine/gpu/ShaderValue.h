#pragma once

#include <array>
#include <string_view>

#include "engine/math/Math.h"

namespace Engine::Gpu {

class Texture;

/// One named value for a shader: a number, a vector, a colour, a matrix or a texture. The shader takes as many numbers
/// as the type it declares needs.
struct ShaderValue {
    int name;
    std::array<float, 16> numbers{};
    const Texture* texture = nullptr;

    /// Returns the id of a uniform name, which is the same for all shaders. Look it up once and keep it.
    static int Name(std::string_view text);

    ShaderValue(int name, float value) : name(name), numbers{value} {}
    ShaderValue(int name, Vec3 value) : name(name), numbers{value.x, value.y, value.z} {}
    ShaderValue(int name, Color value) : name(name), numbers{value.r, value.g, value.b, value.a} {}
    ShaderValue(int name, const Matrix4& value) : name(name), numbers(std::to_array(value.m)) {}
    ShaderValue(int name, const Texture* value) : name(name), texture(value) {}

    bool operator==(const ShaderValue&) const = default;
};

}  // namespace Engine::Gpu
