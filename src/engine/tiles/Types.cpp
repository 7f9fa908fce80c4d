/*
 * Registers the tile classes with Type in one call, from single tiles and rule tiles up to the
 * tile map and its renderer.
 */
#include "engine/tiles/Types.h"

#include "engine/tiles/RuleTile.h"
#include "engine/tiles/TilemapRenderer.h"

namespace Engine {

void RegisterTileTypes() {
    Type::Register<Tile>();
    Type::Register<RuleTile>();
    Type::Register<IsometricRuleTile>();
    Type::Register<RuleOverrideTile>();
    Type::Register<TileSet>();
    Type::Register<TilePainting>();
    Type::Register<Tilemap>();
    Type::Register<TilemapRenderer>();
}

}  // namespace Engine
