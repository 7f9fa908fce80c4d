/*
 * Walks over the same cells as the ground and spawns plants on the grass outside the grid. It
 * reads the ground's rows, tiles and margin, but nothing that Ground::OnCreate builds.
 */
#include "game/scenery/Woods.h"

#include "engine/assets/Template.h"
#include "engine/chance/Random.h"
#include "game/scenery/Ground.h"

namespace Game {

void Woods::Describe(TypeBuilder<Woods>& type) {
    type.Name("Game.Woods")
        .Base<Component>()
        .Field("ground", &Woods::ground)
        .Field("plants", &Woods::plants)
        .Field("density", &Woods::density);
}

void Woods::OnCreate() {
    Random random(1);  // A fixed seed gives the same trees on every run.
    const Cell size = ground->Size();
    const int margin = ground->Margin();
    for (int y = -margin; y < size.y + margin; ++y) {
        for (int x = -margin; x < size.x + margin; ++x) {
            const bool isInTown = x >= 0 && y >= 0 && x < size.x && y < size.y;
            const Ground::Tile* const tile = ground->TileAt({x, y});
            const bool isGrass = tile != nullptr && tile->tag == Tolvar::SDK::Node::Tag::Normal;
            // A density of 0.2 plants about one grass cell in five. Random numbers are drawn only
            // for grass in the margin, so changing one such cell also changes the plants after it.
            if (isInTown || !isGrass || random.Unit() >= density) continue;
            const Vec3 aside{random.Between(-0.3f, 0.3f), 0, random.Between(-0.3f, 0.3f)};
            random.Pick(plants)->Spawn({.parent = &GetObject(), .position = ground->PlaceOf({x, y}) + aside});
        }
    }
}

}  // namespace Game
