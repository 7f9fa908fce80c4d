/*
 * Keeps one shader per name and turns its GLSL text into a program when it is first used. Find
 * just makes an entry; Use calls Build, which reads the text, puts the shared declarations in
 * front, compiles both stages and lists the uniforms the program really has. Set then looks up a
 * value for each of these by its id. Set writes to the program that is bound, so Use must have
 * returned true just before.
 */
#include "engine/gpu/Shader.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <iterator>
#include <map>

#include "engine/files/Files.h"
#include "engine/gpu/Texture.h"
#include "engine/log/Log.h"
#include "engine/text/Split.h"

namespace Engine::Gpu {

namespace {

// `#version` has to be on the very first line, so the text begins right after the bracket. Both
// stages get the same precision, because a uniform declared in both must match.
constexpr char Start[] = R"(#version 300 es
precision highp float;
precision highp int;
)";

constexpr char VertexStart[] = R"(
#define VERTEX
uniform mat4 view, placement;
uniform vec4 paintColor;
layout(location = 0) in vec3 vertexPosition;
layout(location = 1) in vec4 vertexColor;
layout(location = 2) in vec2 vertexUv;
layout(location = 3) in vec3 vertexNormal;
layout(location = 4) in vec3 vertexTangent;
layout(location = 5) in float vertexPicture;
flat out float pictureIndex;
out vec4 tint;
out vec2 uv;
out vec3 world;

void Place(vec3 position) {
    tint = vertexColor * paintColor;
    tint.rgb *= tint.a;
    uv = vertexUv;
    pictureIndex = vertexPicture;
    world = (placement * vec4(position, 1)).xyz;
    gl_Position = view * vec4(world, 1);
}
#line 1
)";

// The `in` variables must keep the names and types that the vertex part writes, or linking fails.
constexpr char PixelStart[] = R"(
in vec4 tint;
in vec2 uv;
in vec3 world;
out vec4 pixel;
uniform sampler2D picture0;
uniform float pictureBias;

vec4 Picture() { return texture(picture0, uv, pictureBias); }
#line 1
)";

// Stands in for the vertex `main` of texts that don't mention VERTEX.
constexpr char StandardVertex[] = "void main() { Place(vertexPosition); }";
constexpr char StandardPixel[] = "void main() { pixel = Picture() * tint; }";

// All pixels of a triangle take the same branch, so the samples have valid derivatives.
constexpr char ManyPicturesPixel[] = R"(
uniform sampler2D picture1, picture2, picture3, picture4, picture5, picture6, picture7;
flat in float pictureIndex;

vec4 AnyPicture() {
    if (pictureIndex < 0.5) return Picture();
    if (pictureIndex < 1.5) return texture(picture1, uv, pictureBias);
    if (pictureIndex < 2.5) return texture(picture2, uv, pictureBias);
    if (pictureIndex < 3.5) return texture(picture3, uv, pictureBias);
    if (pictureIndex < 4.5) return texture(picture4, uv, pictureBias);
    if (pictureIndex < 5.5) return texture(picture5, uv, pictureBias);
    if (pictureIndex < 6.5) return texture(picture6, uv, pictureBias);
    return texture(picture7, uv, pictureBias);
}

void main() { pixel = AnyPicture() * tint; }
)";

// Entries of a std::map stay where they are when others are added, so the references that Find
// returns remain valid. The transparent comparison lets Find search with a string_view without
// building a string.
struct Library {
    std::string folders;
    std::map<std::string, Shader, std::less<>> shaders;
};

// Created at the first call, so it is ready even for code that runs while other static objects are
// being initialised.
Library& Shaders() {
    static Library library;
    return library;
}

// The built-in names come first, so a file can't replace them. After that the first folder with a
// text that isn't empty wins, which makes the order of the folders their priority.
std::string ReadText(const std::string& name) {
    if (name == "sprite") return StandardPixel;
    if (name == "sprites") return ManyPicturesPixel;
    for (std::string_view folders = Shaders().folders; !folders.empty();) {
        const auto [folder, others] = SplitAt(folders, ':');
        std::string text = Files::ReadText(fmt::format("{}/shaders/{}.glsl", folder, name));
        if (!text.empty()) return text;
        folders = others;
    }
    Log::Error("There is no shader shaders/{}.glsl", name);
    return {};
}

// Serves shaders and programs alike, since the caller passes the matching pair of functions. The
// first length includes the closing zero, the second doesn't, so the last resize cuts it off.
std::string Problems(unsigned object, decltype(glGetShaderiv) getNumber, decltype(glGetShaderInfoLog) getText) {
    int length = 0;
    getNumber(object, GL_INFO_LOG_LENGTH, &length);
    std::string text(static_cast<size_t>(length), '\0');
    getText(object, length, &length, text.data());
    text.resize(static_cast<size_t>(length));
    return text;
}

}  // namespace

// The names are formatted and looked up once; later calls just read the array. `index` must be
// below MostPictures.
int Shader::PictureName(size_t index) {
    static const std::array names = [] {
        std::array<int, MostPictures> made{};
        for (size_t i = 0; i < made.size(); ++i) made[i] = ShaderValue::Name(fmt::format("picture{}", i));
        return made;
    }();
    return names[index];
}

Shader& Shader::Standard() {
    // Keeping the reference is fine across SetFolders, which assigns to the shader in place and
    // doesn't remove it.
    static Shader& standard = Find("sprite");
    return standard;
}

Shader& Shader::OfManyPictures() {
    static Shader& sprites = Find("sprites");
    return sprites;
}

Shader& Shader::Find(std::string_view name) {
    auto& shaders = Shaders().shaders;
    const auto found = shaders.find(name);
    return found != shaders.end() ? found->second : shaders.emplace(name, Shader(std::string(name), {})).first->second;
}

