#pragma once

#include "engine/scene/Component.h"
#include "world/tiles/GridDataContainer.h"

namespace Engine {
class Tilemap;
}

namespace Tolvar::SDK {

class GridNoise;

/// The source of the stable pseudo-random numbers of a tile map's cells. All layers of a cell share one number.
class INoiseProvider {
public:
    virtual ~INoiseProvider() = default;

    /// Both convert a base value with `GridNoise::ConvertNoise`.
    float GetNoise(Cell3 position, float scale, float offset);
    float GetNextNoise(Cell3 position, float scale, float offset);
    virtual float GetBaseNoise(Cell3 position) = 0;
    /// Returns a second value that is derived from the base value.
    virtual float GetBaseNoiseNext(Cell3 position) = 0;
    virtual void SetNoise(Cell3 position, float value) = 0;
    virtual bool HasNoise(Cell3 position) const = 0;
    virtual Ref<GridNoise> GetSource() = 0;
};

/// Stores the base noise of the tile map on its object. Cells that were never stored get new values in every run, so a
/// tile map without stored values should not have this component: it then uses a hash of the coordinates.
///
/// The formulas are in single precision on purpose. They leave only 4 or 8 distinct results for the offsets that tiles
/// use, and any other precision would change the look of every cell.
class GridNoise final : public Component, public INoiseProvider {
public:
    /// Fills new chunks from the shared random generator.
    class Container final : public GridDataContainer<float> {
    public:
        static void Describe(TypeBuilder<Container>& type);

    protected:
        void InitializeChunk(Chunk& chunk) override;
    };

    /// The offsets with which tiles draw their sprite, their transform and their tint.
    static constexpr float SpriteOffset = 100000, TransformOffset = 200000, ColorOffset = 20000;

    static void Describe(TypeBuilder<GridNoise>& type);

    /// Returns the hash of a cell's x and y, from 0 to just below 1.
    static float GetStaticNoise(Cell3 position);
    static float GetStaticNoise(Cell3 position, float scale, float offset);
    static float ConvertNoise(float value, float scale, float offset);
    /// Asks the tile map's noise provider, or uses the hash if it has none.
    static float GetNoise(const Tilemap& tilemap, Cell3 position, float scale, float offset);
    using INoiseProvider::GetNoise;

    float GetBaseNoise(Cell3 position) override { return container.GetValue({position.x, position.y}); }
    float GetBaseNoiseNext(Cell3 position) override;
    void SetNoise(Cell3 position, float value) override { container.SetValue({position.x, position.y}, value); }
    bool HasNoise(Cell3 position) const override { return container.HasValue({position.x, position.y}); }
    Ref<GridNoise> GetSource() override { return this; }

    void Randomize(Cell3 position);
    void RandomizeNext(Cell3 position) { SetNoise(position, GetBaseNoiseNext(position)); }

private:
    Container container;
};

/// Gives a tile map the noise of the tile map that it was split from.
class GridNoiseProxy final : public Component, public INoiseProvider {
public:
    static void Describe(TypeBuilder<GridNoiseProxy>& type);

    float GetBaseNoise(Cell3 position) override { return Source->GetBaseNoise(position); }
    float GetBaseNoiseNext(Cell3 position) override { return Source->GetBaseNoiseNext(position); }
    void SetNoise(Cell3 position, float value) override { Source->SetNoise(position, value); }
    bool HasNoise(Cell3 position) const override { return Source->HasNoise(position); }
    Ref<GridNoise> GetSource() override { return Source; }

    Ref<GridNoise> Source;
};

}  // namespace Tolvar::SDK
