#pragma once

#include <fmt/format.h>

#include "engine/assets/TestContent.h"
#include "engine/tiles/Tilemap.h"

namespace Engine {

/// Gives a test a tile set "tiles" with the sprites "#a" to "#h", and builds tile maps from JSON.
class TestTiles {
public:
    explicit TestTiles(TestContent& newContent) : content(newContent) {}

    /// `parts` holds the members of a JSON object, one for each tile.
    void Define(const std::string& parts) const {
        std::string sprites;
        for (char name = 'a'; name <= 'h'; ++name) sprites += fmt::format(R"("{}": {{"type": "Sprite"}}, )", name);
        content.Write("tiles.json", R"({"type": "TileSet", "parts": {)" + sprites + parts + "}}");
    }
    template<class T = TileBase>
    static Ref<T> Get(const std::string& name) {
        return Assets::Get<T>("tiles#" + name);
    }
    /// Spawns an object with a `Tilemap` of these JSON `layers`, followed by `components` with a leading comma.
    Tilemap& Spawn(const std::string& layers = "", const std::string& components = "") {
        const std::string id = fmt::format("tilemap{}", ++count);
        content.Write(id + ".json", R"({"object": {"name": "Ground", "components": [{"type": "Tilemap", "layers": [)" +
                                        layers + "]}" + components + "]}}");
        return *Assets::Get<Template>(id)->Spawn().Find<Tilemap>();
    }

    /// Returns the name of a cell's sprite, or "-".
    static std::string SpriteAt(const Tilemap& tilemap, Cell3 position) {
        const Ref<Sprite> sprite = tilemap.GetSprite(position);
        return sprite ? sprite->AssetId().substr(sprite->AssetId().find('#') + 1) : "-";
    }
    /// Returns where a tile's transform takes the point (1, 2), rounded to whole numbers.
    static Cell Probe(const Matrix4& transform) {
        const Vec3 point = transform.Point({1, 2, 0});
        return {static_cast<int>(std::lround(point.x)), static_cast<int>(std::lround(point.y))};
    }

private:
    TestContent& content;
    int count = 0;
};

}  // namespace Engine
