#pragma once

#include <span>
#include <string>
#include <vector>

#include "engine/gpu/Handle.h"
#include "engine/gpu/ShaderValue.h"

namespace Engine::Gpu {

/// A program that runs on the graphics card for each vertex and each pixel, named after its file.
///
/// A file has at least a `main` that sets `pixel`, usually from the texture sample `Picture()` and the vertex colour
/// `tint`. All three are premultiplied. `uv` is the texture coordinate and `world` the position before the camera
/// transform. A file that mentions VERTEX also has a vertex `main`, which passes a position to `Place`:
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

    /// Returns the shader of that name; the reference stays valid. The file is read on first draw, and a missing one is
    /// logged once and draws nothing. The standard shader, "sprite", is built in.
    static Shader& Find(std::string_view name);
    static Shader& Standard();
    /// Returns the standard shader's variant in which each vertex names one of the draw call's textures.
    static Shader& OfManyPictures();
    static constexpr size_t MostPictures = 8;
    /// Returns the id of the uniform for the texture with that index.
    static int PictureName(size_t index);
    /// Sets the content folders, separated by colons, in whose `shaders/` the sources are looked for. Shaders that were
    /// already compiled are compiled again on their next use.
    static void SetFolders(std::string contentFolders);

    const std::string& Name() const { return name; }

    /// Binds the shader, or returns false if it is unusable. Errors are logged once, with line numbers.
    bool Use();
    /// Sets each uniform to the first matching value in `lists`, or else to 0 or the white texture.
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
