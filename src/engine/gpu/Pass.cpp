/*
 * Records draws and submits them to OpenGL in as few calls as it can. Draw finds or adds a batch
 * for the paint and appends the triangles to shared lists, and Flush uploads these and issues one
 * call per batch. Passes nest: a new one flushes the pass around it and becomes the innermost, the
 * only one that may draw, until it is destroyed. All passes share one recording, so it must be
 * flushed whenever the innermost pass changes.
 */
#include "engine/gpu/Pass.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <cassert>
#include <cmath>
#include <vector>

#include "engine/gpu/Mesh.h"
#include "engine/gpu/Shader.h"
#include "engine/gpu/Texture.h"
#include "engine/gpu/Window.h"

namespace Engine::Gpu {

namespace {

/// The part of the target that a draw can touch, in clip space.
struct Extent {
    // Inside out, so that the first Add takes over the other extent as it is, and an empty extent
    // overlaps nothing.
    float left = INFINITY, bottom = INFINITY, right = -INFINITY, top = -INFINITY;

    void Add(const Extent& other) {
        *this = {std::min(left, other.left), std::min(bottom, other.bottom), std::max(right, other.right),
                 std::max(top, other.top)};
    }
    bool Overlaps(const Extent& other) const {
        // Extents that merely touch count as overlapping, such as 0 to 1 and 1 to 2.
        return left <= other.right && other.left <= right && bottom <= other.top && other.bottom <= top;
    }
};

/// The triangles of one call of Draw. The pieces of a batch form a linked list.
struct Piece {
    Extent extent;
    // The range in Recording::indices.
    size_t firstIndex, indexCount;
    // The place of the batch's next piece in Recording::pieces, or -1 at the end. Places stay
    // valid when the vector grows, pointers wouldn't.
    int next = -1;
};

}  // namespace

struct Pass::Batch {
    Paint paint;  // its spans of values are no longer valid; ValuesOf returns the copies
    std::array<const Texture*, Shader::MostPictures> pictures;  // those in use come first
    size_t firstValue, valueCount;
    const Mesh* mesh;  // none: the recorded vertices
    Matrix4 placement;
    int first, count;  // of indices; those of recorded vertices are known only in Flush
    Extent extent = {};
    int firstPiece = -1, lastPiece = -1;
};

namespace {

/// The draw commands of the innermost pass that have not been submitted yet.
struct Recording {
    std::vector<Vertex> vertices;
    // The first list is in the order of the draws, the second is regrouped by SortIndicesByBatch
    // so that each batch is one continuous range.
    std::vector<uint32_t> indices, indicesByBatch;
    std::vector<Piece> pieces;
    std::vector<Pass::Batch> batches;
    std::vector<ShaderValue> values, pictures;
    // Holds the recorded vertices of all batches and is refilled by each Flush that has any.
    Mesh stream;
    int calls = 0;
};

// Kept from pass to pass, so that a frame like the last one allocates nothing.
Recording& Recorded() {
    static Recording recording;
    return recording;
}

Paint WithDefaults(Paint paint) {
    if (!paint.texture) paint.texture = &Texture::White();
    if (!paint.shader) paint.shader = &Shader::Standard();
    return paint;
}

// The span points into the recording and is invalid once another batch adds its values.
std::span<const ShaderValue> ValuesOf(const Pass::Batch& batch) {
    return std::span(Recorded().values).subspan(batch.firstValue, batch.valueCount);
}

// Compares everything but the textures.
bool PaintedAlike(const Pass::Batch& batch, const Paint& paint) {
    const Paint& other = batch.paint;
    if (other.shader != paint.shader || other.blend != paint.blend || other.clip != paint.clip ||
        other.color != paint.color || other.isSlanted != paint.isSlanted ||
        batch.valueCount != paint.ownValues.size() + paint.values.size())
        return false;
    // The values lie in one row, the paint's own first. Only the row counts, not where the own
    // ones end: one own and two others match two own and one other if the three are equal in
    // order.
    const auto values = ValuesOf(batch);
    return std::ranges::equal(values.first(paint.ownValues.size()), paint.ownValues) &&
           std::ranges::equal(values.subspan(paint.ownValues.size()), paint.values);
}

Pass::Batch& Add(const Paint& paint, const Mesh* mesh) {
    Recording& recording = Recorded();
    const size_t firstValue = recording.values.size();
    recording.values.insert(recording.values.end(), paint.ownValues.begin(), paint.ownValues.end());
    recording.values.insert(recording.values.end(), paint.values.begin(), paint.values.end());
    // The paint's texture takes the first place, the others stay null.
    return recording.batches.emplace_back(
        Pass::Batch{paint, {paint.texture}, firstValue, recording.values.size() - firstValue, mesh, {}, 0, 0});
}

// Returns which of the batch's pictures a draw would sample, or nothing if it can't join the batch.
std::optional<size_t> PictureIn(const Pass::Batch& batch, const Paint& paint) {
    if (batch.mesh || !PaintedAlike(batch, paint)) return {};
    // Only the standard shader without extra values can be exchanged for the one that samples many
    // pictures, as Issue does.
    const bool takesSeveral =
        Window::Current()->JoinsTextures() && paint.shader == &Shader::Standard() && batch.valueCount == 0;
    const auto pictures = std::span(batch.pictures).first(takesSeveral ? Shader::MostPictures : 1);
    // Places fill from the front, so a null means that the texture isn't in the batch yet and can
    // go there. With textures A and B in use, B yields 1 and a new C yields 2, if there is room.
    const auto found =
        std::ranges::find_if(pictures, [&](const Texture* other) { return other == paint.texture || !other; });
    if (found == pictures.end()) return {};
    return static_cast<size_t>(found - pictures.begin());
}

bool Covers(const Pass::Batch& batch, const Extent& extent) {
    // The extent of a mesh isn't recorded, so no draw may move ahead of one.
    if (batch.mesh) return true;
    if (!batch.extent.Overlaps(extent)) return false;
    const std::vector<Piece>& pieces = Recorded().pieces;
    // The batch's extent can include gaps. Two pieces in opposite corners span the whole screen,
    // yet a draw in the middle may touch neither.
    for (int i = batch.firstPiece; i >= 0; i = pieces[i].next) {
        if (pieces[i].extent.Overlaps(extent)) return true;
    }
    return false;
}

/// Where a draw is recorded: its batch, and which of the batch's pictures it samples.
struct Slot {
    Pass::Batch& batch;
    size_t picture;
};

// Finds the batch that a draw joins. A draw may move ahead of batches that it doesn't overlap, because that doesn't
// change the picture. This assumes that no shader moves a vertex on the screen. Of the batches that it can join, the
// earliest is taken: the later batches then stay small, so that fewer draws overlap them.
Slot SlotFor(const Paint& paint, const Extent& extent) {
    constexpr size_t MostPassed = 32;
    std::vector<Pass::Batch>& batches = Recorded().batches;
    const size_t end = batches.size();
    // Limits the search to the newest batches: with 40 recorded, it starts at number 8.
    size_t earliest = end - std::min(end, MostPassed);
    while (earliest < end && !PictureIn(batches[earliest], paint)) ++earliest;
    // With nothing to join, the overlap tests are spared.
    if (earliest == end) return {Add(paint, nullptr), 0};

    size_t match = end;
    // Goes from the newest batch back. The match is noted before the overlap test, because a draw
    // may join a batch that it overlaps: its piece is appended and so still drawn on top. It can't
    // go past that batch, though. If X and then Y are recorded, another draw like X joins the
    // first batch unless it overlaps Y; then it gets a new batch.
    for (size_t i = end; i-- > earliest;) {
        if (PictureIn(batches[i], paint)) match = i;
        if (i > earliest && Covers(batches[i], extent)) break;
    }
    if (match == end) return {Add(paint, nullptr), 0};
    const size_t picture = *PictureIn(batches[match], paint);
    // Claims the place if it was empty; otherwise the same texture is stored again.
    batches[match].pictures[picture] = paint.texture;
    return {batches[match], picture};
}

// Follows each batch's list of pieces. If three draws of 6 indices went to batches 0, 1 and 0,
// batch 0 gets indices 0 to 11 and batch 1 starts at 12 with a count of 6.
void SortIndicesByBatch(Recording& recording) {
    std::vector<uint32_t>& sorted = recording.indicesByBatch;
    sorted.clear();
    for (Pass::Batch& batch : recording.batches) {
        // The range of a mesh refers to the mesh's own index buffer and was set by Draw.
        if (batch.mesh) continue;
        batch.first = static_cast<int>(sorted.size());
        for (int i = batch.firstPiece; i >= 0; i = recording.pieces[i].next) {
            const auto own =
                std::span(recording.indices).subspan(recording.pieces[i].firstIndex, recording.pieces[i].indexCount);
            sorted.insert(sorted.end(), own.begin(), own.end());
        }
        batch.count = static_cast<int>(sorted.size()) - batch.first;
    }
}

unsigned Factor(BlendFactor factor) {
    switch (factor) {
        case BlendFactor::Zero:
            return GL_ZERO;
        case BlendFactor::One:
            return GL_ONE;
        case BlendFactor::DestinationColor:
            return GL_DST_COLOR;
        case BlendFactor::OneMinusSourceAlpha:
            return GL_ONE_MINUS_SRC_ALPHA;
    }
    return GL_ONE;
}

/// Whole pixels, so that neighbouring areas neither overlap nor leave a gap.
struct PixelArea {
    int left, bottom, right, top;

