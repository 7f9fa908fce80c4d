/*
 * Gives cells repeatable pseudo-random numbers. A base value comes from the tile map's provider
 * or, without one, from a hash of x and y. `ConvertNoise` then turns it into a separate number for
 * each scale and offset, so one base value can serve several independent-looking choices.
 */
#include "world/tiles/GridNoise.h"

#include "engine/chance/Random.h"
#include "engine/math/Rounding.h"
#include "engine/tiles/Tilemap.h"

namespace Tolvar::SDK {

float INoiseProvider::GetNoise(Cell3 position, float scale, float offset) {
    return GridNoise::ConvertNoise(GetBaseNoise(position), scale, offset);
}

float INoiseProvider::GetNextNoise(Cell3 position, float scale, float offset) {
    return GridNoise::ConvertNoise(GetBaseNoiseNext(position), scale, offset);
}

void GridNoise::Container::Describe(TypeBuilder<Container>& type) { type.Base<GridDataContainer<float>>(); }

void GridNoise::Container::InitializeChunk(Chunk& chunk) {
    // The order of the draws decides which cell gets which number, so another direction would
    // change the values for the same generator state.
    for (int i = Chunk::Count - 1; i >= 0; --i) chunk.SetValue(i, Random::Shared().Unit());
}

void GridNoise::Describe(TypeBuilder<GridNoise>& type) {
    type.Name("Tolvar.SDK.Tilemaps.GridNoise").Base<Component>().Field("container", &GridNoise::container);
}

float GridNoise::GetStaticNoise(Cell3 position) {
    const auto sine = [](float angle) { return static_cast<float>(std::sin(static_cast<double>(angle))); };
    const float a = sine(static_cast<float>(position.x) * 2471.42f);
    const float b = sine(static_cast<float>(position.y) * 2471.42f);
    const float hash = sine(b * 78.233f + a * 12.9898f) * 143758.55f;
    return hash - std::floor(hash);
}

float GridNoise::GetStaticNoise(Cell3 position, float scale, float offset) {
    return ConvertNoise(GetStaticNoise(position), scale, offset);
}

float GridNoise::ConvertNoise(float value, float scale, float offset) {
    // A large offset coarsens the result. 100000 * 12.9898 is about 1.3 million, where floats lie
    // 1/8 apart, so with a small first term only multiples of 0.125 remain. `fmod` keeps the sign,
    // so negative input gives a negative result.
    return std::fmod(value * scale * 2471.42f + offset * 12.9898f, 1.0f);
}

float GridNoise::GetNoise(const Tilemap& tilemap, Cell3 position, float scale, float offset) {
    const Ref<INoiseProvider> provider = tilemap.Find<INoiseProvider>();
    return provider ? provider->GetNoise(position, scale, offset) : GetStaticNoise(position, scale, offset);
}

float GridNoise::GetBaseNoiseNext(Cell3 position) {
    // The base value, in millionths, seeds a new generator: equal base values have equal
    // successors, and the shared generator is not advanced.
    return Random(static_cast<uint64_t>(ToInt(GetBaseNoise(position) * 1000000.0f))).Unit();
}

void GridNoise::Randomize(Cell3 position) { SetNoise(position, Random::Shared().Unit()); }

void GridNoiseProxy::Describe(TypeBuilder<GridNoiseProxy>& type) {
    type.Name("Tolvar.SDK.Tilemaps.GridNoiseProxy").Base<Component>().Field("Source", &GridNoiseProxy::Source);
}

}  // namespace Tolvar::SDK