void Shader::SetFolders(std::string contentFolders) {
    Shaders().folders = std::move(contentFolders);
    // A fresh shader has no program, no text and no fault, so the next Use reads the file again,
    // even for one that had failed.
    for (auto& [name, shader] : Shaders().shaders) shader = Shader(name, {});
}

// `faulty` keeps a broken shader from being built and logged again at each draw. A missing card
// doesn't set it, so the shader can still be built once there is one.
bool Shader::Use() {
    if (!program.Id() && !faulty && Handle::HasCard()) Build();
    if (program.Id()) glUseProgram(program.Id());
    return program.Id() != 0;
}

void Shader::Build() {
    // Assumed until linking has succeeded, so that each early return below leaves the mark set.
    faulty = true;
    if (text.empty()) text = ReadText(name);
    if (text.empty()) return;

    const unsigned id = glCreateProgram();
    // Owns the program from here on, so an early return deletes it.
    Handle built(id, [](unsigned old) { glDeleteProgram(old); });
    // The word counts anywhere in the text, even in a comment.
    const bool ownVertex = text.find("VERTEX") != std::string::npos;
    for (const unsigned stage : {GL_VERTEX_SHADER, GL_FRAGMENT_SHADER}) {
        const bool vertex = stage == GL_VERTEX_SHADER;
        // A text with its own vertex `main` is compiled for both stages. VERTEX is defined in just
        // the first, so its `#ifdef` picks the right half.
        const char* parts[] = {Start, vertex ? VertexStart : PixelStart,
                               vertex && !ownVertex ? StandardVertex : text.c_str()};
        const unsigned shader = glCreateShader(stage);
        glShaderSource(shader, 3, parts, nullptr);
        glCompileShader(shader);
        glAttachShader(id, shader);
        glDeleteShader(shader);  // lives on with the program
        int works = 0;
        glGetShaderiv(shader, GL_COMPILE_STATUS, &works);
        if (!works) {
            Log::Error("Shader {}, {} part: {}", name, vertex ? "vertex" : "pixel",
                       Problems(shader, glGetShaderiv, glGetShaderInfoLog));
            return;
        }
    }
    glLinkProgram(id);
    int works = 0;
    glGetProgramiv(id, GL_LINK_STATUS, &works);
    if (!works) {
        Log::Error("Shader {}: {}", name, Problems(id, glGetProgramiv, glGetProgramInfoLog));
        return;
    }

    faulty = false;
    program = std::move(built);
    uniforms.clear();
    // glUniform1i below acts on the program in use.
    glUseProgram(id);
    int count = 0, slots = 0;
    glGetProgramiv(id, GL_ACTIVE_UNIFORMS, &count);
    for (int i = 0; i < count; ++i) {
        char uniform[128];
        int size = 0;
        unsigned type = 0;
        glGetActiveUniform(id, static_cast<unsigned>(i), sizeof uniform, nullptr, &size, &type, uniform);
        const int location = glGetUniformLocation(id, uniform);
        // Samplers are numbered in the order they are listed: for view, picture0, time and
        // picture1 the slots are -1, 0, -1 and 1. The assignment stays with the program, so Set
        // merely has to bind textures.
        const int slot = type == GL_SAMPLER_2D ? slots++ : -1;
        if (slot >= 0) glUniform1i(location, slot);
        // The numbers start at zero, like the uniforms of a freshly linked program, so the
        // comparison in Set holds from the first draw on.
        uniforms.push_back({ShaderValue::Name(uniform), location, type, slot, {}});
    }
}

void Shader::Set(std::span<const std::span<const ShaderValue>> lists) {
    // Ids count up from 0, so -1 belongs to no uniform.
    static const ShaderValue none(-1, 0.0f);
    for (Uniform& uniform : uniforms) {
        const ShaderValue* value = &none;
        // The first list that has the name wins, so callers put the most specific values first.
        for (const auto& list : lists) {
            const auto found = std::ranges::find(list, uniform.name, &ShaderValue::name);
            if (found == list.end()) continue;
            value = &*found;
            break;
        }
        if (uniform.slot >= 0) {
            // Chosen before Source is called, because Source may bind the texture itself to upload
            // it or to make mipmaps. That way it disturbs no other sampler's unit.
            glActiveTexture(GL_TEXTURE0 + static_cast<unsigned>(uniform.slot));
            glBindTexture(GL_TEXTURE_2D, (value->texture ? *value->texture : Texture::White()).Source());
            continue;
        }
        // Uniforms keep their values while other programs are in use, so equal numbers needn't be
        // sent again.
        if (uniform.numbers == value->numbers) continue;
        uniform.numbers = value->numbers;
        const float* numbers = uniform.numbers.data();
        switch (uniform.type) {
            case GL_FLOAT:
                glUniform1fv(uniform.location, 1, numbers);
                break;
            case GL_FLOAT_VEC2:
                glUniform2fv(uniform.location, 1, numbers);
                break;
            case GL_FLOAT_VEC3:
                glUniform3fv(uniform.location, 1, numbers);
                break;
            case GL_FLOAT_VEC4:
                glUniform4fv(uniform.location, 1, numbers);
                break;
            case GL_FLOAT_MAT4:
                // Not transposed, so the matrix has to be stored column by column.
                glUniformMatrix4fv(uniform.location, 1, false, numbers);
                break;
            case GL_INT:
            case GL_BOOL:
                // The fraction is cut off, so 2.9 arrives as 2, and 0.5 makes a bool false.
                glUniform1i(uniform.location, static_cast<int>(numbers[0]));
                break;
            default:
                break;
        }
    }
}

}  // namespace Engine::Gpu
