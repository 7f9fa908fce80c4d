#pragma once

#include <algorithm>
#include <span>
#include <vector>

#include "core/Core.h"
#include "engine/tiles/Cells.h"

namespace Tolvar::SDK {

/// Stores one value for each cell of an unbounded grid, in chunks of 16 x 16 cells that are created on demand.
template<class T>
class GridDataContainer {
public:
    static constexpr int ChunkSize = 16;

    struct Chunk {
        static constexpr int Count = ChunkSize * ChunkSize;

        static void Describe(TypeBuilder<Chunk>& type) {
            type.Field("position", &Chunk::position).Field("values", &Chunk::values);
        }
        /// A chunk with any other number of values than `Count` is an empty slot of the table.
        static bool IsInitialized(const Chunk* chunk) { return chunk != nullptr && chunk->values.size() == Count; }

        /// The cell must lie in this chunk.
        static int GetIndex(Cell gridPosition) {
            return (gridPosition.x & (ChunkSize - 1)) + ChunkSize * (gridPosition.y & (ChunkSize - 1));
        }
        T& GetValue(int index) { return values[static_cast<size_t>(index)]; }
        T& GetValue(Cell gridPosition) { return GetValue(GetIndex(gridPosition)); }
        void SetValue(int index, T value) { GetValue(index) = std::move(value); }
        void SetValue(Cell gridPosition, T value) { GetValue(gridPosition) = std::move(value); }

        Cell position;
        std::vector<T> values;
    };

    static void Describe(TypeBuilder<GridDataContainer>& type) {
        type.Field("chunks", &GridDataContainer::chunks).Field("chunkBounds", &GridDataContainer::chunkBounds);
    }

    virtual ~GridDataContainer() = default;

    /// Returns whether the cell's chunk exists, even if the cell itself was never written.
    bool HasValue(Cell gridPosition) const { return HasChunk(Grid2ChunkPosition(gridPosition)); }
    /// Creates the cell's chunk if it is missing.
    T& GetValue(Cell gridPosition) { return ChunkGet(gridPosition, true)->GetValue(gridPosition); }
    /// Never creates a chunk. Without one, sets `value` to the default and returns false.
    bool TryGetValue(Cell gridPosition, T& value) const {
        const Chunk* const chunk = FindChunk(Grid2ChunkPosition(gridPosition));
        value = chunk != nullptr ? chunk->values[static_cast<size_t>(Chunk::GetIndex(gridPosition))] : T{};
        return chunk != nullptr;
    }
    void SetValue(Cell gridPosition, T value) { GetValue(gridPosition) = std::move(value); }
    /// Sets the table to the chunks that cover a rectangle of cells, and drops all others.
    void ResizeBounds(const CellRect& worldBounds) { ChunkResizeBounds(Grid2ChunkBounds(worldBounds)); }

    // Chunks ----------------------------------------------------------------------------------------------------------

    const CellRect& ChunkBounds() const { return chunkBounds; }
    bool HasChunk(Cell chunkPosition) const { return FindChunk(chunkPosition) != nullptr; }
    bool ChunkInBounds(Cell chunkPosition) const { return chunkBounds.Contains(chunkPosition); }
    bool ChunkInBounds(const CellRect& area) const {
        return ChunkInBounds(Cell{area.x, area.y}) &&
               ChunkInBounds(Cell{area.x + area.width - 1, area.y + area.height - 1});
    }
    int ChunkPosition2ChunkIndex(Cell chunkPosition) const { return IndexIn(chunkBounds, chunkPosition); }

    /// Returns the chunk that holds a cell. If it is missing, creates it or returns null, as `create` says.
    Chunk* ChunkGet(Cell gridPosition, bool create) {
        const Cell position = Grid2ChunkPosition(gridPosition);
        if (const Chunk* found = FindChunk(position); found != nullptr || !create) return const_cast<Chunk*>(found);
        ChunkExpandBounds({position.x, position.y, 1, 1});
        chunks.resize(AreaOf(chunkBounds));  // A content file may hold a shorter table.
        Chunk& chunk = chunks[static_cast<size_t>(ChunkPosition2ChunkIndex(position))];
        chunk = {position, std::vector<T>(Chunk::Count)};
        InitializeChunk(chunk);
        return &chunk;
    }
    void ChunkExpandBounds(const CellRect& addToBounds) {
        if (ChunkInBounds(addToBounds)) return;
        const CellRect both[] = {chunkBounds, addToBounds};
        ChunkResizeBounds(GetBoundingBox(both));
    }
    void ChunkResizeBounds(const CellRect& chunkBoundsNew) {
        if (chunkBoundsNew == chunkBounds) return;
        std::vector<Chunk> table(AreaOf(chunkBoundsNew));
        for (size_t i = 0; i < std::min(chunks.size(), AreaOf(chunkBounds)); ++i) {
            const auto index = static_cast<int>(i);
            const Cell position{chunkBounds.x + index % chunkBounds.width, chunkBounds.y + index / chunkBounds.width};
            if (!chunkBoundsNew.Contains(position)) continue;
            table[static_cast<size_t>(IndexIn(chunkBoundsNew, position))] = std::move(chunks[i]);
        }
        chunks = std::move(table);
        chunkBounds = chunkBoundsNew;
    }

    /// Divides by `ChunkSize`, rounding down for negative cells too.
    static Cell Grid2ChunkPosition(Cell gridPos) { return {gridPos.x >> 4, gridPos.y >> 4}; }
    /// The result includes the chunk of the corner (x + width, y + height).
    static CellRect Grid2ChunkBounds(const CellRect& gridBounds) {
        const Cell first = Grid2ChunkPosition({gridBounds.x, gridBounds.y});
        const Cell last = Grid2ChunkPosition({gridBounds.x + gridBounds.width, gridBounds.y + gridBounds.height});
        return {first.x, first.y, last.x - first.x + 1, last.y - first.y + 1};
    }
    /// Returns the smallest rectangle around all of `rects` whose size is not (0, 0).
    static CellRect GetBoundingBox(std::span<const CellRect> rects) {
        if (rects.size() == 1) return rects[0];
        const auto isEmpty = [](const CellRect& rect) { return rect.width == 0 && rect.height == 0; };
        CellRect box;
        for (const CellRect& rect : rects) {
            if (isEmpty(rect)) continue;
            if (isEmpty(box)) box = rect;
            const int x = std::min(box.x, rect.x), y = std::min(box.y, rect.y);
            box = {x, y, std::max(box.x + box.width, rect.x + rect.width) - x,
                   std::max(box.y + box.height, rect.y + rect.height) - y};
        }
        return box;
    }

protected:
    /// Called once for each chunk, right after it has been created.
    virtual void InitializeChunk(Chunk&) {}

private:
    static size_t AreaOf(const CellRect& rect) { return CellBox{{}, {rect.width, rect.height, 1}}.Count(); }
    static int IndexIn(const CellRect& rect, Cell cell) { return cell.x - rect.x + rect.width * (cell.y - rect.y); }

    const Chunk* FindChunk(Cell chunkPosition) const {
        if (!ChunkInBounds(chunkPosition)) return nullptr;
        const auto index = static_cast<size_t>(ChunkPosition2ChunkIndex(chunkPosition));
        return index < chunks.size() && Chunk::IsInitialized(&chunks[index]) ? &chunks[index] : nullptr;
    }

    std::vector<Chunk> chunks;  // row by row over `chunkBounds`
    CellRect chunkBounds;
};

}  // namespace Tolvar::SDK
