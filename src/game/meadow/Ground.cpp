/*
 * Builds the floor from text when the object is created: each character in a row is looked up
 * among the tiles and becomes one flat sprite in a child object.
 */
#include "game/meadow/Ground.h"

#include "engine/drawing/SpriteView.h"
#include "engine/scene/SceneObject.h"

namespace Game {

void Ground::Tile::Describe(TypeBuilder<Tile>& type) { type.Field("sprite", &Tile::sprite).Field("turn", &Tile::turn); }

void Ground::Describe(TypeBuilder<Ground>& type) {
    type.Base<Component>().Field("rows", &Ground::rows).Field("tiles", &Ground::tiles);
}

void Ground::OnCreate() {
    const auto depth = static_cast<float>(rows.size());
    for (size_t row = 0; row < rows.size(); ++row) {
        for (size_t column = 0; column < rows[row].size(); ++column) {
            // The key is a single byte, so a character that takes several bytes in UTF-8 can't
            // match.
            const auto tile = tiles.find(std::string(1, rows[row][column]));
            // An unlisted character leaves a gap but still takes up its column.
            if (tile == tiles.end()) continue;
            SceneObject& cell = SceneObject::Create("cell", &GetObject());
            // Centres each row by its own length: four columns lie at x -1.5, -0.5, 0.5 and 1.5.
            // Three rows lie at z 1, 0 and -1, the first row at the largest z.
            cell.SetLocalPosition({static_cast<float>(column) + 0.5f - static_cast<float>(rows[row].size()) / 2, 0,
                                   depth / 2 - static_cast<float>(row) - 0.5f});
            // Sprites stand upright: this one lies on its back.
            cell.SetLocalRotation(Quaternion::Euler({90, tile->second.turn, 0}));
            auto& view = cell.Add<SpriteView>();
            view.SetSortingLayer(SortingLayer::Ground);
            view.SetSprite(tile->second.sprite);
        }
    }
}

}  // namespace Game