    // Rounds the edges instead of the size. Areas from 0 to 10.4 and from 10.4 to 20 both get the
    // edge 10.
    explicit PixelArea(const Rectangle& area)
        : left(static_cast<int>(std::lround(area.Left()))),
          bottom(static_cast<int>(std::lround(area.Bottom()))),
          right(static_cast<int>(std::lround(area.Right()))),
          top(static_cast<int>(std::lround(area.Top()))) {}

    // Areas that don't intersect give a negative difference in Within, and OpenGL rejects negative
    // sizes.
    int Width() const { return std::max(right - left, 0); }
    int Height() const { return std::max(top - bottom, 0); }
    PixelArea Within(const PixelArea& other) const {
        PixelArea result = *this;
        result.left = std::max(left, other.left);
        result.bottom = std::max(bottom, other.bottom);
        result.right = std::min(right, other.right);
        result.top = std::min(top, other.top);
        return result;
    }
};

}  // namespace

Pass::Pass(const PassOptions& newOptions) : options(newOptions), outer(innermost) {
    // The outer pass's draws must reach the GPU before this pass's, and with the outer pass's own
    // target and view.
    if (outer) outer->Flush();
    innermost = this;
    if (!Handle::HasCard()) return;

    // The area has to be settled before the view, which by default maps one unit to one unit of
    // the area.
    if (!options.area) {
        const Window& window = *Window::Current();
        const Rectangle whole{{}, {static_cast<float>(window.Width()), static_cast<float>(window.Height())}};
        options.area = options.target ? options.target->Area() : whole;
    }
    const Rectangle& area = *options.area;
    if (!options.view)
        options.view = Matrix4::Orthographic(area.Left(), area.Right(), area.Bottom(), area.Top(), -1, 1);
    // Aim also sets the scissor, which confines the clearing to the area.
    if (options.clear && Aim()) {
        const Color color = *options.clear;
        // The window and premultiplied targets store colours multiplied by their opacity: (1, 0.5,
        // 0) at opacity 0.5 is cleared to (0.5, 0.25, 0). Other targets get the colour unchanged.
        const float opacity = !options.target || options.target->Premultiplied() ? color.a : 1;
        glClearColor(color.r * opacity, color.g * opacity, color.b * opacity, color.a);
        glClear(GL_COLOR_BUFFER_BIT);
    }
}

Pass::~Pass() {
    Flush();
    innermost = outer;
}

void Pass::Draw(const Paint& given, std::span<const Vertex> vertices, std::span<const uint32_t> indices) {
    assert(innermost == this);
    if (!Handle::HasCard()) return;
    const Paint paint = WithDefaults(given);
    if (!paint.texture->IsOnCard()) return;
    Recording& recording = Recorded();
    Extent extent;
    for (const Vertex& vertex : vertices) {
        // Projected, so that extents can be compared whatever the depth of the vertices.
        const Vec3 point = options.view->Project(vertex.position);
        extent.Add({point.x, point.y, point.x, point.y});
    }
    // The reference to the batch holds for the rest of this function, because no batch is added
    // after this.
    const auto [batch, picture] = SlotFor(paint, extent);
    const auto piece = static_cast<int>(recording.pieces.size());
    // Must come before the indices are appended, since the current size is where the piece starts.
    recording.pieces.push_back({extent, recording.indices.size(), indices.size()});
    (batch.lastPiece < 0 ? batch.firstPiece : recording.pieces[batch.lastPiece].next) = piece;
    batch.lastPiece = piece;
    batch.extent.Add(extent);

    // The caller's indices count from 0, but all draws share one vertex list. Behind 100 recorded
    // vertices, index 2 becomes 102.
    const auto base = static_cast<uint32_t>(recording.vertices.size());
    for (Vertex vertex : vertices) {
        vertex.picture = static_cast<float>(picture);
        recording.vertices.push_back(vertex);
    }
    for (const uint32_t index : indices) recording.indices.push_back(base + index);
}

void Pass::Draw(const Paint& paint, const Rectangle& place, const Rectangle& uv, Color8 color) {
    const Vertex vertices[] = {{{place.Left(), place.Bottom(), 0}, color, {uv.Left(), uv.Bottom()}},
                               {{place.Right(), place.Bottom(), 0}, color, {uv.Right(), uv.Bottom()}},
                               {{place.Right(), place.Top(), 0}, color, {uv.Right(), uv.Top()}},
                               {{place.Left(), place.Top(), 0}, color, {uv.Left(), uv.Top()}}};
    constexpr uint32_t Indices[] = {0, 1, 2, 0, 2, 3};
    Draw(paint, vertices, Indices);
}

void Pass::Draw(const Paint& given, const Mesh& mesh, const Matrix4& placement, int first, int count) {
    assert(innermost == this);
    if (!Handle::HasCard()) return;
    const Paint paint = WithDefaults(given);
    if (!paint.texture->IsOnCard()) return;
    // A mesh always gets a batch of its own. Only its address is kept, so it must live until the
    // flush, and a refill before then changes what is drawn.
    Batch& batch = Add(paint, &mesh);
    batch.placement = placement;
    batch.first = first;
    // A negative count stands for the rest of the mesh: of 36 indices, a start at 6 leaves 30.
    batch.count = count < 0 ? mesh.IndexCount() - first : count;
}

int Pass::CallsSoFar() { return Recorded().calls; }

// Directs OpenGL at the pass's target and area. Returns false, with the OpenGL state untouched, if
// the target has no framebuffer or the window isn't rasterising.
bool Pass::Aim() const {
    const unsigned target = options.target ? options.target->Target() : 0;
    if (options.target ? !target : !Window::Current()->IsRasterising()) return false;
    const PixelArea area(*options.area);
    glBindFramebuffer(GL_FRAMEBUFFER, target);
    glViewport(area.left, area.bottom, area.Width(), area.Height());
    glEnable(GL_SCISSOR_TEST);
    glScissor(area.left, area.bottom, area.Width(), area.Height());
    return true;
}

void Pass::Issue(const Batch& batch) const {
    static const int view = ShaderValue::Name("view"), placement = ShaderValue::Name("placement"),
                     color = ShaderValue::Name("paintColor"), bias = ShaderValue::Name("pictureBias");
    const Paint& paint = batch.paint;
    const Mesh& mesh = batch.mesh ? *batch.mesh : Recorded().stream;
    // A second picture is there only if draws with different textures were joined.
    Shader& shader = batch.pictures[1] ? Shader::OfManyPictures() : *paint.shader;
    if (!shader.Use() || !mesh.Use()) return;

    // Bias the mipmap level by half a step, because the default blurs small images.
    const ShaderValue basics[] = {{view, *options.view},
                                  {placement, batch.placement},
                                  {color, paint.color},
                                  {bias, paint.isSlanted ? 0.0f : -0.5f}};
    std::vector<ShaderValue>& pictures = Recorded().pictures;
    pictures.clear();
    for (size_t i = 0; i < batch.pictures.size(); ++i) pictures.emplace_back(Shader::PictureName(i), batch.pictures[i]);
    const std::span<const ShaderValue> lists[] = {ValuesOf(batch), options.values, basics, pictures};
    shader.Set(lists);
    PixelArea area(*options.area);
    if (paint.clip) area = area.Within(PixelArea(*paint.clip));
    // Set for each batch, because the one before may have narrowed it to its clip.
    glScissor(area.left, area.bottom, area.Width(), area.Height());
    glEnable(GL_BLEND);
    glBlendFunc(Factor(paint.blend.source), Factor(paint.blend.destination));
    // OpenGL expects the start as an offset in bytes: index 6 is at byte 24.
    glDrawElements(GL_TRIANGLES, batch.count, GL_UNSIGNED_INT,
                   reinterpret_cast<const void*>(static_cast<size_t>(batch.first) * sizeof(uint32_t)));
    ++Recorded().calls;
}

void Pass::Flush() {
    Recording& recording = Recorded();
    // If there is nowhere to draw, the recording is still emptied below, so that it can't end up
    // in another pass.
    if (!recording.batches.empty() && Aim()) {
        SortIndicesByBatch(recording);
        // Skipped if the pass drew only meshes, which bring their own buffers.
        if (!recording.indices.empty()) recording.stream.Fill(recording.vertices, recording.indicesByBatch);
        for (const Batch& batch : recording.batches) Issue(batch);
    }
    recording.vertices.clear();
    recording.indices.clear();
    recording.pieces.clear();
    recording.batches.clear();
    recording.values.clear();
}

}  // namespace Engine::Gpu
