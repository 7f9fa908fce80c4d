#pragma once

#include <filesystem>
#include <span>
#include <string>
#include <vector>

#include "engine/gpu/Handle.h"
#include "engine/gpu/ShaderValue.h"

namespace Engine::Gpu {

/// A program that runs on the graphics card for each vertex and each pixel, named after its file.
///
/// A file holds at least a `main` that sets `pixel`, mostly from `Picture()`, the texture there, and `tint`, the colour
/// of the triangle. All three are premultiplied. `uv` is the place in the texture, `world` the one before the camera.
/// A file that mentions VERTEX also brings the `main` of the vertices, which hands a position on to `Place`:
///
///     uniform float time;
///     #ifdef VERTEX
///     void main() { Place(vertexPosition + vec3(0.1 * sin(time) * vertexUv.y, 0, 0)); }
///     #else
///     void main() { pixel = Picture() * tint; }
///     #endif
class Shader {
public:
    Shader(std::string newName, std::string newText) : name(std::move(newName)), text(std::move(newText)) {}

    /// The shader of that name, the same one for good. Its file is read when it first draws; a missing one is logged
    /// once and draws nothing. "sprite", the standard one for pictures, texts and meshes, is built in.
    static Shader& Find(std::string_view name);
    /// Where the files are. Shaders found before are read anew.
    static void SetFolder(std::filesystem::path folder);

    const std::string& Name() const { return name; }

    /// Makes it the one that draws; false when it can't. Faults are logged once, with their lines.
    bool Use();
    /// Gives each value that the shader declares the first one found in the lists, or else 0 or the white texture.
    void Set(std::span<const std::span<const ShaderValue>> lists);

private:
    struct Uniform {
        int name, location;
        unsigned type;
        int slot;  // of a texture
        std::array<float, 16> numbers;
    };

    void Build();

    std::string name, text;
    bool faulty = false;
    Handle program;
    std::vector<Uniform> uniforms;
};

}  // namespace Engine::Gpu
