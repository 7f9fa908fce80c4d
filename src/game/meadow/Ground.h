#pragma once

#include <string>
#include <unordered_map>
#include <vector>

#include "engine/drawing/Sprite.h"
#include "engine/scene/Component.h"

namespace Game {

using namespace Engine;

/// Lays the cells of the ground, one letter each: rows from the far edge to the near one.
class Ground final : public Component {
public:
    struct Tile {
        static void Describe(TypeBuilder<Tile>& type);

        Ref<Sprite> sprite = {};
        float turn = 0;  // degrees, clockwise from above
    };

    static void Describe(TypeBuilder<Ground>& type);

    void OnCreate() override;

private:
    std::vector<std::string> rows;
    std::unordered_map<std::string, Tile> tiles;  // by letter
};

}  // namespace Game
