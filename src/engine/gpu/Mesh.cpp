/*
 * Uploads triangles into GPU buffers and binds them for drawing. Both Fill functions upload at
 * once, while FillWhenDrawn keeps copies that Use uploads on the first draw. All of them end in
 * Upload, which creates the GPU objects when needed and describes the vertex format to OpenGL.
 */
#include "engine/gpu/Mesh.h"

#include <epoxy/gl.h>

#include <cstddef>
#include <utility>

namespace Engine::Gpu {

namespace {

Handle MakeBuffer() {
    unsigned id = 0;
    glGenBuffers(1, &id);
    return {id, [](unsigned old) { glDeleteBuffers(1, &old); }};
}

Handle MakeLayout() {
    unsigned id = 0;
    glGenVertexArrays(1, &id);
    return {id, [](unsigned old) { glDeleteVertexArrays(1, &old); }};
}

}  // namespace

void Mesh::Fill(std::span<const Vertex> vertices, std::span<const uint32_t> indices) {
    // Upload takes the offsets of colour and uv from MeshVertex for both vertex types.
    static_assert(offsetof(Vertex, color) == offsetof(MeshVertex, color) &&
                  offsetof(Vertex, uv) == offsetof(MeshVertex, uv));
    indexCount = static_cast<int>(indices.size());
    Upload(vertices.data(), vertices.size(), sizeof(Vertex), indices);
}

void Mesh::Fill(std::span<const MeshVertex> vertices, std::span<const uint32_t> indices) {
    indexCount = static_cast<int>(indices.size());
    Upload(vertices.data(), vertices.size(), sizeof(MeshVertex), indices);
}

void Mesh::FillWhenDrawn(std::span<const Vertex> vertices, std::span<const uint32_t> indices) {
    indexCount = static_cast<int>(indices.size());
    // Without a window, only the index count is kept.
    if (!Handle::HasCard()) return;
    waitingVertices.assign(vertices.begin(), vertices.end());
    waitingIndices.assign(indices.begin(), indices.end());
}

bool Mesh::Use() const {
    if (!waitingIndices.empty()) {
        // Moves the copies out, so that their memory is freed after the upload and the next draw
        // uploads nothing.
        const auto vertices = std::exchange(waitingVertices, {});
        Upload(vertices.data(), vertices.size(), sizeof(Vertex), std::exchange(waitingIndices, {}));
    }
    glBindVertexArray(layout.Id());
    return layout.Id() != 0;
}

void Mesh::Upload(const void* vertices, size_t count, size_t stride, std::span<const uint32_t> indices) const {
    if (!Handle::HasCard()) return;
    waitingIndices.clear();  // older contents must not replace these
    // The id is also 0 if the window that the objects were made for has closed. They are then
    // created anew.
    if (!layout.Id()) {
        layout = MakeLayout();
        vertexBuffer = MakeBuffer();
        indexBuffer = MakeBuffer();
    }
    // Must be bound before the index buffer, because a vertex array object remembers the index
    // buffer that is bound while it is current.
    glBindVertexArray(layout.Id());
    glBindBuffer(GL_ARRAY_BUFFER, vertexBuffer.Id());
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indexBuffer.Id());
    // Replace the whole buffer, because the GPU may still be drawing the old contents.
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(count * stride), vertices, GL_DYNAMIC_DRAW);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(indices.size_bytes()), indices.data(),
                 GL_DYNAMIC_DRAW);

    // The numbers are those of the `layout` lines in Shader.cpp.
    const auto attribute = [&](unsigned number, int size, unsigned type, size_t offset) {
        glEnableVertexAttribArray(number);
        // Bytes are normalised, so a colour channel of 255 reaches the shader as 1.
        glVertexAttribPointer(number, size, type, type == GL_UNSIGNED_BYTE, static_cast<GLsizei>(stride),
                              reinterpret_cast<const void*>(offset));
    };
    attribute(0, 3, GL_FLOAT, offsetof(MeshVertex, position));
    attribute(1, 4, GL_UNSIGNED_BYTE, offsetof(MeshVertex, color));
    attribute(2, 2, GL_FLOAT, offsetof(MeshVertex, uv));
    // The stride tells the two vertex types apart. Attributes that a type lacks are switched off,
    // because an earlier fill with the other type may have left them on.
    if (stride == sizeof(MeshVertex)) {
        attribute(3, 3, GL_FLOAT, offsetof(MeshVertex, normal));
        attribute(4, 3, GL_FLOAT, offsetof(MeshVertex, tangent));
        glDisableVertexAttribArray(5);
    } else {
        glDisableVertexAttribArray(3);
        glDisableVertexAttribArray(4);
        attribute(5, 1, GL_FLOAT, offsetof(Vertex, picture));
    }
}

}  // namespace Engine::Gpu
