/*
 * Gives both classes their names for content and lists the two numbers that data files can set for
 * an animal.
 */
#include "game/meadow/AnimalDatabase.h"

namespace Game {

void AnimalData::Describe(TypeBuilder<AnimalData>& type) {
    type.Name("Game.AnimalData")
        .Base<DatabaseEntry>()
        .Field("reach", &AnimalData::reach)
        .Field("speed", &AnimalData::speed);
}

void AnimalDatabase::Describe(TypeBuilder<AnimalDatabase>& type) { type.Name("Game.AnimalDatabase").Base<Database>(); }

}  // namespace Game
